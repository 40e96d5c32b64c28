/*
 * Splits a text into what labels read and what our own tags ask for. Init must run first, since it
 * fills the table that gives the kinds of a tag by its lowered name; SearchForTags then hands the
 * text to a TagSearch, which walks it once, byte by byte. Plain characters go straight to the
 * stripped text, while a closed tag is looked up and then filed by its position or written back
 * for the label. Names without a kind are collected and dropped from the text.
 */
#include "text/richer/RicherTags.h"

#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/text/Strings.h"

RECORD(RicherTagsSettings::RicherTagDefinitionData)
    .field("tagName", &RicherTagsSettings::RicherTagDefinitionData::tagName)
    .alone()
    .field("description", &RicherTagsSettings::RicherTagDefinitionData::description);

ASSET(RicherTagsSettings)
    .field("textAnimTags", &RicherTagsSettings::_textAnimTags)
    .field("rendererMarkupTags", &RicherTagsSettings::_rendererMarkupTags)
    .field("eventTags", &RicherTagsSettings::_eventTags)
    .field("charAnimTags", &RicherTagsSettings::_charAnimTags)
    .field("charAnimUITags", &RicherTagsSettings::_charAnimUITags)
    .field("restrictWiggle", &RicherTagsSettings::_restrictWiggle)
    .field("maxWiggleMove", &RicherTagsSettings::_maxWiggleMove)
    .field("maxWiggleTime", &RicherTagsSettings::_maxWiggleTime);

static constexpr const char* labelTags[] = {
    "align",  "allcaps",     "alpha",        "b",           "br",          "color",    "cspace",
    "font",   "i",           "indent",       "line-height", "line-indent", "link",     "lowercase",
    "margin", "margin-left", "margin-right", "mark",        "mspace",      "noparse",  "nobr",
    "page",   "pos",         "smallcaps",    "size",        "space",       "sprite",   "s",
    "style",  "sub",         "sup",          "u",           "uppercase",   "voffset",  "width",
    "a",      "action",      "class",        "font-weight", "gradient",    "material", "rotate",
    "scale",  "table",       "td",           "th",          "tr"};

RicherTagsSettings::Tags RicherTagsSettings::LabelTags()
{
    Tags tags;
    for (const char* name : labelTags)
        tags.push_back({name});
    return tags;
}

void RicherTagsSettings::Init()
{
    auto add = [&](const Tags& tags, TagType type) {
        for (const RicherTagDefinitionData& tag : tags) {
            // A new name starts with 0, no kind. The first list that has it decides: a later one
            // is logged and its entry dropped, while a portrait animation adds its bit to what is
            // there.
            int& types = _tagTypesByName[Lowered(tag.tagName)];
            if (types && type != CharacterAnimationUI)
                Log::Content(address(), "two kinds of tags are called \"" + tag.tagName + "\"");
            else
                types |= type;
        }
    };
    add(_textAnimTags, RicherText);
    add(_rendererMarkupTags, LabelMarkup);
    add(_eventTags, EventTag);
    add(_charAnimTags, CharacterAnimation);
    // Last, because this kind alone may join a name that has one already. Were it added earlier, a
    // shared name in a later list would count as a clash and lose its other meaning.
    add(_charAnimUITags, CharacterAnimationUI);
    SettingsAssetSingleton::Init();
}

// ---- Reading one of our own tags ----

struct RicherTagForm {
    std::string_view name;
    TagIDs id;
    std::vector<float> values; // unless the tag says others
    size_t parameters;         // how many it may have
    const char* surplus;
};

// Expects the name in lower case and with its slash, as closing tags have rows of their own. A
// name such as "/speed" has no row and yields null.
static const RicherTagForm* FormOf(const std::string& name)
{
    static const RicherTagForm forms[] = {
        {"speed",
         TagIDs::Speed,
         {0.03f},
         1,
         "Speed only takes one parameter, any subsequent parameters will be ignored!"},
        {"wave",
         TagIDs::Wave,
         {10, 0.05f, 0.05f},
         3,
         "Wave only takes three parameter, any subsequent parameters will be ignored!"},
        {"/wave", TagIDs::WaveEnd, {}, 0, ""},
        {"wiggle",
         TagIDs::Wiggle,
         {2, 0.05f},
         2,
         "Wiggle only takes two parameter, any subsequent parameters will be ignored!"},
        {"/wiggle", TagIDs::WiggleEnd, {}, 0, ""},
        {"pause", TagIDs::Pause, {0.2f}, SIZE_MAX, ""},
    };
    for (const RicherTagForm& form : forms)
        if (form.name == name)
            return &form;
    return nullptr;
}

/// The values of a tag; none when one of them can't be read.
static std::optional<std::vector<float>> ReadValues(const RicherTagForm& form, const std::string& text)
{
    // Starts from the defaults, so a tag may give fewer values than it has: "wave=4" becomes 4,
    // 0.05 and 0.05.
    std::vector<float> values = form.values;
    if (text.empty() || !form.parameters)
        return values;
    std::vector<std::string> parts = Split(text, ';');
    for (size_t i = 0; i < parts.size(); ++i) {
        if (i >= form.parameters) {
            Log::Warning(form.surplus);
            break;
        }
        // Semicolons part the values, so a comma can stand for the decimal point:
        // "wiggle=default;0,1" keeps the 2 and sets 0.1.
        std::optional<float> value = ReadNumber(Replaced(parts[i], ",", "."));
        // Pause accepts further values without a warning but has room for one: "pause=1;2" rests
        // for 1 second.
        if (value && i < values.size())
            values[i] = *value;
        if (!value && Lowered(parts[i]) != "default") {
            Log::Error("The value for the given tag '" + std::string(form.name) + "' is not a valid float '" +
                       parts[i] + "'. The tag is not valid and will be ignored!!!");
            return {};
        }
    }
    return values;
}

// ---- Searching a text ----

class TagSearch {
public:
    TagSearch(const RicherTagsSettings& settings, std::string_view text) : _settings(settings)
    {
        for (char each : text)
            Take(each);
    }

    TaggedText found;

private:
    void Take(char character)
    {
        // Starts a tag even within another, so in "a<b<wave>" the "b" is lost and wave is read. A
        // tag still open at the end of the text vanishes.
        if (character == '<') {
            _name.clear();
            _value.clear();
            _isInside = true;
            _hasValue = false;
        } else if (!_isInside) {
            found.stripped += character;
            _characters += (character & 0xC0) != 0x80; // once for all bytes of one
        } else if (character == '>') {
            CloseTag();
            _isInside = false;
        } else if (_hasValue) {
            // Asked before the equals sign, so that a second one belongs to the value: "link=a=b"
            // has the value "a=b".
            _value += character;
        } else if (character == '=') {
            _hasValue = true;
        } else {
            _name += character;
        }
    }

    void CloseTag()
    {
        // Passed on before the look into the table, so it needs no entry there and isn't reported
        // as unknown.
        if (_name.starts_with("latinFont "))
            return KeepMarkup();
        // Opening and closing tags share one entry, so the slash is taken out for the search;
        // _name keeps it, as it tells the two apart later.
        auto known = _settings._tagTypesByName.find(Lowered(Replaced(_name, "/", "")));
        int types = known == _settings._tagTypesByName.end() ? 0 : known->second;
        if (!types)
            found.unknown.push_back(_name);
        // Not a chain of else: a name can be a portrait animation beside another kind, and then
        // both are served.
        if (types & RicherTagsSettings::RicherText)
            AddRicherTag();
        if (types & RicherTagsSettings::CharacterAnimation)
            AddAnimation(found.characterAnimations);
        if (types & RicherTagsSettings::CharacterAnimationUI)
            AddAnimation(found.portraitAnimations);
        if (types & RicherTagsSettings::EventTag)
            found.events[_characters].push_back({_name, _value});
        if (types & RicherTagsSettings::LabelMarkup)
            KeepMarkup();
    }

    void AddRicherTag()
    {
        const RicherTagForm* form = FormOf(Lowered(_name));
        std::optional<std::vector<float>> values;
        if (form)
            values = ReadValues(*form, _value);
        // A name without a form ends here too, so form is not null below.
        if (!values)
            return;
        // Labels count a line break tag as a character, so it shifts this position: in
        // "ab<br><speed=0.1>c" the speed starts at 2 + 1 = 3.
        int position = _characters + _lineBreaks;
        // A pause is filed one place earlier, at the character that it follows: in "Hi<pause=1>!"
        // that is index 1, the "i". At the start of a text it falls on index 0, as nothing comes
        // before.
        if (form->id == TagIDs::Speed)
            found.speeds.push_back({std::max(0.0f, values->at(0)), position});
        else if (form->id == TagIDs::Pause)
            found.pauses.push_back({values->at(0), std::max(0, position - 1)});
        else if (values->empty())
            found.motions[position].push_back({form->id});
        else
            found.motions[position].push_back(Limited({form->id, values->at(0), values->at(1)}));
    }

    MotionTag Limited(MotionTag tag) const
    {
        // Values are cut down but not raised. With limits of 3 and 0.05, "wiggle=10;0.02" becomes
        // 3 and 0.02.
        if (_settings._restrictWiggle && tag.tagID == TagIDs::Wiggle) {
            tag.move = std::min(tag.move, _settings._maxWiggleMove);
            tag.time = std::min(tag.time, _settings._maxWiggleTime);
        }
        return tag;
    }

    void AddAnimation(std::map<int, std::vector<TagCharacterAnimationData>>& animations)
    {
        // The first part that isn't empty is the target, and the others are joined again:
        // "Miller,2,3" gives Miller and "2,3". Without a target the tag does nothing.
        std::string target, parameters;
        for (const std::string& part : Split(_value, ',')) {
            if (part.empty())
                continue;
            if (target.empty())
                target = part;
            else
                parameters += (parameters.empty() ? "" : ",") + part;
        }
        if (!target.empty())
            animations[_characters].push_back({_name, parameters, target});
    }

    void KeepMarkup()
    {
        // Just the mark is left out; the text between the two stays.
        if (_settings.skipHardToReadFX() && (_name == "color" || _name == "/color"))
            return;
        _lineBreaks += _name == "br";
        found.stripped += "<" + _name + (_hasValue ? "=" + _value : "") + ">";
    }

    const RicherTagsSettings& _settings;
    std::string _name, _value;
    bool _isInside = false;
    bool _hasValue = false;
    int _characters = 0;
    int _lineBreaks = 0; // labels count them as characters
};

TaggedText RicherTagsSettings::SearchForTags(std::string_view text) const
{
    // A new search for each call, so no position or open tag carries over from another text.
    return TagSearch(*this, text).found;
}
