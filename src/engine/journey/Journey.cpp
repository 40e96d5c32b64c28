/*
 * Runs a text script of steps against the real game, line by line, and stops at the first one that
 * throws Failure. Play splits each line into words and hands them to Player::Do, which picks the
 * step by its first word; most steps feed input through InputFeed and then play frames of a fixed
 * length, so that the game has time to react. Conditions go another way: Check divides them at
 * "is", Ask gets a Json answer from a noun or a scene object, and the answer is compared with the
 * wanted words. Nouns, watchers and remembered answers are shared through statics inside
 * functions.
 */
#include "engine/journey/Journey.h"

#include "engine/audio/Audio.h"
#include "engine/input/InputFeed.h"
#include "engine/journey/Place.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/render/Drawing.h"
#include "engine/run/Frame.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/run/Restart.h"
#include "engine/run/Stopwatch.h"
#include "engine/run/Time.h"
#include "engine/window/Screen.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <map>
#include <random>
#include <stdexcept>

using Words = Journey::Words;

static constexpr float frameTime = 1 / 60.0f;
static constexpr float virtualWork = 0.0005f; // seconds that each measured step of work counts
static constexpr int heldFinger = 1;          // the one that drags; others tap meanwhile
// Differs from heldFinger and from the 0 of Touch, so that leading, dragging and tapping can go on
// together without lifting one another's finger.
static constexpr int leadingFinger = 2;
static constexpr float patience = 30; // seconds that `wait until` waits unless told otherwise

/// A step that didn't go as the script says.
struct Failure : std::runtime_error {
    using runtime_error::runtime_error;
};

// Kept inside a function so that the map exists before the first Noun is built. Nouns are static
// objects in several source files, and C++ leaves open which file's statics are built first.
static std::map<std::string, Json (*)(const Words&)>& Nouns()
{
    static std::map<std::string, Json (*)(const Words&)> nouns;
    return nouns;
}

Journey::Noun::Noun(const char* name, Json (*ask)(const Words&))
{
    Nouns()[name] = ask;
}

// Built on first use for the same reason as the nouns. Begin calls the watchers in the order in
// which they registered.
static std::vector<void (*)()>& Watchers()
{
    static std::vector<void (*)()> watchers;
    return watchers;
}

Journey::Watcher::Watcher(void (*watch)())
{
    Watchers().push_back(watch);
}

// Gives out the list itself, not a copy: Do empties it before each step that acts, and AskMessage
// searches it.
std::vector<std::string>& Journey::messages()
{
    static PerRun<std::vector<std::string>> messages;
    return *messages;
}

// ---- Reading ----

/// Words stand apart by blanks; quotes keep blanks inside a word; # begins a remark.
static Words Split(const std::string& line)
{
    Words words;
    std::string word;
    // `any` says that a word has begun even while it has no letters, so that a pair of quotes with
    // nothing inside still gives an empty word.
    bool quoted = false, any = false;
    for (char c : line) {
        // A quote only switches the mode and ends no word: a"b c"d is the single word "ab cd".
        if (c == '"') {
            quoted = !quoted;
            any = true;
        } else if (!quoted && (c == ' ' || c == '\t' || c == '#')) {
            // Outside quotes a # also ends the word before it, so `wait 2#x` gives "wait" and "2".
            if (any)
                words.push_back(std::exchange(word, {}));
            any = false;
            if (c == '#')
                return words;
        } else {
            word += c;
            any = true;
        }
    }
    if (quoted)
        throw Failure("a quote is not closed");
    if (any)
        words.push_back(word);
    return words;
}

static bool IsNumber(const std::string& word, float& number)
{
    // The whole word must be used up, so "2s", "+1" and an empty word are no numbers. from_chars
    // ignores the locale, so the decimal sign is a point everywhere.
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    return error == std::errc() && end == word.data() + word.size();
}

static float Number(const Words& words, size_t index)
{
    float number = 0;
    // The message counts from 1 within the words handed in, which no longer contain the step's
    // name: `wait x` complains of word 1.
    if (index >= words.size() || !IsNumber(words[index], number))
        throw Failure("needs a number as word " + std::to_string(index + 1));
    return number;
}

static std::string Join(const Words& words, size_t from = 0, size_t to = ~size_t(0))
{
    std::string text;
    // `from` is included and `to` is not. Both may lie beyond the end, which gives a shorter or an
    // empty text rather than an error.
    for (size_t i = from; i < std::min(to, words.size()); ++i)
        text += (i > from ? " " : "") + words[i];
    return text;
}

// ---- Asking the game ----

/// What an object says of itself: "Hero", "Hero position", "Hero Mover.speed".
static Json AskObject(const Words& words)
{
    SceneObject* object = words.empty() ? nullptr : Scenes::FindObject(words[0]);
    if (object && !object->activeInHierarchy()) // found below an active one
        object = nullptr;
    // A name alone may be asked of an object that isn't there, and the answer is "missing".
    // Anything more needs the object and fails without it; PlayUntil takes that failure as a
    // reason to wait on.
    if (words.size() < 2)
        return object ? "there" : "missing";
    if (!object)
        throw Failure("there is no active object \"" + words[0] + "\"");
    if (words[1] == "position")
        return Value::Kind<Vector3>::Write(object->transform().position());
    if (words[1] == "rotation")
        return Value::Kind<Vector3>::Write(object->transform().euler());

    // "Mover.speed" gives the type "Mover" and the field "speed". Without a dot, substr takes the
    // whole word as the type, and the answer below is whether the component is enabled.
    size_t dot = words[1].find('.');
    std::string type = words[1].substr(0, dot);
    // The first component whose type has exactly this name decides. If it lacks the field, the
    // step fails without a look at a second component of the same type.
    for (Component* component : object->components()) {
        if (component->type().name != type)
            continue;
        if (dot == std::string::npos)
            return component->enabled() ? "enabled" : "disabled";
        if (const Field* field = component->type().FindField(words[1].substr(dot + 1)))
            return field->write(static_cast<Object*>(component));
        throw Failure(type + " has no field \"" + words[1].substr(dot + 1) + "\"");
    }
    throw Failure("\"" + words[0] + "\" has no component " + type);
}

/// What a file of the player says: "file Saves/SaveSlot0.json player.position.0".
static Json AskFile(const Words& words)
{
    std::optional<std::string> text =
        words.empty() ? std::nullopt : Files::Read(Files::persistentData() / words[0]);
    if (words.size() < 2)
        return text ? "there" : "missing";
    // A file that can't be read counts as empty text, which parses to an absent value. A question
    // about its content is then answered with "missing" instead of a failure.
    Json value = Json::Parse(text.value_or(""));
    for (size_t i = 1; i < words.size(); ++i) {
        float index;
        // Each word leads one level deeper. A number is an index only inside an array; in an
        // object it is a key like any other. Once a word leads nowhere the value stays absent for
        // all the words after it.
        value = value.isArray() && IsNumber(words[i], index) ? value.At(size_t(index)) : value[words[i]];
    }
    return value;
}

static Json AskMessage(const Words& words)
{
    const std::vector<std::string>& sent = Journey::messages();
    // The words must make up the entire message; a part of it is not enough.
    return std::find(sent.begin(), sent.end(), Join(words)) != sent.end() ? "sent" : "missing";
}

static const Journey::Noun file("file", AskFile);
static const Journey::Noun message("message", AskMessage);

// Writes an answer the way a script would: text without quotes, and lists as their items with
// blanks between, so [1, 2, 3] becomes "1 2 3". Lists inside lists are flattened in the same way.
static std::string Plain(const Json& value)
{
    if (value.isText())
        return value.AsText();
    if (!value.isArray())
        return value.isAbsent() ? "missing" : value.ToText(0);
    std::string text;
    for (const Json& item : value.items())
        text += (text.empty() ? "" : " ") + Plain(item);
    return text;
}

static bool IsNear(const Json& value, const Words& wanted, float tolerance)
{
    // A single value is treated as a list of one, so that numbers and vectors share the loop. The
    // counts must agree, and a difference of exactly the tolerance still counts as near.
    std::vector<Json> numbers = value.isArray() ? value.items() : std::vector<Json>{value};
    if (numbers.size() != wanted.size())
        return false;
    for (size_t i = 0; i < wanted.size(); ++i)
        if (!numbers[i].isNumber() || std::abs(numbers[i].AsFloat() - Number(wanted, i)) > tolerance)
            return false;
    return true;
}

// Needs at least one word. Nouns come before scene objects, so an object named like a noun can't
// be asked about. A noun gets the words after its name, but AskObject gets all of them, because
// the first is the object's name.
static Json Ask(const Words& about)
{
    auto noun = Nouns().find(about[0]);
    return noun == Nouns().end() ? AskObject(about) : noun->second({about.begin() + 1, about.end()});
}

/// What `remember` asked for, and the answer then.
static std::map<std::string, std::string>& Remembered()
{
    // A plain static that BeginAnew leaves alone, so a script can compare answers from before and
    // after a restart.
    static std::map<std::string, std::string> remembered;
    return remembered;
}

/// "NOUN ... is [not] [over|under|near] VALUE ... [within TOLERANCE]". Answers what is wrong; empty when it
/// holds.
static std::string Check(const Words& words)
{
    // The first "is" divides the question from the wanted words. If there is none, the index
    // equals the number of words, and the test below refuses the condition.
    size_t is = std::find(words.begin(), words.end(), "is") - words.begin();
    if (is == 0 || is + 1 >= words.size())
        throw Failure("needs something that \"is\" something");

    Words about(words.begin(), words.begin() + is), wanted(words.begin() + is + 1, words.end());
    Json value = Ask(about);
    // Puts the earlier answer where the word stood and keeps what follows. After `remember Hero
    // position` with the answer 0 0 5, "near remembered within 1" becomes "near 0 0 5 within 1".
    // The answer is looked up by the words before "is", so these must be the same as in
    // `remember`.
    if (auto word = std::find(wanted.begin(), wanted.end(), "remembered"); word != wanted.end()) {
        Words before = Split(Remembered()[Join(about)]);
        wanted.insert(wanted.erase(word), before.begin(), before.end());
    }

    // Joined before the leading words are taken off, so that the error message shows "not", "over"
    // and the like too.
    std::string expected = Join(wanted);
    auto take = [&](const char* word) {
        // A word counts as an operator only if something follows it: `is not` alone compares the
        // answer with the text "not".
        bool has = wanted.size() > 1 && wanted[0] == word;
        if (has)
            wanted.erase(wanted.begin());
        return has;
    };
    bool negated = take("not");
    bool holds;
    // An answer that is no number is neither over nor under anything, so the same condition with
    // "not" holds for it.
    if (take("over"))
        holds = value.isNumber() && value.AsFloat() > Number(wanted, 0);
    else if (take("under"))
        holds = value.isNumber() && value.AsFloat() < Number(wanted, 0);
    else if (take("near")) {
        float tolerance = 0.1f;
        // For "1 0 3 within 0.5" the tolerance becomes 0.5 and the last two words are cut off,
        // which leaves three numbers to compare.
        if (wanted.size() > 2 && wanted[wanted.size() - 2] == "within") {
            tolerance = Number(wanted, wanted.size() - 1);
            wanted.resize(wanted.size() - 2);
        }
        holds = IsNear(value, wanted, tolerance);
    } else {
        float ignored;
        // Lets 2 match an answer that is written as "2.0". Asking first whether all the words are
        // numbers also keeps IsNear from failing on a word such as "ready".
        bool isNumeric =
            std::all_of(wanted.begin(), wanted.end(), [&](auto& word) { return IsNumber(word, ignored); });
        holds = Plain(value) == Join(wanted) || (isNumeric && IsNear(value, wanted, 0.001f));
    }
    // The condition is met when it holds without "not" or fails with it, that is, when the two
    // flags differ.
    if (holds != negated)
        return {};
    return Join(about) + ": expected " + expected + ", found " + Plain(value);
}

// ---- Playing ----

class Player {
public:
    // Starts the game at once, so that the first step finds it running. Only a reference to the
    // settings is kept, so they must outlive the player.
    explicit Player(const Journey::Settings& settings) : _settings(settings) { Begin(_settings.start); }

    void Do(const Words& words)
    {
        using Step = void (Player::*)(const Words&);
        static const std::map<std::string, Step> steps = {
            {"wait", &Player::Wait},     {"check", &Player::CheckNow},  {"remember", &Player::Remember},
            {"press", &Player::Press},   {"hold", &Player::Hold},       {"release", &Player::Release},
            {"move", &Player::Move},     {"point", &Player::Point},     {"click", &Player::Click},
            {"touch", &Player::Touch},   {"drag", &Player::Drag},       {"lift", &Player::Lift},
            {"type", &Player::Type},     {"picture", &Player::Picture}, {"restart", &Player::Restart},
            {"visit", &Player::Visit},   {"connect", &Player::Connect}, {"disconnect", &Player::Disconnect},
            {"screen", &Player::ShowOn}, {"lead", &Player::Lead},       {"mash", &Player::Mash},
            {"talk", &Player::Talk},     {"film", &Player::Film},
        };
        auto step = steps.find(words[0]);
        if (step == steps.end())
            throw Failure("there is no step \"" + words[0] + "\"");
        // These steps keep the messages, so that after one action a script can wait and then check
        // several of its messages. The other steps empty the list before they act.
        static const Words asking = {"wait", "check", "remember", "picture"};
        if (std::find(asking.begin(), asking.end(), words[0]) == asking.end())
            Journey::messages().clear();
        (this->*step->second)({words.begin() + 1, words.end()});
    }

private:
    void Begin(const std::function<void()>& start)
    {
        // The clock is made virtual and the watchers are called before the game starts, so that
        // its very first actions already run on that clock and are watched.
        Stopwatch::SetVirtual(virtualWork);
        for (void (*watch)() : Watchers())
            watch();
        start();
    }

    static void Frames(float seconds)
    {
        // Stops within half a frame of the end, so that rounding in the added times can't cost an
        // extra frame: at 1/60 s a frame, 0.1 s is over after 6 frames. Zero seconds play none.
        for (double end = Time::realNow() + seconds; Time::realNow() < end - frameTime / 2;)
            PlayFrame(frameTime);
    }

    void Wait(const Words& words)
    {
        if (words.empty() || words[0] != "until")
            return Frames(Number(words, 0));
        PlayUntil({words.begin() + 1, words.end()}, [] {});
    }

    /// Plays frames until the condition holds, or until the time is over that follows its "for".
    static void PlayUntil(Words condition, const std::function<void()>& meanwhile)
    {
        float longest = patience;
        // In `wait until Hero is there for 5`, the last two words set the limit to 5 s and are
        // removed, since Check would take them as part of the wanted value.
        if (condition.size() > 2 && condition[condition.size() - 2] == "for") {
            longest = Number(condition, condition.size() - 1);
            condition.resize(condition.size() - 2);
        }
        std::string wrong;
        // Checks before each frame, so a condition that already holds plays none. After a failed
        // check comes `meanwhile`, and only then the frame.
        for (double end = Time::realNow() + longest; Time::realNow() < end; PlayFrame(frameTime)) {
            try {
                wrong = Check(condition);
            } catch (const Failure& failure) { // what is asked about may come yet
                wrong = failure.what();
            }
            if (wrong.empty())
                return;
            meanwhile();
        }
        throw Failure("waited " + std::to_string(int(longest)) + " s for it; " + wrong);
    }

    /// `talk until "some words"`, or until a condition as with `wait`: goes on to the next line again and again.
    void Talk(const Words& words)
    {
        constexpr double pause = 0.6; // so that nothing is pressed twice for one line
        if (words.size() < 2 || words[0] != "until")
            throw Failure("needs an \"until\"");
        Words condition(words.begin() + 1, words.end());
        // Without an "is", the words are turned into a question about text: "Good night" for 20
        // becomes text "Good night" is shown for 20. The + 2 steps over "text" and one word, so
        // the wanted text has to stand in quotes as a single word.
        if (std::find(condition.begin(), condition.end(), "is") == condition.end())
            condition.insert(condition.insert(condition.begin(), "text") + 2, {"is", "shown"});
        double next = Time::realNow() + pause;
        // The first line gets its pause too. GoOn plays about 0.2 s of frames itself and the next
        // pause is counted from its end, so presses come some 0.8 s apart.
        PlayUntil(condition, [&] {
            if (Time::realNow() < next)
                return;
            GoOn();
            next = Time::realNow() + pause;
        });
    }

    /// With the device that was used last.
    void GoOn()
    {
        // Only Press and Touch change _lastPressed; `hold` and `move` don't. Anything other than a
        // touch or the gamepad, the mouse included, goes on with the enter key.
        if (_lastPressed.empty())
            Touch({"0.5", "0.5"});
        else
            Press(_lastPressed == "gamepad" ? Words{"gamepad", "buttonSouth"} : Words{"enter"});
    }

    void CheckNow(const Words& words)
    {
        if (std::string wrong = Check(words); !wrong.empty())
            throw Failure(wrong);
    }

    // Stores the answer as text under the words of the question, so later changes in the game
    // don't reach it. Asking the same question again replaces it.
    void Remember(const Words& words) { Remembered()[Join(words)] = Plain(Ask(words)); }

    static void Known(bool known, const Words& words)
    {
        if (!known)
            throw Failure("there is no control \"" + Join(words) + "\"");
    }

    /// "W", "space", "gamepad buttonSouth", "mouse leftButton" as a control's path.
    static std::string Control(const Words& words)
    {
        static const std::map<std::string, std::string> devices = {
            {"gamepad", "<Gamepad>/"}, {"mouse", "<Mouse>/"}, {"keyboard", "<Keyboard>/"}};
        // A first word that names no device belongs to the keyboard: "space" gives
        // <Keyboard>/space, while "gamepad buttonSouth" gives <Gamepad>/buttonSouth.
        auto device = words.empty() ? devices.end() : devices.find(words[0]);
        return device == devices.end() ? "<Keyboard>/" + Join(words) : device->second + Join(words, 1);
    }

    void Press(const Words& words)
    {
        Known(InputFeed::Press(Control(words)), words);
        _lastPressed = words[0];
        // Frames must pass while the control is down and again once it is up. Otherwise both
        // changes would fall between two frames, and a second press right after could look like
        // one long press.
        Frames(0.1f);
        InputFeed::Release(Control(words));
        Frames(0.1f);
    }

    /// "hold W", or "hold W 2" for so many seconds.
    void Hold(const Words& words)
    {
        float seconds;
        // The last word is a time only if a control stands before it: `hold 2` holds the key 2,
        // and `hold 2 3` holds it for three seconds. Without a time the control stays down until
        // `release`.
        if (words.size() < 2 || words.back().size() < 1 || !IsNumber(words.back(), seconds)) {
            Known(InputFeed::Press(Control(words)), words);
            return Frames(frameTime);
        }
        Words control(words.begin(), words.end() - 1);
        Known(InputFeed::Press(Control(control)), control);
        Frames(seconds);
        InputFeed::Release(Control(control));
        Frames(frameTime);
    }

    void Release(const Words& words)
    {
        Known(InputFeed::Release(Control(words)), words);
        Frames(frameTime);
    }

    /// "move gamepad leftStick 0 1"
    void Move(const Words& words)
    {
        if (words.size() < 3)
            throw Failure("needs a control and two numbers");
        // The last two words are the value and all before them name the control. This step doesn't
        // set it back, so a stick stays tilted until something else moves it.
        Words control(words.begin(), words.end() - 2);
        Vector2 value(Number(words, words.size() - 2), Number(words, words.size() - 1));
        Known(InputFeed::Set(Control(control), value), control);
        Frames(frameTime);
    }

    static Vector2 Place(const Words& words)
    {
        std::string problem;
        Vector2 place(0);
        float x, y;
        // Exactly two numbers are shares of the screen: 0.5 0.5 on 1920 by 1080 is the pixel 960
        // 540. All else is looked up as a visible text or an object's name.
        if (words.size() == 2 && IsNumber(words[0], x) && IsNumber(words[1], y))
            return PlaceOnScreen({x, y});
        if (!FindOnScreen(Join(words), place, problem))
            throw Failure(problem);
        return place;
    }

    void Point(const Words& words)
    {
        InputFeed::PointAt(Place(words));
        Frames(0.1f);
    }

    void Click(const Words& words)
    {
        // Pointing comes first and plays its own frames, so that the game knows where the pointer
        // is before the button goes down.
        Point(words);
        Press({"mouse", "leftButton"});
    }

    void Touch(const Words& words)
    {
        InputFeed::TouchAt(0, Place(words));
        _lastPressed.clear();
        Frames(0.1f);
        InputFeed::LiftTouch(0);
        Frames(0.1f);
    }

    /// Puts the finger down where it isn't yet, or moves it on, over 0.3 s.
    void Drag(const Words& words)
    {
        // On the first drag both ends are the same, so the finger rests in place for all 18
        // frames. Later drags start from where it was left: 180 pixels are covered in steps of 10.
        // The finger stays down until `lift`.
        Vector2 to = Place(words), from = _isDragging ? _finger : to;
        _isDragging = true;
        for (int step = 1; step <= 18; ++step) {
            _finger = from + (to - from) * (float(step) / 18);
            InputFeed::TouchAt(heldFinger, _finger);
            PlayFrame(frameTime);
        }
    }

    void Lift(const Words&)
    {
        _isDragging = false;
        InputFeed::LiftTouch(heldFinger);
        Frames(0.1f);
    }

    /// "lead Hero 3 40" with the stick; "by mouse" clicks ahead of it, "by touch" holds a finger down.
    void Lead(const Words& words)
    {
        constexpr float near = 0.7f, clickAhead = 3;
        const std::string stick = "<Gamepad>/leftStick";
        bool isByMouse = Join(words, 3) == "by mouse", isByTouch = Join(words, 3) == "by touch";
        const Vector2 finger = PlaceOnScreen(Vector2(0.2f, 0.4f));
        // The finger first goes down at its resting place and a frame is played, so that the
        // touches that follow move away from a known start.
        if (isByTouch) {
            InputFeed::TouchAt(leadingFinger, finger);
            PlayFrame(frameTime);
        }
        Vector2 goal(Number(words, 1), Number(words, 2));
        // Gives up after 60 s. The object is looked up anew each time round, because the frames in
        // between may have removed or replaced it.
        for (double end = Time::realNow() + 60; Time::realNow() < end;) {
            const SceneObject* object = Scenes::FindObject(words[0]);
            if (!object)
                throw Failure("there is no active object \"" + words[0] + "\"");
            Vector3 here = object->transform().position();
            Vector2 way = goal - Vector2(here.x, here.z);
            // Near enough is 0.7 units, measured on the ground by x and z only. The stick or
            // finger is let go before returning, or the input would stay on during the next steps.
            // Beyond this test the way is never zero, so normalizing and dividing by its length
            // below are well defined.
            if (glm::length(way) < near) {
                if (isByTouch)
                    InputFeed::LiftTouch(leadingFinger);
                else if (!isByMouse)
                    InputFeed::Set(stick, {});
                return Frames(frameTime);
            }
            if (isByMouse) {
                // Clicks at most 3 units ahead: with 12 to go the factor is 3 / 12, a quarter of
                // the way. Closer than 3 the factor is 1, which is the goal itself.
                Vector2 ahead = way * std::min(1.0f, clickAhead / glm::length(way));
                InputFeed::PointAt(PlaceOnScreen(here + Vector3(ahead.x, 0, ahead.y)));
                Press({"mouse", "leftButton"});
                Frames(0.3f);
            } else if (isByTouch) {
                // A quarter of the screen's height from the resting place, in the direction to
                // walk: 270 pixels at a height of 1080.
                InputFeed::TouchAt(leadingFinger, finger + glm::normalize(way) * Screen::size().y * 0.25f);
                PlayFrame(frameTime);
            } else {
                InputFeed::Set(stick, glm::normalize(way));
                PlayFrame(frameTime);
            }
        }
        throw Failure("it doesn't get there, but to " + Plain(Ask({words[0], "position"})));
    }

    /// "mash 30 7": hits everything without sense for 30 seconds; the other number chooses in which way.
    void Mash(const Words& words)
    {
        // The left mouse button stands here twice and so is chosen twice as often as each other
        // control.
        static const Words buttons = {
            "<Keyboard>/w",           "<Keyboard>/a",           "<Keyboard>/s",
            "<Keyboard>/d",           "<Keyboard>/upArrow",     "<Keyboard>/downArrow",
            "<Keyboard>/leftArrow",   "<Keyboard>/rightArrow",  "<Keyboard>/space",
            "<Keyboard>/enter",       "<Keyboard>/escape",      "<Keyboard>/tab",
            "<Keyboard>/leftShift",   "<Mouse>/leftButton",     "<Mouse>/leftButton",
            "<Mouse>/rightButton",    "<Gamepad>/buttonSouth",  "<Gamepad>/buttonEast",
            "<Gamepad>/buttonNorth",  "<Gamepad>/buttonWest",   "<Gamepad>/start",
            "<Gamepad>/leftShoulder", "<Gamepad>/rightShoulder"};
        // The second number seeds the generator, so a run that went wrong can be played again with
        // the same choices.
        std::mt19937 random(unsigned(Number(words, 1)));
        auto share = [&] { return std::uniform_real_distribution<float>(0, 1)(random); };
        auto anyPlace = [&] { return PlaceOnScreen(Vector2(share(), share())); };
        Words held;
        for (double end = Time::realNow() + Number(words, 0); Time::realNow() < end; PlayFrame(frameTime)) {
            // One draw a frame, compared with rising limits: 10 % press, 12 % release, 5 % point,
            // and so on, while about two thirds do nothing. Releases are likelier than presses,
            // which keeps few controls held. With nothing held, the draws for releasing fall
            // through to pointing.
            float what = share();
            if (what < 0.10f) {
                held.push_back(buttons[random() % buttons.size()]);
                InputFeed::Press(held.back());
            } else if (what < 0.22f && !held.empty()) {
                InputFeed::Release(held.front());
                held.erase(held.begin());
            } else if (what < 0.27f) {
                InputFeed::PointAt(anyPlace());
            } else if (what < 0.29f) {
                InputFeed::Set("<Gamepad>/leftStick", {share() * 2 - 1, share() * 2 - 1});
            } else if (what < 0.30f) {
                InputFeed::TouchAt(int(random() % 3), anyPlace());
            } else if (what < 0.32f) {
                InputFeed::LiftTouch(int(random() % 3));
            } else if (what < 0.322f) {
                InputFeed::Disconnect("Gamepad");
            } else if (what < 0.324f) {
                Screen::SetSize(640 + int(random() % 2000), 480 + int(random() % 1000));
            }
        }
        // Lets go of everything that may still be down, so that it doesn't reach into the next
        // steps. The screen keeps the last size it was given.
        for (const std::string& each : held)
            InputFeed::Release(each);
        for (int finger = 0; finger < 3; ++finger)
            InputFeed::LiftTouch(finger);
        InputFeed::Set("<Gamepad>/leftStick", {});
        Frames(0.5f);
    }

    void Type(const Words& words)
    {
        InputFeed::Type(Join(words));
        Frames(0.1f);
    }

    void Picture(const Words& words)
    {
        // Without a folder the step passes silently, so the same script runs with and without
        // pictures. `film` fails in that case.
        if (_settings.pictures.empty())
            return;
        if (!TakePicture(_settings.pictures / (Join(words) + ".png")))
            throw Failure("the picture can't be written");
    }

    /// "film storm 16" keeps so many seconds as pictures and sound, for tools/make-films.
    void Film(const Words& words)
    {
        constexpr int rate = 30;
        if (_settings.pictures.empty() || words.size() != 2)
            throw Failure("needs a name, a number of seconds, and a folder for pictures");
        Files::Path folder = _settings.pictures / words[0];
        std::error_code ignored;
        std::filesystem::create_directories(folder, ignored);
        Audio::SaveSound(folder / "sound");
        for (int i = 0; i < int(Number(words, 1) * rate); ++i) {
            // A picture is asked for before the frame that fills it is played. Frames last 1/30 s
            // here, so `film storm 16` gives 480 pictures, 0.png to 479.png.
            Drawing::SavePicture(folder / (std::to_string(i) + ".png"));
            PlayFrame(1.f / rate);
        }
        Audio::SaveSound({});
    }

    /// "with FILE" puts a saved game into the first slot, as if it had been played before.
    void Restart(const Words& words)
    {
        if (words.empty())
            return BeginAnew(_settings.start);
        // The path is relative to the script's folder. The file is read before anything is torn
        // down, so a wrong name fails while the old game still runs.
        Files::Path saved = _settings.script.parent_path() / words.back();
        std::optional<std::string> game = words[0] == "with" ? Files::Read(saved) : std::nullopt;
        if (!game)
            throw Failure("there is no saved game " + saved.string());
        BeginAnew([&] { // only now: the game that is left saves itself
            Files::Write(Files::persistentData() / "Saves/SaveSlot0.json", *game);
            _settings.start();
        });
    }

    // The :: below reaches the engine's Restart, since the plain name would be this class's own
    // step. Begin then runs as it did the first time, so the watchers are called again for each
    // new start.
    void BeginAnew(const std::function<void()>& start)
    {
        ::Restart();
        Begin(start);
    }

    /// The scene alone, as if the game began there.
    void Visit(const Words& words)
    {
        // The callback writes into this local variable, so the function must not return while the
        // scene is still loading. That is why it plays frames until loading is over instead of for
        // a fixed time.
        bool isThere = false;
        BeginAnew([&] {
            Scenes::Load(Join(words),
                         {nullptr, [&](const SceneResult& result) { isThere = bool(result.scene); }});
        });
        do
            PlayFrame(frameTime);
        while (Scenes::isLoading());
        if (!isThere)
            throw Failure("there is no such scene");
    }

    /// "screen 2560 1080", or "screen 2400 1080 80" when so many pixels at each side are hidden by notches.
    void ShowOn(const Words& words)
    {
        int width = int(Number(words, 0)), height = int(Number(words, 1));
        Screen::SetSize(width, height);
        float notch = words.size() > 2 ? Number(words, 2) : 0;
        // `screen 2400 1080 80` leaves an area 2240 wide that begins at 80. Without a third number
        // an empty area is set, which replaces one left by an earlier `screen`.
        Screen::SetSafeArea(notch > 0 ? Rect{notch, 0, float(width) - 2 * notch, float(height)} : Rect{});
        Frames(0.1f);
    }

    void Connect(const Words& words) { Known(InputFeed::Connect(Join(words)), words); }
    void Disconnect(const Words& words) { InputFeed::Disconnect(Join(words)); }

    const Journey::Settings& _settings;
    std::string _lastPressed = "enter"; // the first word; empty when something was touched since
    bool _isDragging = false;
    // In pixels, and of use only while _isDragging is set.
    Vector2 _finger{0};
};

bool Journey::Play(const Settings& settings)
{
    std::optional<std::string> script = Files::Read(settings.script);
    if (!script) {
        Log::Error(settings.script.string() + " can't be read");
        return false;
    }
    // Has to come before the player is made, because its constructor already starts the game.
    setenv("LC_ALL", "en_GB", 1); // scripts name English texts, whoever plays them
    Player player(settings);
    size_t start = 0;
    for (int number = 1; start < script->size(); ++number) {
        // The last line may lack its line break; find then gives npos, which is cut to the
        // script's size. Empty lines and remarks are counted too, so the number in the error
        // message is the line's number in the file.
        size_t end = std::min(script->find('\n', start), script->size());
        std::string line = script->substr(start, end - start);
        start = end + 1;
        try {
            if (Words words = Split(line); !words.empty())
                player.Do(words);
        } catch (const Failure& failure) {
            Log::Error(settings.script.string() + ":" + std::to_string(number) + ": " + line + "\n    " +
                       failure.what());
            // Shows the moment of the failure, apart from the one frame that TakePicture plays.
            if (!settings.pictures.empty())
                TakePicture(settings.pictures / "failed.png");
            return false;
        }
    }
    return true;
}
