#include "ai/minds/MindPage.h"

#include "engine/assets/Assets.h"
#include "engine/object/Type.h"
#include "engine/text/Phrases.h"
#include "engine/text/Strings.h"

static Assets::TextForm minds(".mind", ReadMind);

static Phrases& Words()
{
    static Phrases words;
    return words;
}

MindWords::MindWords(const char* words, const char* component, std::vector<Json::Member> more)
{
    Words().Add({words, component, std::move(more)});
}

/// A component in words, or by its name: `WaitBehaviour {"time": 2}`.
static Json ReadComponent(std::string_view words)
{
    if (Json known = Words().Read(words))
        return known;
    size_t end = words.find(' ');
    Json component = end == words.npos ? Json::Object() : Json::Parse(words.substr(end));
    if (component.isObject() && Type::Named(words.substr(0, end)))
        component.Set("type", words.substr(0, end));
    return component["type"] ? component : Json();
}

/// What he notices, or a fact, in the same words as in talks: "Miller Fed is true".
static Json ReadEvent(std::string_view words)
{
    static constexpr std::string_view isTrue = " is true";
    Json noticed = ReadComponent(words);
    if (noticed || !words.ends_with(isTrue))
        return noticed;
    return "asset:facts/" + std::string(words.substr(0, words.size() - isTrue.size()));
}

/// "Chases", or "Chases or Rests".
static Json ReadTarget(std::string_view words)
{
    Json states = Json::Array();
    for (const std::string& state : Split(Replaced(std::string(words), " or ", "\n"), '\n'))
        states.Add(Trimmed(state));
    if (states.size() == 1)
        return states.At(0);
    return Json::Object({{"type", "AIStateChooser"}, {"states", states}});
}

/// What stands below the name of one state.
class MindState {
public:
    MindState(std::string_view name, Json mind) : _object(Json::Object({{"name", name}}))
    {
        _object.Set("components", _components);
        mind["children"].Add(_object);
    }

    /// False when it can't be understood.
    bool Read(std::string_view line)
    {
        size_t arrow = line.find("->");
        std::string_view words = Trimmed(line.substr(0, arrow));
        std::string_view target = arrow == line.npos ? "" : Trimmed(line.substr(arrow + 2));

        if (words.starts_with("when ")) {
            Json event = ReadEvent(words.substr(5));
            _transitions.Add(Json::Object({{"event", event}, {"nextState", ReadTarget(target)}}));
            return event && !target.empty();
        }
        if (words == "then") {
            _state.Set("nextState", ReadTarget(target));
            return !target.empty();
        }
        if (line.starts_with("as ")) {
            _shared.Add(line.substr(3));
            return true;
        }
        if (line.starts_with("with "))
            return Add(ReadComponent(line.substr(5)));
        if (size_t colon = line.find(": "); colon != line.npos && _behaviour) {
            std::string_view value = Trimmed(line.substr(colon + 1));
            Json read = Json::Parse(value);
            _behaviour.Set(line.substr(0, colon), read.isAbsent() ? Json(value) : read);
            return true;
        }
        if (_behaviour)
            return false;
        _behaviour = ReadComponent(line);
        return Add(_behaviour);
    }

    /// Everything about it is known.
    void Finish()
    {
        std::string name = _object["name"].AsText();
        bool isShared = !_behaviour && !_state.Has("nextState");
        if (_behaviour)
            _state.Set("behaviour", name + ":" + _type);
        if (_shared.size())
            _state.Set("sharedTransitions", _shared);
        _state.Set("transitions", _transitions);
        _components.Set(isShared ? "TransitionCollection" : "AIState", _state);
    }

private:
    bool Add(Json component)
    {
        if (!component)
            return false;
        std::string type = component["type"].AsText();
        component.Remove("type");
        _components.Set(type, component);
        if (component.Is(_behaviour))
            _type = type;
        return true;
    }

    Json _object;
    Json _components = Json::Object();
    Json _state = Json::Object();
    Json _transitions = Json::Array();
    Json _shared = Json::Array();
    Json _behaviour;
    std::string _type;
};

Json ReadMind(const std::string& text, std::string& problem)
{
    Json mind = Json::Object({{"name", "Mind"}, {"components", Json::Object()}, {"children", Json::Array()}});
    Json controller = Json::Object();
    std::vector<MindState> states;
    bool isSaved = false;

    int number = 0;
    for (const std::string& written : Split(text, '\n')) {
        ++number;
        std::string_view line = Trimmed(written);
        if (line.empty() || line.front() == '#')
            continue;
        bool isAtMargin = !std::isspace(static_cast<unsigned char>(written.front()));
        if (isAtMargin && line.ends_with(':')) {
            states.emplace_back(line.substr(0, line.size() - 1), mind);
        } else if (line.starts_with("begins: ") && isAtMargin) {
            controller.Set("startState", ReadTarget(line.substr(8)));
        } else if (line == "saved: true" && isAtMargin) {
            isSaved = true;
        } else if (line == "logStateChanges: true" && isAtMargin) {
            controller.Set("logStateChanges", true);
        } else if (isAtMargin || states.empty() || !states.back().Read(line)) {
            problem =
                "line " + std::to_string(number) + ": \"" + std::string(line) + "\" can't be understood";
            return {};
        }
    }
    for (MindState& state : states)
        state.Finish();
    if (!controller.Has("startState")) {
        problem = "doesn't say how the mind \"begins: \"";
        return {};
    }
    mind["components"].Set(isSaved ? "SavingOrvanelAIController" : "OrvanelAIController", controller);
    if (isSaved)
        mind["components"].Set("GuidComponent", Json::Object());
    return mind;
}
