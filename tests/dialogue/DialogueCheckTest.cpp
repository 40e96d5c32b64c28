/*
 * Runs CheckDialogues over small made-up plays and looks in the log for the problem that each play
 * contains. Every round starts from a reset and builds its own content folder: first the play,
 * then the people, items and tags it may refer to, and only then the check. A play whose problem
 * is an empty string must leave the log empty.
 */
#include "dialogue/DialogueCheck.h"

#include "dialogue/DialogueWorld.h"
#include "engine/run/Log.h"

class DialogueCheckTest : public DialogueWorld {};

TEST_F(DialogueCheckTest, FindsWhatPlayersWouldMiss)
{
    // The first play gives pears just as the second does, but since it is Critical nobody can
    // interrupt it and miss them.
    struct {
        const char* play;
        const char* problem;
    } cases[] = {
        {"importance: Critical\nBrannock:\n    Take it.<receive-item=Pear,2><happy=Brannock>\n", ""},
        {"Brannock:\n    Take it.<receive-item=Pear,2>\n", "<receive-item> is missed by who interrupts this"},
        {"Brannock:\n    Take it.<receive-item=Pair>\n", "<receive-item=Pair> names no item"},
        {"Brannock:\n    Go!<quest-task-complete=Song,Ask>\n",
         "<quest-task-complete=Song,Ask> names no task"},
        {"Brannock:\n    Go!<open-end-panel=now>\n", "names no number"},
        {"Brannock:\n    Hm.<happy=Bronnack>\n", "<happy=Bronnack> names no character"},
        {"Brannock:\n    Hm.<hapy=Brannock>\n", "nobody knows the tag <hapy>"},
        {"Duck:\n    Quack.\n", "people/Duck.person.json: needs a name"},
        {"None:\n    Hm.\n", "line 1: nobody says this"},
        {"Brannock:\n    Well?\nAnswers:\n    - Yes.\n", "only critical dialogues can be answered"},
    };
    for (const auto& each : cases) {
        PerRunBase::ResetAll();
        AuthorPlays({{"Test", each.play}});
        // This Brannock replaces the nameless one from AuthorPlays. Orvanel and Duck stay
        // nameless, yet the first play logs nothing, so only those who speak need a name.
        for (const auto& [name, text] : std::map<std::string, std::string>{
                 {"catalogue.json", R"({"labels": {"ItemId": ["items/"]}})"},
                 {"people/Brannock.person.json", R"({"type": "Person", "name": ["Brannock"], "height": 2})"},
                 {"Who Says It.asset.json", R"({"note": "Test"})"},
                 {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "pear"})"},
                 {"Assets/6. Settings/Richer Tags Settings.asset.json",
                  R"({"type": "RicherTagsSettings", "charAnimUITags": ["happy"],
                      "eventTags": ["receive-item", "quest-task-complete", "open-end-panel"]})"}})
            Files::Write(folder / "content" / name, text);
        Files::SetContent(folder / "content");
        // Capturing starts after the content is set, so that only what the check itself logs
        // counts.
        Log::Capture log;
        CheckDialogues();
        EXPECT_TRUE(*each.problem ? log.Has(each.problem) : log.text.empty()) << each.play << log.text;
    }
}
