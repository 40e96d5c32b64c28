/*
 * Drives components that follow a tune's state: they show and hide objects, call events, turn a
 * wheel and move a gate. Each test authors a scene as JSON, starts it with BeginLevel, changes the
 * TuneEffect that the components name, lets time pass with Play where movement is involved, and
 * then looks at the objects. The tests of movers also load the saved state of one scene into a
 * second one made from the same text. The fixture's helpers look children up through `scene`, so
 * it has to be set first.
 */
#include "Scripted.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "tunes/TuneEffect.h"

/// Notes what designers' events tell it.
class StateNotes : public Component {
public:
    void Note(bool state) { notes.push_back(state); }
    std::vector<bool> notes;
};
// Lets an authored event reach the method by name, as in {"target": "Notes", "call": "Note"}.
COMPONENT(StateNotes).call("Note", &StateNotes::Note);

class ReactorsTest : public World {
protected:
    ~ReactorsTest() override { Scenes::Quit(); }

    // The child must exist and carry a TuneEffect, as neither lookup is checked.
    TuneEffect& Tune(const char* child) { return *scene->Find(child)->Get<TuneEffect>(); }
    bool IsShown(const char* child) { return scene->Find(child)->activeSelf(); }
    float X() { return scene->Find("Gate")->transform().position().x; }

    SceneObject* scene = nullptr;
};

TEST_F(ReactorsTest, ObjectsAndEventsFollowAState)
{
    // The null before "B" has to be skipped: B is still expected to follow the tune.
    scene = &Make(R"({
        "components": {
            "ToggleObjectOnComplete": {"trigger": "Tune", "togleObject": "A", "togleObjects": [null, "B"]},
            "ToggleObjectOnActive": {"trigger": "Tune", "togleObjects": ["C"]},
            "ToggleWhileActive": {"stateProvider": "Tune", "acitveObject": "D", "inacitveObject": "E"},
            "CompleteStateReactorEvents": {
                "stateProvider": "Tune",
                "changedEvent": [{"target": "Notes", "call": "Note"}],
                "activatedEvent": [{"target": "Notes", "call": "Note", "with": false}]}
        },
        "children": [{"name": "A"}, {"name": "B"}, {"name": "C"}, {"name": "D"}, {"name": "E"},
                     {"name": "Gone", "components": {"DisableOnCompleteReactor": {"trigger": "Tune"}}},
                     {"name": "Tune", "components": {"TuneEffect": {}}},
                     {"name": "Notes", "components": {"StateNotes": {}}}]
    })");
    BeginLevel(*scene);
    // The first pass looks at the scene as it began, the second after the tune is complete, so
    // each object is seen in both states.
    for (bool isComplete : {false, true}) {
        if (isComplete)
            Tune("Tune").SetComplete(true, nullptr);
        for (const char* before : {"A", "B", "E", "Gone"})
            EXPECT_EQ(IsShown(before), !isComplete) << before;
        for (const char* then : {"C", "D"})
            EXPECT_EQ(IsShown(then), isComplete) << then;
    }
    // In order: the state at the beginning, the new state from changedEvent, and the fixed false
    // that activatedEvent passes through "with" although the state is true.
    EXPECT_EQ(scene->Find("Notes")->Get<StateNotes>()->notes, std::vector({false, true, false}));
}

TEST_F(ReactorsTest, AWheelGathersSpeedAndRunsDown)
{
    scene = &Make(R"({
        "components": {"RotateWhileActive": {"stateProvider": "Tune", "maxRotationSpeed": 10,
                                             "rotationAccelleration": 10}},
        "children": [{"name": "Tune", "components": {"TuneEffect": {}}}]
    })");
    // Gives the turn since its previous call, not since the start: exchange hands back the old
    // angle and keeps the new one in `last`, which lives in the lambda and makes it mutable. Time
    // played outside it would be added to the next result.
    auto turned = [this, last = 0.0f](float seconds) mutable {
        Play(seconds);
        return scene->transform().euler().y - std::exchange(last, scene->transform().euler().y);
    };
    BeginLevel(*scene);
    EXPECT_EQ(turned(1), 0);
    Tune("Tune").SetComplete(true, nullptr);
    // Speed climbs from 0 to 10 within this second, so the mean is 5. The next second runs at the
    // full 10.
    EXPECT_NEAR(turned(1), 5, 0.2f);
    EXPECT_NEAR(turned(1), 10, 0.01f);
    Tune("Tune").ResetCompleteness();
    // Slowing from 10 by 10 a second takes one second and turns 5 more. The other second adds
    // nothing.
    EXPECT_NEAR(turned(2), 5, 0.2f);

    Tune("Tune").SetComplete(false, nullptr);
    // A wheel whose tune is already complete when the level begins starts at full speed: 10 in the
    // first second, not 5.
    BeginLevel(*scene); // it has turned for long
    EXPECT_NEAR(turned(1), 10, 0.01f);
}

TEST_F(ReactorsTest, AMoveIsSavedAsDoneWhenItBegins)
{
    // Kept as text so that both scenes are made from the same description, guid included.
    const char* authored = R"({"children": [
        {"name": "Gate", "components": {
            "GuidComponent": {"guid": "gate"},
            "MoveToPositionReactor": {"trigger": "Tune", "moveToTarget": "Goal", "moveDuration": 2}}},
        {"name": "Goal", "position": [4, 0, 0]},
        {"name": "Tune", "components": {"TuneEffect": {}}}
    ]})";
    scene = &Make(authored);
    BeginLevel(*scene);
    Tune("Tune").SetComplete(true, nullptr);
    Play(1);
    EXPECT_NEAR(X(), 2, 0.1f);
    // Saved halfway, at about 2, so the 4 expected after loading can't be the position at the time
    // of saving.
    Json saved = SavedState(*scene);
    Play(1.1f);
    EXPECT_EQ(X(), 4);

    scene = &Make(authored);
    BeginLevel(*scene, saved);
    EXPECT_EQ(X(), 4);
    // The test completes nothing in this scene; loading alone must leave the tune complete and no
    // longer listening.
    EXPECT_TRUE(Tune("Tune").isComplete());
    EXPECT_FALSE(Tune("Tune").reacting());
}

TEST_F(ReactorsTest, ALoadedMoverFindsItsWayBack)
{
    // No moveDuration is given, so the checks below need the default move to end within 1.1
    // seconds.
    const char* authored = R"({"children": [
        {"name": "Gate", "position": [1, 0, 0], "components": {
            "GuidComponent": {"guid": "gate"},
            "DoubleMoveToPositionReactor": {
                "forwardTrigger": "There", "returnTrigger": "Back", "moveToTarget": "Goal"}}},
        {"name": "Goal", "position": [4, 0, 0]},
        {"name": "There", "components": {"TuneEffect": {}}},
        {"name": "Back", "components": {"TuneEffect": {}}}
    ]})";
    scene = &Make(authored);
    BeginLevel(*scene);
    EXPECT_TRUE(Tune("There").reacting() && !Tune("Back").reacting());
    Tune("There").SetComplete(true, nullptr);
    Play(1.1f);
    EXPECT_EQ(X(), 4);

    Json saved = SavedState(*scene);
    scene = &Make(authored);
    BeginLevel(*scene, saved);
    EXPECT_EQ(X(), 4);
    EXPECT_TRUE(Tune("Back").reacting() && !Tune("There").reacting());
    Tune("Back").SetComplete(true, nullptr);
    Play(1.1f);
    // Home is the authored 1, even though this scene began with the gate at 4. A mover that took
    // its loaded position for home would stay there.
    EXPECT_EQ(X(), 1);
    EXPECT_TRUE(Tune("There").reacting() && !Tune("Back").reacting());
}
