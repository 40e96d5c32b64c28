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
        bool isSide = i == 1 && (words.size() > 2 || word == "Left" || word == "Right" || word == "Auto");
        line.Set(isSide ? "entrySide" : "speechBubbleType", word);
    }
    return line;
}

/// One more language of a line or an answer.
static void AddText(Json said, std::string_view text)
{
    if (!said.Has("text")) {
        said.Set("text", text);
        said.Set("status", "Approved");
        said.Set("translations", Json::Array());
    } else {
        said["translations"].Add(Json::Object({{"text", text}}));
    }
}

/// Reads from the top. What belongs to a line stands below it, further in.
class PlayReader {
public:
    explicit PlayReader(const std::string& text)
    {
        int number = 0;
        for (std::string& written : Split(text, '\n')) {
            ++number;
            std::string_view line = Trimmed(written);
            if (!line.empty() && line.front() != '#')
                _lines.push_back({number, written.find(line.front()), std::string(line)});
        }
    }

    Json Read()
    {
        Json play = Part();
        play.Set("type", "DialogueSettings");
        while (!isFailed() && _at < _lines.size())
            if (!ReadSetting(play))
                ReadSpeaker(play, 0);
        return play;
    }

    std::string problem;

private:
    struct Line {
        int number;
        size_t margin;
        std::string text;
    };

    static Json Part() { return Json::Object({{"lines", Json::Array()}, {"answers", Json::Array()}}); }

    bool isFailed() const { return !problem.empty(); }
    const std::string& line() const { return _lines[_at].text; }
    bool isBelow(size_t margin) const
    {
        return !isFailed() && _at < _lines.size() && _lines[_at].margin > margin;
    }
    /// Somebody about to speak: a name and a colon, with something below it.
    bool isSpeaker() const
    {
        return line().ends_with(':') && _at + 1 < _lines.size() &&
               _lines[_at + 1].margin > _lines[_at].margin;
    }

    void Fail(const std::string& what)
    {
        problem = "line " + std::to_string(_lines[std::min(_at, _lines.size() - 1)].number) + ": " + what;
    }
    Json Noted(Json part) const
    {
        part.Set("note", "line " + std::to_string(_lines[_at].number));
        return part;
    }

    /// Something about the dialogue itself: "importance: Critical".
    bool ReadSetting(Json play)
    {
        size_t colon = line().find(':');
        if (_lines[_at].margin > 0 || colon == std::string::npos || colon + 1 == line().size())
            return false;
        std::string_view value = Trimmed(std::string_view(line()).substr(colon + 1));
        Json read = Json::Parse(value);
        play.Set(line().substr(0, colon), read.isAbsent() ? Json(value) : read);
        ++_at;
        return true;
    }

    void ReadSpeaker(Json part, size_t margin)
    {
        if (_lines[_at].margin > margin || line() == "None:")
            return Fail("nobody says this");
        if (!line().ends_with(':'))
            return Fail("needs a speaker and a colon; what he says stands below, further in");
        if (line() == "Answers:")
            return ReadAnswers(part, margin);

        Json said = Noted(Speech(line().substr(0, line().size() - 1)));
        part["lines"].Add(said);
        for (++_at; isBelow(margin); ++_at) {
            if (line().starts_with("- ") || line() == "-")
                return Fail("answers stand below a line that says \"Answers:\"");
            if (line().starts_with('[') != line().ends_with(']'))
                return Fail("what happens stands between two brackets, on a line of its own");
            line().starts_with('[') ? ReadDirection(said) : AddText(said, line());
            if (isFailed())
                return;
        }
    }

    /// "[receives 2 Pear]" happens with what is said.
    void ReadDirection(Json said)
    {
        std::string_view direction = std::string_view(line()).substr(1, line().size() - 2);
        Json effect = ReadStageDirection(direction);
        if (effect.isAbsent()) {
            std::string meant = SuggestStageDirection(direction);
            return Fail("nothing is known to happen by " + line() +
                        (meant.empty() ? "" : "; do you mean [" + meant + "]?"));
        }
        if (!said.Has("entryEffects"))
            said.Set("entryEffects", Json::Array());
        said["entryEffects"].Add(Noted(effect));
    }

    // ---- Answers ----

    void ReadAnswers(Json part, size_t margin)
    {
        ++_at;
        if (!isBelow(margin))
            return Fail("there are no answers below \"Answers:\"");
        part.Set("replies", Json::Array());
        while (isBelow(margin)) {
            if (line() == "-")
                return Fail("an answer needs a text");
            if (!line().starts_with("- "))
                return Fail("an answer begins with \"- \"");
            part["replies"].Add(ReadAnswer(part["answers"]));
        }
    }

    /// And what it leads to, which is nothing unless something is said about it.
    Json ReadAnswer(Json answers)
    {
        size_t margin = _lines[_at].margin;
        Json answer = Noted(Json::Object({{"type", "MigratedDialogueOptionData"}}));
        answers.Add(answer);
        AddText(answer, Trimmed(line().substr(2)));
        Json reply = Json::Object();
        for (++_at; isBelow(margin);) {
            if (isSpeaker())
                return ReadReply();
            if (line().starts_with('['))
                Fail("nothing happens with an answer by itself, but with the reply to it");
            else if (line().starts_with("->"))
                reply = Noted(Json::Object({{"dialogue", Trimmed(line().substr(2))}}));
            else
                AddText(answer, line());
            ++_at;
        }
        return reply;
    }

    Json ReadReply()
    {
        Json reply = Noted(Part());
        size_t margin = _lines[_at].margin;
        while (isBelow(margin - 1))
            ReadSpeaker(reply, margin);
        return reply;
    }

    std::vector<Line> _lines;
    size_t _at = 0;
};

Json ReadPlay(const std::string& text, std::string& problem)
{
    PlayReader reader(text);
    Json play = reader.Read();
    problem = reader.problem;
    return problem.empty() ? play : Json();
}
