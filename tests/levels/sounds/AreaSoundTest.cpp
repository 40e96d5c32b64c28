/*
 * Checks sounds that belong to places: areas that set a parameter, start emitters and play
 * something when left, and a gate whose music is heard once in a game. An area listens to a state
 * provider, here a Switch that the test flips by hand. Objects are built from JSON, finished and
 * awakened, and areas are also started by hand, before a test flips the switch or lets a visitor
 * walk in. Results are read from the sound parameter and from what is playing.
 */
#include "audio/MusicManager.h"
#include "audio/SoundWorld.h"
#include "core/contracts/Contracts.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/audio/SoundBank.h"
#include "engine/object/Describe.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "levels/sounds/AreaSoundController.h"
#include "levels/sounds/SoundTriggers.h"

struct Switch : Component, IActiveStateProvider {
    Event<> changed;
    bool active = false;

    Event<>& OnActiveChanged() override { return changed; }
    bool isActive() const override { return active; }
    // Stores the state before raising the event, because listeners may ask isActive() while it
    // runs. It also raises the event when nothing has changed, which a test below makes use of.
    void Set(bool to)
    {
        active = to;
        changed();
    }
};

COMPONENT(Switch);

class AreaSoundTest : public SoundWorld {
protected:
    /// An area, with emitters of these sounds beside it.
    static Switch& Area(const std::string& fields, std::initializer_list<const char*> sounds = {})
    {
        ObjectBuilder builder("test");
        std::vector<SceneObject*> emitters;
        for (std::string sound : sounds)
            emitters.push_back(&builder.Add(Json::Parse(R"({"name": ")" + sound + R"(", "components": {
                "SoundEventEmitter": {"audioName": ")" + sound +
                                                        R"("}}})")));
        // The given fields are pasted behind a comma, so they must be at least one JSON member
        // without a comma at the end. The area names itself as provider, which leads to the Switch
        // beside the controller.
        SceneObject& area = builder.Add(Json::Parse(R"({"name": "Area", "components": {
            "Switch": {}, "AreaSoundController": {"stateProvider": "Area", )" +
                                                    fields + "}}}"));
        builder.Finish();
        // Emitters are awakened before the area that refers to them.
        for (SceneObject* emitter : emitters)
            emitter->Awaken();
        area.Awaken();
        auto& controller = *area.Get<AreaSoundController>();
        // The start is a routine that the controller itself has to run, so it is handed back to
        // it.
        controller.Start(controller.ManualStart());
        return *area.Get<Switch>();
    }

    static Switch& Area(int parameter)
    {
        return Area(R"("areaParameterValues": [{"parameterName": "Area", "parameterValue": )" +
                    std::to_string(parameter) + "}]");
    }

    static float Parameter() { return Audio::Parameter(SoundParameter::IdOf("Area")); }
};

TEST_F(AreaSoundTest, WhoLeavesAnInnerAreaHearsTheOuterOneAgain)
{
    Switch& wood = Area(1);
    Switch& glade = Area(2);
    wood.Set(true);
    EXPECT_EQ(Parameter(), 1);
    glade.Set(true);
    EXPECT_EQ(Parameter(), 2);
    glade.Set(false);
    EXPECT_EQ(Parameter(), 1);

    glade.Set(true);
    // Leaving the outer area while still in the inner one must not disturb the inner one's value.
    wood.Set(false);
    EXPECT_EQ(Parameter(), 2);
    wood.Set(true);
    // The repeated report must not count as a second visit; otherwise the one Set(false) further
    // down would not bring the parameter back to 0.
    wood.Set(true); // zones report whoever comes and goes
    // An area destroyed while active counts as left, and the wood's 1 is in force again.
    DestroyNow(&glade.object());
    EXPECT_EQ(Parameter(), 1);
    wood.Set(false);
    EXPECT_EQ(Parameter(), 0);
    wood.Set(true);
    DestroyNow(&wood.object());
    EXPECT_EQ(Parameter(), 0);

    Switch& unvisited = Area(4);
    MusicManager::SetParameter("Area", 3);
    // This area was never entered, so its end must not touch a value that came from elsewhere.
    DestroyNow(&unvisited.object());
    EXPECT_EQ(Parameter(), 3);
}

TEST_F(AreaSoundTest, AnAreaBringsItsSoundsAndItsMusic)
{
    Play(10); // the first piece need not wait
    Switch& area = Area(R"("emitters": ["amb_meadow", "music_bonfire"], "triggerOnExit": "uI_menus_back")",
                        {"amb_meadow", "music_bonfire", "uI_menus_back"});
    area.Set(false); // never was active
    EXPECT_EQ(Playing("uI_menus_back"), 0);
    area.Set(true);
    EXPECT_EQ(Playing("amb_meadow"), 1);
    EXPECT_EQ(Playing("music_bonfire"), 1);
    // Leaving stops the ambience, while the music plays on, and the exit sound is heard.
    area.Set(false);
    EXPECT_EQ(Playing("amb_meadow"), 0);
    EXPECT_EQ(Playing("music_bonfire"), 1);
    EXPECT_EQ(Playing("uI_menus_back"), 1);
}

TEST_F(AreaSoundTest, AFirstVisitsMusicPlaysOnceInAGame)
{
    Play(10);
    // Used twice: the second gate stands for the first one after a game has been loaded.
    auto makeGate = []() -> SceneObject& {
        ObjectBuilder builder("test");
        SceneObject& gate = builder.Add(Json::Parse(R"({"name": "Gate", "components": {
            "BoxCollider": {"isTrigger": true}, "SoundEventEmitter": {"audioName": "music_bonfire"},
            "TriggerMusicOnce": {"music": "Gate", "globalParamName": "Area", "globalParamValue": 3,
                                 "useColliderTrigger": true}}})"));
        builder.Finish();
        gate.Awaken();
        return gate;
    };
    SceneObject& gate = makeGate();

    SceneObject& visitor = SceneObject::Create("Visitor");
    visitor.Add<RigidBody>().SetKinematic(true);
    visitor.Add<SphereCollider>();
    // Goes out to 9 before returning to 0, so a visit is always a fresh entry into the trigger.
    // Three frames at either place let physics report it.
    auto visit = [&] {
        for (float x : {9.0f, 0.0f}) {
            visitor.transform().SetPosition({x, 0, 0});
            Frames(3);
        }
    };
    visit();
    EXPECT_EQ(Playing("music_bonfire"), 0);
    // The first visit, made on the default layer, started nothing; on the Player layer the same
    // walk does.
    visitor.SetLayer(Layers::Named("Player"));
    visit();
    EXPECT_EQ(Playing("music_bonfire"), 1);
    EXPECT_EQ(Parameter(), 3);

    JSONSaveData saved;
    gate.Get<TriggerMusicOnce>()->Save(saved);
    DestroyNow(&gate);
    // The first gate's music would otherwise still be current, and the last check could not tell
    // whether the second gate had started any.
    MusicManager::StopCurrentMusic();
    // A gate that has loaded the state of one already visited stays quiet when the player comes.
    makeGate().Get<TriggerMusicOnce>()->Load(saved);
    visit();
    EXPECT_EQ(MusicManager::CurrentEvent(), "");
}
