/*
 * Writes mistaken files into a copy of the content and checks the reports that come of them.
 * Expect handles the cases in which one file is checked and the whole log is known; the later
 * tests set up their files themselves, because they call checks that look beyond a single file,
 * such as CheckPages, CheckSoundBanks and DeadEnds. The copy lasts for a whole test, so a file
 * written in one step still counts in the next unless it is removed.
 */
#include "audio/SoundBankCheck.h"
#include "core/spawn/SpawnManager.h"
#include "dialogue/DialogueCheck.h"
#include "engine/World.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/assets/PageCheck.h"
#include "engine/run/Log.h"
#include "game/DeadEnds.h"

/// Mistakes that designers make beside the valley's own content. Each gets one line that tells where it is.
class MistakesTest : public World {
protected:
    MistakesTest()
    {
        std::filesystem::create_directories(folder);
        std::filesystem::copy(CONTENT_DIR, content, std::filesystem::copy_options::recursive);
    }

    // The report is what follows the file's name in the log. For texts/Mistake.texts.json, ",
    // ONLY_ENGLISH: is missing in Russian" has to give the line "error: texts/Mistake.texts.json,
    // ONLY_ENGLISH: is missing in Russian". An empty report means that nothing at all may be
    // logged.
    void Expect(const std::string& file, const std::string& text, const std::string& report) const
    {
        SCOPED_TRACE(text);
        // Cases follow each other within one test, so what the last one left in memory goes first,
        // and the content is set anew after that.
        PerRunBase::ResetAll();
        Files::SetContent(content);
        Files::Write(content / file, text);
        Log::Capture log;
        CheckFile(file);
        // The whole log is compared, so a second line about the same mistake fails as well as a
        // missing one.
        EXPECT_EQ(log.text, report.empty() ? "" : "error: " + file + report + "\n");
        // Only this file goes. Others that a test writes beside it stay, and count in the cases
        // after.
        std::filesystem::remove(content / file);
    }

    const Files::Path content = folder / "content";
};

TEST_F(MistakesTest, InAScene)
{
    // The object's text goes on after "name": "X", and may close that object and open another, as
    // the last case does to have two with one id. The report begins with the object's name; an
    // empty one stands for a case without a mistake.
    struct Case {
        const char* object;
        const char* report;
    };
    // Cases that are right stand beside wrong ones that differ little from them, to show that the
    // checks don't report too much. Fire Life moves the Light of Glow, so a tree like the first
    // but without that Light is reported; "X" fits two components as an effect, while
    // "X:LevelLoader" names one.
    for (
        const Case& each : std::initializer_list<Case>{
            {R"("layer": "Ground", "tag": "Player", "components": {
                 "PlayerZone": {}, "LocalisationTextLabel": {"key": "PANEL_MAIN_MENU_QUIT"},
                 "Canvas": {}, "SoundEventEmitter": {"audioName": "amb_meadow"},
                 "Animator": {"controller": "animations/valley/Fire Life"}},
                 "children": [{"name": "Flame 1"}, {"name": "Flame 2"}, {"name": "Flame 3"},
                     {"name": "Glow", "components": {"Light": {}}}])",
             ""},
            {R"("components": {"Animator": {"controller": "animations/valley/Fire Life"}},
                 "children": [{"name": "Flame 1"}, {"name": "Flame 2"}, {"name": "Flame 3"}, {"name": "Glow"}])",
             R"(X, Animator: animations/valley/Fire Flickers moves "Glow" Light.intensity, which is not there)"},
            {R"("components": {"PlayerZone": {"effects": ["X"]}, "LevelLoader": {"targetLevel": "Hut"}, "FadeAndTeleport": {"teleportTarget": "X"}})",
             R"(X, PlayerZone.effects[0]: refers to "X", where several fit: FadeAndTeleport, LevelLoader; name one, )"
             R"(as in "X:FadeAndTeleport")"},
            {R"("components": {"PlayerZone": {"effects": ["X:LevelLoader"]}, "LevelLoader": {"targetLevel": "Hut"}, "FadeAndTeleport": {"teleportTarget": "X"}})",
             ""},
            {R"("components": {"LevelLoader": {"targetLevel": "Hut"}, "Button": {"onClick": [{"target": "X", "call": "Tigger"}]}})",
             R"(X, Button.onClick[0]: there is no call "Tigger" at its target)"},
            {R"("components": {"LevelLoader": {"targetLevel": "Hut"}, "Button": {"onClick": [{"target": "X", "call": "Trigger", "with": 1}]}})",
             R"(X, Button.onClick[0].with: takes no value)"},
            {R"("layer": "Grond")", R"(X, layer: there is no layer "Grond")"},
            {R"("tag": "Playr")", R"(X, tag: there is no tag "Playr")"},
            {R"("components": {"Camera": {"cullingMask": ["Ground", "Watr"]}})",
             R"(X, Camera.cullingMask: there is no layer "Watr")"},
            {R"("components": {"LocalisationTextLabel": {"key": "PANEL_MIAN"}})",
             R"(X, LocalisationTextLabel.key: there is no text "PANEL_MIAN")"},
            {R"("components": {"SoundEventEmitter": {"audioName": "amb_medow"}})",
             R"(X, SoundEventEmitter.audioName: there is no sound "amb_medow"; do you mean "amb_meadow"?)"},
            {R"("components": {"SoundEventEmitter": {"audioName": "amb_meadow", "animBeginName": "AudioFotstep"}})",
             R"(X, SoundEventEmitter.animBeginName: there is no call in any animation "AudioFotstep")"},
            {R"("components": {"LevelLoader": {"targetLevel": "Hut", "targetSpawnPointName": "Dor"}})",
             R"(X, LevelLoader.targetSpawnPointName: there is no spawn point "Dor")"},
            {R"("components": {"SpawnableSpawner": {"spawnableID": "Pumkin"}})",
             R"(X, SpawnableSpawner.spawnableID: there is no spawnable "Pumkin")"},
            {R"("components": {"StartingPose": {"state": "Idel"}})",
             R"(X, StartingPose.state: there is no animation state "Idel")"},
            {R"("components": {"NavigationArea": {"area": "Walkabel"}})",
             R"(X, NavigationArea.area: there is no kind of ground "Walkabel")"},
            {R"("components": {"NavigationSurface": {}})",
             "X, NavigationSurface: has nothing to walk on, or reaches over 2 km"},
            {R"("scale": [90000, 1, 1], "layer": "Ground", "components": {"NavigationSurface": {}, "BoxCollider": {}})",
             "X, NavigationSurface: has nothing to walk on, or reaches over 2 km"},
            {R"("components": {"ClimbMesh2": {"features": ["1", "2", "3", "4"]}}, "children": [
                 {"name": "1", "components": {"ClimbMeshPoint": {}}},
                 {"name": "2", "position": [1, 0, 0], "components": {"ClimbMeshPoint": {}}},
                 {"name": "3", "position": [1, 1, 0], "components": {"ClimbMeshPoint": {}}},
                 {"name": "4", "position": [0, 1, 0], "components": {"ClimbMeshPoint": {}}}])",
             "X, ClimbMesh2: its features make no surface; they have to go clockwise around it, seen along "
             "its "
             "forward axis"},
            {R"("components": {"InspirationPickup": {"inspirationCount": 2}})",
             "X, InspirationPickup: would never end: it needs an animator for each note"},
            {R"("components": {"HierarchyCustomiser": {"presetID": "Unfinished", "customData": {"activeState": {"textStyle": "Bold"}}}})",
             "X, HierarchyCustomiser.customData: doesn't count with a presetID"},
            {R"("template": "templates/dialogue/Answer",
                 "components": {"DialogueOptionList": {"btnOptionTemplate": "X", "optionArrow": "X"}})",
             "X, DialogueOptionList: its btnOptionTemplate is a list of answers itself"},
            {R"("row": {"count": 3})", R"(X, row: needs the position of its last one: "to")"},
            {R"("components": {"InteractionDialogueChooser": {"entries": [
                 {"dialogueReference": "Duck on rafts", "requirements": [{"type": "InventoryCount", "itemId": "items/Flute", "minCount": 1}]},
                 {"dialogueReference": "Duck on flutes", "requirements": [{"type": "InventoryCount", "itemId": "items/Flute", "minCount": 2}]},
                 {"dialogueReference": "Duck on the song", "requirements": [{"type": "InventoryCount", "itemId": "items/Flute", "minCount": 1}]}]}})",
             R"(X, InteractionDialogueChooser: "Duck on the song" is never reached: "Duck on rafts" before it can always begin then)"},
            {R"("id": "twin"}, {"name": "Y", "id": "twin")", R"(Y: has the id "twin" of another object)"},
        })
        Expect("scenes/Mistake.scene.json",
               std::string(R"({"objects": [{"name": "X", )") + each.object + "}]}",
               *each.report ? std::string(", ") + each.report : "");
}

TEST_F(MistakesTest, InOtherFiles)
{
    // The texts of a key stand in the order of the languages, so a list with a single entry lacks
    // the Russian one.
    Expect("texts/Mistake.texts.json",
           R"({"type": "LocalisationEntriesCache", "texts": {"A": ["a", "а"], "ONLY_ENGLISH": ["b"]}})",
           ", ONLY_ENGLISH: is missing in Russian");
    // Each indented line is the text for one language, so breaking the English one over two lines
    // makes three texts for two languages. The report points at the speaker's line, where the
    // speech begins.
    Expect("dialogues/Mistake.dialogue", "Duck:\n    A long line\n    in two.\n    Длинная строка.",
           ", line 1: has more texts than there are languages");
    Expect("dialogues/Mistake.dialogue", "Duck, Rihgt, Cloud:\n    A.\n    А.",
           R"(, line 1, entrySide: "Rihgt" is not known; do you mean "Right"?)");
    Expect("dialogues/Mistake.dialogue", "Duck:\n    A.\n    А.\n    [Duck sets isGald to true]",
           R"(, line 4, parameter: there is no animation parameter "isGald")");
    Expect("dialogues/Mistake.dialogue", "Duck:\n    A.\n    А.\n    [instructions 999]",
           ", line 4, instructionIndex: there are no instructions with the number 999");
    // If each of the 30 "and" were tried both as a joint and as part of a name, there would be 2
    // to the power of 30, over a billion, readings to go through before the bad end is given up.
    std::string words = "there is no end"; // found at once, however many stand before it
    for (int i = 0; i < 30; ++i)
        words = "Ferry Bell is true and " + words;
    Expect("talks/Mistake.talk", "when " + words + ": Duck on rafts",
           ": line 1: nobody knows when \"" + words + "\" is; do you mean \"... is not true\"?");
    // With 8 beats in a full turn, a beat has 360 / 8 = 45 degrees, so 50 is too wide.
    Expect("songs/Mistake.asset.json",
           R"({"type": "MinigameBeatsAndDots", "guid": "x", "beatsPerBar": 8, "hitBuffer": 50,
               "musicPartList": [{"musicParts": [{"beatNumber": 0}]}]})",
           ", hitBuffer: must be from 2 to less than the degrees of a beat, or nobody can win");
    // The task can end, since it counts an item, so the missing beginning is the one thing to
    // report.
    Expect("quests/Mistake.quest.json",
           R"({"type": "QuestSettings", "title": ["A", "А"], "description": ["B", "Б"],
               "tasks": [{"taskName": "Wait", "itemId": "items/Flute", "countInventory": true, "title": ["C", "В"], "isEntry": true}]})",
           ": never begins: nothing unlocks it, as [unlocks Mistake] in a dialogue would");
    // Unlocks the quest for the cases that follow, which would otherwise have no beginning either.
    // The dialogue stays until it is removed below.
    Files::Write(content / "dialogues/Mistake.dialogue", "Duck:\n    Go.\n    Иди.\n    [unlocks Mistake]");
    // The task has no item to count, and nothing names it as done; that the quest is unlocked is
    // not enough.
    Expect("quests/Mistake.quest.json",
           R"({"type": "QuestSettings", "title": ["A", "А"], "description": ["B", "Б"],
               "tasks": [{"taskName": "Wait", "title": ["C", "В"], "isEntry": true}]})",
           R"(, tasks[0]: never ends: nothing completes "Mistake/Wait")");
    Expect("quests/Mistake.quest.json",
           R"({"type": "QuestSettings", "title": ["A", "А"], "description": ["B", "Б"],
               "tasks": [{"taskName": "Wait", "itemId": "items/Flute", "countInventory": true, "isEntry": true}]})",
           ", tasks[0].title: is missing where the player would see it");
    Expect("quests/Mistake.quest.json",
           R"({"type": "QuestSettings", "title": ["A", "А"], "description": ["B", "Б"],
               "tasks": [{"taskName": "Wait, then go", "itemId": "items/Flute", "countInventory": true, "title": ["C", "В"], "isEntry": true}]})",
           R"(, tasks[0]: "Wait, then go" has a comma, which parts a quest from its task)");
    // Go is neither an entry nor in the links of Wait, so the quest begins and ends without it.
    Expect("quests/Mistake.quest.json",
           R"({"type": "QuestSettings", "title": ["A", "А"], "description": ["B", "Б"], "tasks": [
               {"taskName": "Wait", "itemId": "items/Flute", "countInventory": true, "title": ["C", "В"], "isEntry": true},
               {"taskName": "Go", "itemId": "items/Flute", "countInventory": true, "title": ["D", "Г"]}]})",
           R"(, tasks[1]: never begins: no task has a link to "Go")");
    // A quest ends with a task that has no links. The only task here links to itself, so there is
    // always a next one.
    Expect("quests/Mistake.quest.json",
           R"({"type": "QuestSettings", "title": ["A", "А"], "description": ["B", "Б"], "tasks": [
               {"taskName": "Wait", "itemId": "items/Flute", "countInventory": true, "title": ["C", "В"], "isEntry": true, "links": ["Wait"]}]})",
           ": never ends: each task has links to others");
    // Without the dialogue nothing unlocks the quest any more; the scene written next only
    // completes its second task.
    std::filesystem::remove(content / "dialogues/Mistake.dialogue");
    Files::Write(content / "scenes/Mistake.scene.json", R"({"objects": [
        {"name": "X", "components": {"CompleteQuestTaskTriggerEffect": {"questTask": "Mistake/Go"}}}]})");
    // Completing Go must not pass for unlocking the quest, as Go isn't its entry. Go itself isn't
    // reported as never ending, since the trigger in the scene names it.
    Expect("quests/Mistake.quest.json",
           R"({"type": "QuestSettings", "title": ["A", "А"], "description": ["B", "Б"], "tasks": [
               {"taskName": "Wait", "itemId": "items/Flute", "countInventory": true, "title": ["C", "В"], "isEntry": true, "links": ["Go"]},
               {"taskName": "Go", "title": ["D", "Г"]}]})",
           ": never begins: nothing unlocks it, as [unlocks Mistake] in a dialogue would");
    std::filesystem::remove(content / "scenes/Mistake.scene.json");
    Expect("items/Mistake.asset.json", R"({"type": "ItemID", "guid": "x"})",
           R"(: there is no type "ItemID"; do you mean "ItemId"?)");
    Expect("pans/Mistake.asset.json", R"({"type": "CameraPannerReference", "guid": "x"})",
           ": shows nothing: no scene has a CameraPanner for it");
}

TEST_F(MistakesTest, InHowAFileIsWritten)
{
    Files::SetContent(content);
    Files::Write(content / "texts/Mistake.texts.json",
                 R"({"type": "LocalisationEntriesCache", "texts": {"A": ["a", "а"], "A": ["b", "б"]}})");
    // Copied whole, so that both items have the same guid. The report is made for Quill and points
    // to Flute.
    Files::Write(content / "items/Quill.asset.json", *Files::Read(content / "items/Flute.asset.json"));
    {
        Log::Capture log;
        // True in spite of two errors: the answer tells whether the pages can be read as JSON, not
        // whether they are right. Below, a missing comma makes it false.
        EXPECT_TRUE(CheckPages());
        EXPECT_EQ(log.text,
                  "error: items/Quill.asset.json, guid: is also that of items/Flute.asset.json; `uuidgen` "
                  "makes one for the copy\n"
                  "error: texts/Mistake.texts.json: texts.A stands there twice\n");
    }
    Files::Write(content / "items/Quill.asset.json", R"({"type": "ItemId", "guid": "a0000000-0000"})");
    {
        PerRunBase::ResetAll();
        Files::SetContent(content);
        Log::Capture log;
        CheckPages();
        // Looked for among other reports, as the text that stands twice is still in its file.
        EXPECT_TRUE(log.Has("items/Quill.asset.json, guid: \"a0000000-0000\" is none; `uuidgen` makes one"));
    }
    Files::Write(content / "items/Quill.asset.json", "{\n\"type\": \"ItemId\"\n\"guid\": \"x\"}");
    Log::Capture log;
    EXPECT_FALSE(CheckPages());
    EXPECT_TRUE(log.Has("items/Quill.asset.json: line 3, column 6: a comma is missing before this"))
        << log.text;
}

TEST_F(MistakesTest, InACopyThatSavesWouldConfuse)
{
    Files::SetContent(content);
    // The id stands inside the template, so a copied file brings it along and Pan claims the id of
    // Kettle too. The report names the new file, though the object in it is still called Kettle.
    Files::Write(content / "templates/spawnables/Pan.template.json",
                 *Files::Read(content / "templates/spawnables/Kettle.template.json"));
    Log::Capture log;
    Spawnables::Initialize();
    EXPECT_EQ(log.text, "error: templates/spawnables/Pan.template.json, Kettle, Pickupable.spawnableID: "
                        "\"Kettle\" is also that of another template, Kettle\n");
}

TEST_F(MistakesTest, InASoundBank)
{
    Files::SetContent(content);
    Files::Write(content / "sounds/X.sounds.json", R"({"type": "SoundBank", "events": [
        {"path": "event:/Meadow", "channel": "vca:/Musik", "layers": [{"parameter": "Mood"}]}]})");
    Log::Capture log;
    CheckSoundBanks();
    // Both mistakes of the event are reported in one go: the unknown channel doesn't keep the
    // layers from being looked at.
    EXPECT_EQ(log.text,
              "error: sounds/X.sounds.json: event:/Meadow: channel: there is no \"vca:/Musik\"\n"
              "error: sounds/X.sounds.json: event:/Meadow: layers: there is no parameter \"Mood\"\n");
}

TEST_F(MistakesTest, InWhatCanNeverHappen)
{
    Files::SetContent(content);
    const std::string file = "scenes/Mistake.scene.json";
    Files::Write(content / "dialogues/Mistake.dialogue", "Duck:\n    A.\n    А.");
    Files::Write(content / "talks/Mistake.talk", "Duck on rafts");
    // A level whose scene is empty, so that its camera and its spawn point are missed; the level
    // after it leads to the scene with the mistakes.
    Files::Write(content / "levels/Mistake.asset.json",
                 R"({"type": "SingleLevelSettings", "scene": "Nothing"})");
    Files::Write(content / "scenes/Levels/Nothing.scene.json", R"({"objects": []})");
    Files::Write(content / "levels/Mistaken.asset.json",
                 R"({"type": "SingleLevelSettings", "scene": "scenes/Mistake"})");
    // Start is the first spawn point and has a name, so that Late, second and nameless, is never
    // used. Sky is 20 above the ground. Lawn and the second Yard share a baked mesh, and the later
    // of them is reported. Door has two mistakes at once: nothing triggers it, and Hut has no
    // spawn point of that name.
    Files::Write(content / file, R"({"objects": [
        {"name": "Start", "components": {"LevelSpawnPoint": {"spawnPointName": "Here"}}},
        {"name": "Late", "components": {"LevelSpawnPoint": {}}},
        {"name": "Sky", "position": [0, 20, 0], "components": {"LevelSpawnPoint": {"spawnPointName": "There"}}},
        {"name": "Yard", "components": {"Park": {"parkReference": "parks/Guarded Yard", "completePosition": "Yard"}}},
        {"name": "Mute", "components": {"InteractionDialogueChooser": {"entries": ["Duck on rafts"]}}},
        {"name": "Shelf", "components": {"PickupPlacementPosEvent": {}}},
        {"name": "Gander", "template": "minds/Gander"},
        {"name": "Door", "components": {"LevelLoader": {"targetLevel": "Hut", "targetSpawnPointName": "Downstream"}}},
        {"name": "Nowhere", "components": {"QuestReferenceLocation": {}}},
        {"name": "Lawn", "layer": "Ground", "components": {"BoxCollider": {}, "NavigationSurface": {"baked": "scenes/Levels/Hut.navmesh"}}},
        {"name": "Yard", "layer": "Ground", "components": {"BoxCollider": {}, "NavigationSurface": {"baked": "scenes/Levels/Hut.navmesh"}}}]})");
    Log::Capture log;
    DeadEnds deadEnds;
    // The order counts: Look is given the roots while CheckFile has them, and LookAtLevels comes
    // after it on the same object, once the scene has been seen.
    CheckFile(file, [&](const auto& roots) { deadEnds.Look(file, roots); });
    deadEnds.LookAtLevels();
    CheckDialogues();
    // Searched for one by one, so neither their order nor further reports matter, unlike in
    // Expect.
    for (const char* report :
         {"Mute: InteractionDialogueChooser can't be used: it needs a collider",
          "Shelf: PickupPlacementPosEvent can't be used: it needs a collider",
          "Gander/Struts, FollowPathBehaviour.pathFollower: isn't set: he has no path to follow",
          "Door: LevelLoader is never triggered: no zone names it in its effects",
          "Late: nobody ever appears at this LevelSpawnPoint: it isn't the first here, and needs a "
          "spawnPointName",
          "Sky: nobody can walk from this LevelSpawnPoint: it stands off the ground",
          "Yard, Park.checkpoint: isn't set: who is caught has nowhere to begin anew",
          "Yard: has no signs to count",
          R"(Door, LevelLoader.targetSpawnPointName: the level "Hut" has no spawn point "Downstream")",
          R"(Nowhere: the arrow never leads here: no task or marker is called "Nowhere")",
          "Yard, NavigationSurface.baked: is also that of scenes/Mistake.scene.json, Lawn"})
        EXPECT_TRUE(log.Has(file + ", " + report)) << log.text;
    // These belong to the level or the text itself, so they begin with that file and not with the
    // scene.
    EXPECT_TRUE(log.Has("levels/Mistake.asset.json: its scenes have no camera")) << log.text;
    EXPECT_TRUE(log.Has("levels/Mistake.asset.json: its scenes have no LevelSpawnPoint")) << log.text;
    EXPECT_TRUE(log.Has("dialogues/Mistake.dialogue: is never said: nothing names it")) << log.text;
    EXPECT_TRUE(log.Has("talks/Mistake.talk: is never said: nobody names it as his entries")) << log.text;
}
