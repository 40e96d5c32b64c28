/*
 * Replaces each input tag in a text by something that the player recognises. The text is scanned
 * once from left to right, and the name inside a tag is looked up in the list of entries. On a
 * gamepad the entry's control goes through the player's rebinding and becomes a sprite tag, or
 * else the localised name. On other devices a touch picture is tried first, then the English name
 * of the key. The device is asked for anew with each text, so a text has to be replaced again
 * after the device changes.
 */
#include "input/prompts/InputLocalisedTextMapping.h"

#include "core/messages/ScreenMessages.h"
#include "engine/object/Describe.h"
#include "input/navigation/ControllerType.h"
#include "input/prompts/ControllerIconMapSettings.h"
#include "input/prompts/ControllerIconMapper.h"
#include "text/localisation/LocalisationSettings.h"

RECORD(InputLocalisedTextMapping::Entry)
    .field("input", &InputLocalisedTextMapping::Entry::input)
    .field("controlPath", &InputLocalisedTextMapping::Entry::controlPath)
    .field("controllerLocXbox", &InputLocalisedTextMapping::Entry::controllerLocXbox)
    .field("controllerLocPlaystation", &InputLocalisedTextMapping::Entry::controllerLocPlaystation)
    .field("keyMousePath", &InputLocalisedTextMapping::Entry::keyMousePath)
    .field("keyMouseLoc", &InputLocalisedTextMapping::Entry::keyMouseLoc)
    .field("mobilePath", &InputLocalisedTextMapping::Entry::mobilePath);

ASSET(InputLocalisedTextMapping)
    .field("texts", &InputLocalisedTextMapping::_texts)
    .field("iconMapSettings", &InputLocalisedTextMapping::_iconMapSettings);

// The sheet's text follows "<sprite" directly, so it has to bring its own separator.
static std::string SpriteTag(const std::string& sheet, int index)
{
    return "<sprite" + sheet + " index=" + std::to_string(index) + ">";
}

std::string InputLocalisedTextMapping::GetReplacedText(const std::string& text, MobilePath touchPrompt) const
{
    static constexpr std::string_view opening = "<input ";
    size_t begin = text.find(opening);
    // A text without tags goes back unchanged, before the device is even asked for.
    if (begin == text.npos)
        return text;

    ControllerType device = Messenger::Ask<QConsoleType>().controllerType;
    std::string replaced;
    size_t done = 0;
    for (; begin != text.npos; begin = text.find(opening, done)) {
        size_t end = text.find('>', begin);
        // A tag that is never closed ends the scan. Since `done` still stands behind the previous
        // tag, the rest is appended as it was written.
        if (end == text.npos)
            break;
        // In "Press <input Jump>" the tag begins at 6 and ends at 17, so the name starts at 13 and
        // has 17 - 6 - 7 = 4 characters.
        std::string input = text.substr(begin + opening.size(), end - begin - opening.size());
        replaced += text.substr(done, begin - done);
        if (device == ControllerType::Gamepad) {
            replaced += GamepadTag(input);
        } else {
            const Entry* entry = Find(input);
            // The entry's own picture is used only for fingers and only when the caller gave no
            // prompt; an unlisted input has no entry to take it from.
            bool isOwn = touchPrompt == MobilePath::none && device == ControllerType::Touch && entry;
            std::string tag = TouchTag(isOwn ? entry->mobilePath : touchPrompt);
            replaced += tag.empty() ? GetEnglishInputText(input) : tag;
        }
        // The next search starts behind this tag in the source text, so what was put in is never
        // scanned for tags itself.
        done = end + 1;
    }
    return replaced + text.substr(done);
}

static const GamepadTextIcons& IconsInHand(const ControllerIconMapSettings& all)
{
    switch (Messenger::Ask<QConsoleType>().consoleType) {
    case ConsoleType::Xbox:
        return all.xboxText();
    case ConsoleType::Nintendo:
        return all.nintendoSwitchText();
    // PlayStation pictures also serve consoles without a case, so there is always a table to
    // return.
    default:
        return all.psText();
    }
}

std::string InputLocalisedTextMapping::TouchTag(MobilePath prompt) const
{
    std::string sheet;
    int icon = _iconMapSettings ? _iconMapSettings->mobileText().GetIconId(prompt, sheet) : -1;
    // An empty result tells the caller to write the key's name instead.
    return icon >= 0 ? SpriteTag(sheet, icon) : "";
}

std::string InputLocalisedTextMapping::GamepadTag(const std::string& input) const
{
    ControllerPath path = GetControllerPath(input, ControllerType::Gamepad);
    // With no key given, the gamepad control alone decides which action map is searched. The
    // entry's key could lead to a different map.
    KeyMousePath noKey = KeyMousePath::none;
    ControllerIconMapper::ConvertToEffectivePath(path, noKey);
    std::string sheet;
    int icon = _iconMapSettings ? IconsInHand(*_iconMapSettings).GetIconId(path, sheet) : -1;
    if (icon >= 0)
        return SpriteTag(sheet, icon);
    const LocalisedText* name = GetInputText(input);
    // An input that isn't listed has no name either, so its tag vanishes from the text.
    return name ? name->text() : "";
}

const InputLocalisedTextMapping::Entry* InputLocalisedTextMapping::Find(const std::string& input) const
{
    // The name has to match exactly, including case and spaces. Of two entries with the same
    // input, the first one wins.
    for (const Entry& entry : _texts)
        if (entry.input == input)
            return &entry;
    return nullptr;
}

const LocalisedText* InputLocalisedTextMapping::GetInputText(const std::string& input) const
{
    const Entry* entry = Find(input);
    if (!entry)
        return nullptr;
    QConsoleType inHand = Messenger::Ask<QConsoleType>();
    // The console type counts only together with a gamepad: a player on keyboard gets the key's
    // name whatever the console type says.
    bool isGamepad = inHand.controllerType == ControllerType::Gamepad;
    if (isGamepad && inHand.consoleType == ConsoleType::Playstation)
        return &entry->controllerLocPlaystation;
    if (isGamepad && inHand.consoleType == ConsoleType::Xbox)
        return &entry->controllerLocXbox;
    return &entry->keyMouseLoc;
}

std::string InputLocalisedTextMapping::GetEnglishInputText(const std::string& input) const
{
    const Entry* entry = Find(input);
    return entry ? LocalisationSettings::GetEnglishTextValue(entry->keyMouseLoc.id(), true) : "";
}

ControllerPath InputLocalisedTextMapping::GetControllerPath(const std::string& input,
                                                            ControllerType device) const
{
    const Entry* entry = device == ControllerType::Gamepad ? Find(input) : nullptr;
    return entry ? entry->controlPath : ControllerPath::none;
}

KeyMousePath InputLocalisedTextMapping::GetKeyMousePath(const std::string& input, ControllerType device) const
{
    // Touch gets the key as well, since only a gamepad is left out.
    const Entry* entry = device != ControllerType::Gamepad ? Find(input) : nullptr;
    return entry ? entry->keyMousePath : KeyMousePath::none;
}
