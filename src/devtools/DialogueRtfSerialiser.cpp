#include "devtools/DialogueRtfSerialiser.h"

#include "core/utils/StringUtils.h"
#include "dialogue/DialogueSettings.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"

#include <algorithm>
#include <cctype>

// ---- The kinds of lines ----

static constexpr const char* documentHead = "{\\rtf1\\ansi\r\n"
                                            "{\\fonttbl\\f0\\fmodern\\fcharset0 Courier;}\r\n"
                                            "\\margl1440\\margr1440\r\n";
static constexpr const char* titleLine = "\\pard\\plain \\f0\\fs24\\sb0\\qc\\li0\\ri0 #TEXT#\\par\r\n";
static constexpr const char* sceneHeading =
    "\\pard\\plain \\f0\\fs24\\sb480\\ql\\caps\\li720\\ri0 EXT. #TEXT#\\par\r\n";
static constexpr const char* actionLine = "\\pard\\plain \\f0\\fs24\\sb240\\ql\\li720\\ri0 #TEXT#\\par\r\n";
static constexpr const char* characterLine =
    "\\pard\\plain \\f0\\fs24\\sb240\\qlcaps\\li3600\\ri360 #TEXT#\\par\r\n";
static constexpr const char* dialogueLine =
    "\\pard\\plain \\f0\\fs24\\sb0\\ql\\li2160\\ri2235 #TEXT#\\par\r\n";
static constexpr const char* optionsNote =
    "\\pard\\plain \\f0\\fs24\\sb0\\ql\\fi-145\\li3025\\ri2880 (options; the "
    "player choose one of the following)\\par\r\n";
static constexpr const char* optionReference =
    "\\pard\\plain \\f0\\fs24\\sb0\\ql\\fi-145\\li3025\\ri2880 (#TEXT#)\\par\r\n";

/// So that no letter of a text is taken for a command.
static std::string Escaped(const std::string& text)
{
    std::string escaped;
    auto add = [&](uint32_t unit) { escaped += "\\u" + std::to_string(int16_t(unit)) + "?"; };
    for (char32_t code : ToCodePoints(text))
        if (code == U'\\' || code == U'{' || code == U'}')
            (escaped += '\\') += char(code);
        else if (code == U'\n')
            escaped += "\\line ";
        else if (code >= U' ' && code < 0x7F)
            escaped += char(code);
        else if (code > 0xFFFF) {
            add(0xD800 + ((code - 0x10000) >> 10));
            add(0xDC00 + ((code - 0x10000) & 0x3FF));
        } else if (code > 0x7F)
            add(code);
    return escaped;
}

static void Add(std::string& builder, const char* line, const std::string& text)
{
    builder += Replaced(line, "#TEXT#", Escaped(text));
}

static std::string Raised(std::string text)
{
    for (char& each : text)
        each = char(std::toupper(static_cast<unsigned char>(each)));
    return text;
}

// ---- The document ----

std::string DialogueRtfSerialiser::Serialise(std::vector<DialogueSettings*> dialogues)
{
    std::string document;
    GenerateTitlePage(document);
    std::stable_sort(dialogues.begin(), dialogues.end(), [](const auto* one, const auto* other) {
        return Lowered(one->dialogueName) < Lowered(other->dialogueName);
    });
    for (const DialogueSettings* each : dialogues)
        GenerateDialogue(document, *each);
    return document + "}";
}

void DialogueRtfSerialiser::GenerateTitlePage(std::string& builder)
{
    builder += documentHead;
    for (int line = 1; line <= 48; ++line)
        Add(builder, titleLine,
            line == 18   ? "Lirrowand"
            : line == 22 ? "Written by"
            : line == 25 ? "Vossmarden"
                         : "");
}

void DialogueRtfSerialiser::GenerateDialogue(std::string& builder, const DialogueSettings& dialogue)
{
    Add(builder, sceneHeading, Raised(dialogue.dialogueName));
    Add(builder, actionLine, dialogue.description.empty() ? "Missing description" : dialogue.description);

    auto textOf = [&](const IDialogueBaseData& data) {
        return data.localisationStringId().empty() ? ""
                                                   : StringUtils::GetHtmlStrippedText(data.GetText(dialogue));
    };
    std::string previous;
    for (const MigratedDialogueEntryData* entry : dialogue.entries()) {
        std::string speaker = Raised(GetCharacterNames({entry->character}));
        Add(builder, characterLine, speaker + (speaker == previous ? " (CONT'D)" : ""));
        Add(builder, dialogueLine, textOf(*entry));
        previous = speaker;
    }

    if (dialogue.options().empty())
        return;
    Add(builder, characterLine, Raised(GetCharacterNames({CharacterIds::Orvanel})));
    builder += optionsNote;
    int number = 0;
    for (const MigratedDialogueOptionData* option : dialogue.options()) {
        Add(builder, dialogueLine, std::to_string(++number) + ". " + textOf(*option));
        Add(builder, optionReference, "None");
    }
}

std::string DialogueRtfSerialiser::GetCharacterNames(const std::vector<CharacterIds>& characters)
{
    std::string names;
    for (CharacterIds each : characters) {
        if (!names.empty())
            names += ", ";
        GetCharacterName(each, names);
    }
    return names;
}

void DialogueRtfSerialiser::GetCharacterName(CharacterIds character, std::string& builder)
{
    for (const auto& [id, name] : EnumNames<CharacterIds>::all) {
        if (id != character)
            continue;
        for (const char* letter = name; *letter; ++letter) {
            if (letter != name && std::isupper(static_cast<unsigned char>(*letter)) && letter[-1] != ' ')
                builder += ' ';
            builder += *letter;
        }
        return;
    }
}
