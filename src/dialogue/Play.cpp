/*
 * Turns a written play into the Json of a dialogue, one line at a time. A line that starts at the
 * margin is a setting, a speaker or "Answers:"; an indented one belongs to whatever was opened
 * last, which is kept in said. That part is added to the play as soon as it opens and filled
 * afterwards, so copies of a Json must go on sharing their data. The first mistake ends the
 * reading, with its line number in problem.
 */
#include "dialogue/Play.h"

#include "dialogue/StageDirections.h"
#include "engine/assets/Assets.h"
#include "engine/text/Strings.h"

static Assets::TextForm dialogues(".dialogue", ReadPlay);

/// "Brannock, Left, Cloud" speaks.
static Json Speech(std::string_view speaker)
{
    Json line = Json::Object();
    line.Set("type", "MigratedDialogueEntryData");
    std::vector<std::string> words = Split(speaker, ',');
    line.Set("character", Trimmed(words.front()));
    for (size_t i = 1; i < words.size(); ++i) {
        std::string_view word = Trimmed(words[i]);
        // The words after the name may come in either order: "Brannock, Left, Cloud" gives
        // entrySide Left and speechBubbleType Cloud. A word that is no side is taken for a bubble,
        // without a check here.
        line.Set(word == "Left" || word == "Right" ? "entrySide" : "speechBubbleType", word);
    }
    return line;
}

/// One more language of a line or an answer.
static void AddText(Json said, std::string_view text)
{
    // The order of the languages counts: the first text becomes the line's own, and the following
    // ones go to translations in the order in which they are written.
    if (!said.Has("text")) {
        said.Set("text", text);
        said.Set("status", "Approved");
        said.Set("translations", Json::Array());
    } else {
        said["translations"].Add(Json::Object({{"text", text}}));
    }
}

Json ReadPlay(const std::string& text, std::string& problem)
{
    Json play =
        Json::Object({{"type", "DialogueSettings"}, {"lines", Json::Array()}, {"answers", Json::Array()}});
    Json said; // what is being written down
    bool isAnswering = false;

    int number = 0;
    auto fail = [&](const std::string& what) {
        problem = "line " + std::to_string(number) + ": " + what;
        return Json();
    };
    auto note = [&](Json part) { part.Set("note", "line " + std::to_string(number)); };
    for (const std::string& written : Split(text, '\n')) {
        // Counted before blank lines and remarks are skipped, so that the numbers agree with the
        // written text.
        ++number;
        std::string_view line = Trimmed(written);
        if (line.empty() || line.front() == '#')
            continue;

        // Asked of the untrimmed line, since line has lost its indentation. It isn't blank, so
        // front() exists.
        if (!std::isspace(static_cast<unsigned char>(written.front()))) {
            size_t colon = line.find(':');
            if (colon == line.npos)
                return fail("needs a speaker and a colon; what he says stands below, further in");
            // Words after the colon make it a setting, so "Brannock: Stop!" doesn't let Brannock
            // speak.
            if (colon + 1 < line.size()) { // about the dialogue itself
                std::string_view value = Trimmed(line.substr(colon + 1));
                Json read = Json::Parse(value);
                // What can't be parsed as Json is kept as plain text.
                play.Set(line.substr(0, colon), read.isAbsent() ? Json(value) : read);
                continue;
            }
            if (line == "None:")
                return fail("nobody says this");
            isAnswering = line == "Answers:";
            // Nothing is open right after "Answers:", so a text before the first "- " is refused
            // below.
            said = isAnswering ? Json() : Speech(line.substr(0, colon));
            if (!isAnswering) {
                note(said);
                play["lines"].Add(said);
            }
            continue;
        }

        // A dash without a space behind it, as in "-5", is ordinary text.
        if (line.starts_with('-') && (line.size() == 1 || line[1] == ' ')) {
            if (!isAnswering)
                return fail("answers stand below a line that says \"Answers:\"");
            // Trimming has taken the space from an empty "- ", so only the dash is left.
            if (line.size() == 1)
                return fail("an answer needs a text");
            said = Json::Object({{"type", "MigratedDialogueOptionData"}});
            note(said);
            play["answers"].Add(said);
            line = Trimmed(line.substr(2));
        }
        if (said.isAbsent())
            return fail(isAnswering ? "an answer begins with \"- \"" : "nobody says this");

        // Afterwards a line that starts with a bracket has at least two characters, which the
        // substr below relies on.
        if (line.starts_with('[') != line.ends_with(']'))
            return fail("what happens stands between two brackets, on a line of its own");
        if (!line.starts_with('[')) {
            AddText(said, line);
            continue;
        }
        if (isAnswering)
            return fail("nothing happens with an answer by itself; whoever begins the dialogue gives it "
                        "optionEffects");
        std::string_view direction = line.substr(1, line.size() - 2);
        Json effect = ReadStageDirection(direction);
        if (effect.isAbsent()) {
            std::string meant = SuggestStageDirection(direction);
            return fail("nothing is known to happen by " + std::string(line) +
                        (meant.empty() ? "" : "; do you mean [" + meant + "]?"));
        }
        note(effect);
        if (!said.Has("entryEffects"))
            said.Set("entryEffects", Json::Array());
        said["entryEffects"].Add(effect);
    }
    // Catches a play that ends on "Answers:", which no later line could have reported.
    if (isAnswering && said.isAbsent())
        return fail("there are no answers below \"Answers:\"");
    return play;
}
