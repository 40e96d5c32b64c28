/*
 * Loads scenes from authored JSON and checks the objects, references and reports that come out.
 * Bell has a field of nearly every sort that the loader must fill, and the tests combine it with
 * templates, rows, ground heights and references written in place. Most of them author a small
 * content folder, call Load, which plays frames until the callback has come, and then look at the
 * scene's roots in the order in which they were written. The count of content problems at the end
 * shows that nothing else went wrong.
 */
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/event/WiredEvent.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

enum class Mood { Calm, Wild };
// Content writes the mood by these names, and a report on an unknown one lists them.
ENUM_NAMES(Mood, {Mood::Calm, "Calm"}, {Mood::Wild, "Wild"})

struct BellSettings : Asset {
    float loudness = 0;
};

struct Bell : Component {
    struct Note {
        std::string name;
        Vector3 place{0};
    };

    // Not registered as a field, so content can't set it. It counts what Ring was given.
    int rings = 0;
    Mood mood = Mood::Calm;
    std::vector<Note> notes;
    Ref<Bell> next;
    Ref<BellSettings> settings;
    Ref<SceneObject> spawned;
    WiredEvent onRing;

    // Adds first and then sets off the wired calls. Each of those brings the argument written with
    // it, not the one given here.
    void Ring(int times)
    {
        rings += times;
        onRing();
    }
};

ASSET(BellSettings).field("loudness", &BellSettings::loudness);
RECORD(Bell::Note).field("name", &Bell::Note::name).field("place", &Bell::Note::place);
// The names by which content sets the fields and wired events find the call.
COMPONENT(Bell)
    .field("mood", &Bell::mood)
    .field("notes", &Bell::notes)
    .field("next", &Bell::next)
    .field("settings", &Bell::settings)
    .field("spawned", &Bell::spawned)
    .field("onRing", &Bell::onRing)
    .call("Ring", &Bell::Ring);

class SceneLoadTest : public World {
protected:
    // Gives back what the callback was told. On failure the scene is empty and the problem says
    // why, so callers check the scene before they use it.
    static SceneResult Load(const std::string& address)
    {
        SceneResult result;
        bool done = false;
        Scenes::Load(address, {nullptr, [&](const SceneResult& loaded) {
                                   result = loaded;
                                   done = true;
                               }});
        // Even a tiny scene must not be reported from within the call that asks for it. Whoever
        // loads one can rely on finishing its own work first.
        EXPECT_FALSE(done);
        // Waits for up to 100 frames, or two seconds of the game's time.
        for (int i = 0; i < 100 && !done; ++i)
            Frames();
        EXPECT_TRUE(done);
        return result;
    }
};

TEST_F(SceneLoadTest, BuildsObjectsTemplatesAssetsAndReferences)
{
    // The catalogue maps "Assets/Levels/" to the folder "levels/", which is why the scene is asked
    // for as "Meadow" and yet has the longer path. The label gathers what lies in "templates/".
    Author({{"catalogue.json", R"({"folders": {"Assets/Levels/": "levels/"}, "labels": {"Bells": ["templates/"]}})"},
            {"settings/Loud.asset.json", R"({"type": "BellSettings", "loudness": 0.5})"},
            {"templates/Bell.template.json", R"({
                "name": "Bell", "components": {"Bell": {"settings": "settings/Loud"}},
                "children": [{"name": "Clapper"}]})"},
            {"levels/Meadow.scene.json", R"({"objects": [
                {"id": "first", "name": "A", "position": [1, 2, 3], "components": {"Bell": {
                    "mood": "Wild", "next": "second", "notes": [{"name": "c", "place": [1, 0, 0]}],
                    "spawned": "asset:templates/Bell",
                    "onRing": [{"target": "second", "call": "Ring", "with": 2},
                               {"target": "second", "call": "Ring", "with": 3}]}}},
                {"id": "second", "template": "templates/Bell", "components": {"Bell": {"next": "first"}},
                 "parts": {"Clapper": {"position": [0, -1, 0]}}}]})"}});
    SceneResult result = Load("Meadow");
    ASSERT_TRUE(result.scene) << result.problem;
    EXPECT_EQ(result.scene->path(), "Assets/Levels/Meadow");

    Bell& first = *result.scene->roots()[0]->Get<Bell>();
    Bell& second = *result.scene->roots()[1]->Get<Bell>();
    EXPECT_EQ(first.mood, Mood::Wild);
    EXPECT_EQ(first.notes[0].place, Vector3(1, 0, 0));
    // The two bells refer to each other by id, so one of them must name an object that comes later
    // in the scene.
    EXPECT_EQ(first.next.get(), &second);
    EXPECT_EQ(second.next.get(), &first);
    EXPECT_EQ(second.settings->loudness, 0.5f);
    // The asset is shared: the reference and a load by address give the same object.
    EXPECT_EQ(second.settings.get(), Assets::Load<BellSettings>("settings/Loud"));
    // The template gives the clapper no position; the scene sets it through "parts".
    EXPECT_EQ(second.object().Find("Clapper")->transform().localPosition(), Vector3(0, -1, 0));
    // With "asset:" in front, the reference means the template itself and not an object in the
    // scene.
    EXPECT_EQ(first.spawned.get(), Assets::WithLabel("Bells")[0]);
    first.Ring(1);
    // The two wired calls bring 2 and 3. The 1 given to the first bell stays with it.
    EXPECT_EQ(second.rings, 5);
    EXPECT_EQ(Log::contentProblems(), 0);

    Scenes::Unload(result.scene);
    // Unloading takes effect with the next frame, after which the handle to the scene is empty.
    Frames();
    EXPECT_FALSE(result.scene);
    EXPECT_TRUE(Scenes::open().empty());
}

TEST_F(SceneLoadTest, ARowStandsAtEqualDistances)
{
    // Three bells from [2, 0, 1] to [6, 2, 1] stand [2, 1, 0] apart, both ends included, so the
    // middle one is at [4, 1, 1]. The rotation of Peal must not turn the direction of the row.
    Author({{"templates/Bell.template.json", R"({"name": "Bell", "components": {"Bell": {}}})"},
            {"Tower.scene.json", R"({"objects": [
                {"name": "Peal", "template": "templates/Bell", "position": [2, 0, 1], "rotation": [0, 90, 0],
                 "row": {"count": 3, "to": [6, 2, 1]}, "components": {"Bell": {"mood": "Wild"}}},
                {"name": "Lonely", "template": "templates/Bell", "row": {"count": 1, "to": [6, 2, 1]}},
                {"name": "Endless", "row": {"count": 100000, "to": [6, 2, 1]}}]})"}});
    SceneResult result = Load("Tower");
    ASSERT_TRUE(result.scene) << result.problem;
    std::vector<std::string> places;
    // Only bells with the mood written beside the row are listed, so each copy must have received
    // it.
    for (Bell* bell : result.scene->roots()[0]->GetAllInChildren<Bell>())
        if (Vector3 at = bell->transform().position(); bell->mood == Mood::Wild)
            places.push_back(bell->object().path() + Value::Kind<Vector3>::Write(at).ToText(0));
    EXPECT_THAT(places, ElementsAre("Peal/Peal 1[2.0,0.0,1.0]", "Peal/Peal 2[4.0,1.0,1.0]",
                                    "Peal/Peal 3[6.0,2.0,1.0]"));
    // One for the row of 1 and one for the row of 100000: neither is a count that a row accepts.
    EXPECT_EQ(Log::contentProblems(), 2);
}

TEST_F(SceneLoadTest, WhatStandsOnTheGroundFindsItWhereItsSceneWasPut)
{
    // Top is centred at height 2 and 1 high, so its upper side is at 2.5. Sky hangs above it but
    // isn't in the layer "Ground" and must be passed over.
    Author({{"catalogue.json", R"({"layers": ["Default", "Ground"]})"},
            {"Hill.scene.json", R"({"objects": [
                {"name": "Top", "position": [40, 2, 0], "layer": "Ground", "components": {"BoxCollider": {"size": [4, 1, 4]}}},
                {"name": "Sky", "position": [40, 9, 0], "components": {"BoxCollider": {"size": [4, 1, 4]}}}]})"},
            {"Camp.scene.json", R"({"objects": [{"name": "Camp", "children": [
                {"name": "Tent", "position": [0, "ground", 1], "layer": "Ground", "components": {"BoxCollider": {}}},
                {"name": "Lost", "position": [9, "ground", 1]}]}]})"}});
    ASSERT_TRUE(Load("Hill").scene);
    // Added after Hill is loaded, so that only Camp is moved. Tent is written at x 0 and has
    // ground beneath it only after this shift to 40, so the height must be looked up afterwards.
    Scenes::onActivated().Add(nullptr, [](Scene& scene) {
        scene.roots()[0]->transform().SetPosition({40, 0, 0});
    });
    ASSERT_TRUE(Load("Camp").scene);
    // Tent is in the layer "Ground" too and has a collider, but the height expected is that of Top
    // and not its own.
    EXPECT_EQ(Scenes::FindObject("Tent")->transform().position(), Vector3(40, 2.5f, 1));
    // Lost ends up at x 49, while Top reaches from 38 to 42, so there is no ground to find.
    EXPECT_EQ(Log::contentProblems(), 1);
}

TEST_F(SceneLoadTest, AReferenceCanHoldWhatItMeans)
{
    // The first "next" holds a component, for which a child object named after its type is made.
    // The one inside it holds a whole object with a name of its own. That one refers back to the
    // root by name, which closes the circle.
    Author({{"templates/Peal.template.json", R"({"name": "Peal", "components": {"Bell": {"next":
                {"type": "Bell", "mood": "Wild", "next": {"name": "Last", "components": {"Bell": {"next": "Peal"}}}}}}})"},
            {"Tower.scene.json", R"({"objects": [{"template": "templates/Peal"}]})"}});
    SceneResult result = Load("Tower");
    ASSERT_TRUE(result.scene) << result.problem;
    Bell& first = *result.scene->roots()[0]->Get<Bell>();
    EXPECT_EQ(first.next->mood, Mood::Wild);
    // Each object written in place becomes a child of the one whose field holds it.
    EXPECT_EQ(first.next->next->object().path(), "Peal/Bell/Last");
    EXPECT_EQ(first.next->next->next.get(), &first);
    // Made for a reference, yet as alive as any other object of the scene.
    EXPECT_TRUE(first.next->next->isActiveAndEnabled());
    EXPECT_EQ(Log::contentProblems(), 0);
}

TEST_F(SceneLoadTest, MineIsTheDefault)
{
    struct Ringer : Component {
        Ref<Bell> bell, other;
    };
    // The type is local to the test, so it is registered here, before any content that names it is
    // read. Only "bell" is needed; "other" may stay empty.
    TypeBuilder<Ringer>("Ringer").needs("bell", &Ringer::bell).field("other", &Ringer::other);
    // A needed reference that is left out or null takes the component on the same object. "."
    // names that object and "./Top" its child. Many has two bells, so there is no single one to
    // take.
    Author({{"Empty.template.json", R"({"components": {"Ringer": {"bell": null}}})"},
            {"Tower.scene.json", R"({"objects": [
                {"name": "One", "components": {"Ringer": {}, "Bell": {}}},
                {"name": "Far", "components": {"Ringer": {"bell": "./Top", "other": "."}, "Bell": {"next": {"type": "Bell", "next": "."}}},
                 "children": [{"name": "Top", "components": {"Bell": {}}}]},
                {"name": "Placed", "template": "Empty", "components": {"Bell": {}}},
                {"name": "Many", "components": {"Bell": [{}, {}], "Ringer": {}}}]})"}});
    Log::Capture log;
    SceneResult result = Load("Tower");
    ASSERT_TRUE(result.scene) << result.problem;
    // By position in the scene: 0 is One, 1 is Far, 2 is Placed and 3 is Many.
    auto ringer = [&](size_t root) { return result.scene->roots()[root]->Get<Ringer>(); };
    auto bell = [&](size_t root) { return result.scene->roots()[root]->Get<Bell>(); };

    EXPECT_EQ(ringer(0)->bell.get(), bell(0));
    EXPECT_FALSE(ringer(0)->other); // it does without
    EXPECT_EQ(ringer(1)->bell.get(), result.scene->roots()[1]->Find("Top")->Get<Bell>());
    EXPECT_EQ(ringer(1)->other.get(), bell(1));
    EXPECT_EQ(bell(1)->next->next.get(), bell(1)); // what is written in place belongs to the object around it
    EXPECT_EQ(ringer(2)->bell.get(), bell(2));     // the template left it to those who place it
    EXPECT_FALSE(ringer(3));                       // nobody can tell which one
    EXPECT_TRUE(log.Has("Many, Ringer.bell: is needed")) << log.text;
    EXPECT_EQ(Log::contentProblems(), 1) << log.text;
}

TEST_F(SceneLoadTest, APartCanBeSomethingElse)
{
    // The scene swaps the tower's clapper for a Horn and gives it notes as well. The result should
    // mix three sources: the place and name of the old part, the mood and child of Horn, and the
    // notes of the scene.
    Author({{"Clapper.template.json", R"({"name": "Clapper", "components": {"Bell": {}}})"},
            {"Horn.template.json",
             R"({"components": {"Bell": {"mood": "Wild", "next": "./Mouth"}}, "children": [{"name": "Mouth", "components": {"Bell": {}}}]})"},
            {"Tower.template.json", R"({"name": "Tower", "components": {"Bell": {"next": "./Clapper"}},
                "children": [{"template": "Clapper", "position": [0, 2, 0]}]})"},
            {"S.scene.json", R"({"objects": [{"template": "Tower", "parts": {
                "Clapper": {"template": "Horn", "components": {"Bell": {"notes": [{"name": "c"}]}}}}}]})"}});
    SceneResult result = Load("S");
    ASSERT_TRUE(result.scene) << result.problem;
    SceneObject& tower = *result.scene->roots()[0];
    Bell* horn = tower.Find("Clapper")->Get<Bell>();
    // The tower's "./Clapper" was written for the old part and must lead to whatever stands there
    // now.
    EXPECT_EQ(tower.Get<Bell>()->next.get(), horn);
    EXPECT_EQ(horn->mood, Mood::Wild);
    EXPECT_EQ(horn->notes.size(), 1u);
    // "./Mouth" is written inside Horn and must be looked up from the horn, not from the tower.
    EXPECT_EQ(horn->next.get(), tower.Find("Clapper/Mouth")->Get<Bell>());
    // The position comes from the replaced part, as Horn has none.
    EXPECT_EQ(horn->transform().localPosition(), Vector3(0, 2, 0));
    EXPECT_EQ(Log::contentProblems(), 0);
}

TEST_F(SceneLoadTest, ToldOfInTheOrderThatPlacementNeeds)
{
    // Static because the methods of a local struct can't use the test's ordinary variables. It is
    // cleared in case the test runs more than once in a process.
    static std::vector<std::string> order;
    order.clear();
    struct Watcher : Component {
        void OnEnable() override { order.push_back("enable"); }
        void OnStart() override { order.push_back("start"); }
    };
    TypeBuilder<Watcher>("Watcher");
    Author({{"W.scene.json", R"({"objects": [{"components": {"Watcher": {}}}]})"}});
    Scenes::onActivated().Add(nullptr, [](Scene&) { order.push_back("activated"); });
    Load("W");
    // Listeners that move a scene's roots on activation do so before OnStart, so OnStart sees the
    // final places, while OnEnable still sees the written ones.
    EXPECT_THAT(order, ElementsAre("enable", "activated", "start"));
}

TEST_F(SceneLoadTest, WrongContentIsReportedWithItsPlaceAndTheRestGoesOn)
{
    struct Case {
        const char* object;
        const char* report;
    };
    // Each case spoils one object, X, in one way, from a wrong component to an entry that is no
    // object at all. The report must name the place or the bad value, so that whoever wrote it can
    // find it.
    for (const Case& each : std::initializer_list<Case>{
             {R"({"name": "X", "components": {"Gong": {}}})", "X, components: there is no component \"Gong\""},
             {R"({"name": "X", "components": {"Bell": {"mood": "Odd"}}})", "X, Bell.mood: \"Odd\" is none of Calm, Wild"},
             {R"({"name": "X", "components": {"Bell": {"mood": 7}}})", "X, Bell.mood: 7 stands for nothing"},
             {R"({"name": "X", "components": {"Bell": {"pitch": 1}}})", "X, Bell.pitch: is not known"},
             {R"({"name": "X", "components": {"Bell": {"next": "Nobody"}}})", "refers to \"Nobody\""},
             {R"({"name": "X", "components": {"Bell": {"next": "Good"}}})", "\"Good\" has no Bell"},
             {R"({"name": "X", "components": {"Bell": {"next": {"type": "Gong"}}}})", "X, Bell.next: there is no component \"Gong\""},
             {R"({"name": "X", "components": {"Bell": {"next": {"type": "Bell", "mood": "Odd"}}}})", "X/Bell, Bell.mood: "},
             {R"({"name": "X", "components": {"Bell": {"settings": "nowhere"}}})", "there is no asset \"nowhere\""},
             {R"({"name": "X", "template": "Pair", "parts": {"One": {"name": "Two"}}})", "\"One\" keeps its name"},
             {R"({"name": "X", "template": "Pair", "parts": {"One": {"template": "Nix"}}})", "there is no asset \"Nix\""},
             {R"({"name": "X", "position": [1, "2", 3]})", "X, position: needs a list of 3 numbers"},
             {R"({"name": "X", "template": "Loop"})", "contains itself"},
             {R"(17)", "needs an object"},
             {R"({"name": "X", "components": ["Bell"]})", "X, components: needs an object"},
             {R"({"name": "X", "children": {"name": "Y"}})", "X, children: needs a list"},
         }) {
        PerRunBase::ResetAll();
        // Good comes after the spoiled object to show that loading goes on. It has no Bell, which
        // the case with "next": "Good" depends on.
        std::string scene = std::string(R"({"objects": [)") + each.object + R"(, {"name": "Good"}]})";
        Author({{"S.scene.json", scene.c_str()}, {"Loop.template.json", R"({"children": [{"template": "Loop"}]})"},
                {"Pair.template.json", R"({"children": [{"name": "One"}]})"}});
        Log::Capture log;
        SceneResult result = Load("S");
        ASSERT_TRUE(result.scene);
        EXPECT_TRUE(log.Has(each.report)) << log.text;
        // A template that contains itself may be reported under its own file instead of the
        // scene's.
        EXPECT_TRUE(log.Has("S.scene.json") || log.Has("Loop.template.json")) << log.text;
        EXPECT_EQ(result.scene->roots().back()->name(), "Good");
        // At least one, since a single mistake may lead to more than one report.
        EXPECT_GE(Log::contentProblems(), 1);
    }
}

TEST_F(SceneLoadTest, ScenesThatCantBeLoadedSayWhy)
{
    // Cut breaks off in the middle and can't be parsed, while List is valid JSON but not the
    // object that a scene must be.
    Author({{"Cut.scene.json", R"({"objects": [)"}, {"List.scene.json", "[]"}});
    Log::Capture log;
    // Missing has no file, and "../Cut" leads out of the content folder. The helper still waits
    // for the callback each time, so failures must arrive that way too.
    for (const char* name : {"Cut", "List", "Missing", "../Cut"}) {
        SceneResult result = Load(name);
        EXPECT_FALSE(result.scene);
        EXPECT_FALSE(result.problem.empty()) << name;
    }
}
