/*
 * Checks how a page of text becomes a mind and how that mind moves between its states.
 * TellingBehaviour writes every entering, update and leaving into one shared string, and
 * NamedEvent is triggered while its word is in a shared set. A test fills the set, lets the mind
 * think and compares the whole string, so the order of calls is checked as well as the result.
 * Both globals outlive a test and are cleared in the fixture's constructor.
 */
#include "ai/minds/AIController.h"
#include "ai/minds/MindPage.h"
#include "core/save/SavedBoolReference.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "levels/LevelManager.h"
#include "scripting/Scripted.h"

#include <set>

// Entering adds a space and the line, with "!" if an event led there; an update adds "." and
// leaving adds "/". So " la./ brr!" reads: entered la, updated once, left, entered brr because of
// an event.
static std::string told; // what the mind did, in order

/// Says when it is entered and left; ends when told to.
class TellingBehaviour : public Component, public IAIBehaviour {
public:
    bool isComplete() const override { return isDone; }
    void UpdateBehaviour(AIController&) override { told += "."; }
    void OnEnterState(AIController&, IAIBehaviour*, IAIEvent* event) override
    {
        told += " " + line + (event ? "!" : "");
    }
    void OnExitState(AIController&) override { told += "/"; }

    std::string line;
    bool isDone = false;
};
COMPONENT(TellingBehaviour).field("line", &TellingBehaviour::line).field("isDone", &TellingBehaviour::isDone);

// A word stays until a test removes it, so an event goes on being triggered through several
// thoughts.
static std::set<std::string> happening;

class NamedEvent : public Component, public IAIEvent {
public:
    bool isTriggered() const override { return happening.count(what); }
    std::string what;
};
COMPONENT(NamedEvent).field("what", &NamedEvent::what);

// The braces name the field that takes the words found there: "says la" makes a TellingBehaviour
// whose line is "la", and "it rains" a NamedEvent whose what is "rains".
static const MindWords words[] = {{"says {line}", "TellingBehaviour"}, {"it {what}", "NamedEvent"}};

class MindTest : public World {
protected:
    MindTest()
    {
        told.clear();
        happening.clear();
    }

    SceneObject& Mind(const char* page) const
    {
        // The page is written before Make, which reads it as the template.
        Author({{"minds/Guard.mind", page},
                {"facts/Miller Fed.asset.json", R"({"type": "SavedBoolReference", "guid": "fed"})"}});
        return Make(R"({"template": "minds/Guard"})");
    }

    // One step by hand, without a frame, so that the dots in told can be counted exactly.
    static void Think(SceneObject& mind) { mind.Get<AIController>()->Think(); }
};

TEST_F(MindTest, OwnTransitionsComeBeforeSharedOnesAndThoseBeforeTheEnd)
{
    SceneObject& mind = Mind(R"(
# A guard's whole mind.
begins: Away or Walks

Away:
    says away

Walks:
    says la
    when it rains -> Away or Shelters
    as Calm
    then -> Rests

Calm:
    when it rains -> Rests
    when it rings -> Rests

Shelters:
    says brr
    isDone: true
    then -> Walks

Rests:
    says zzz
)");
    // Away is named first both at the beginning and under rain. Switched off, it is passed over,
    // and the next one named is taken.
    mind.Find("Away")->SetActive(false);
    BeginLevel(mind);
    EXPECT_EQ(told, " la");

    happening = {"rains", "rings"};
    Think(mind);
    // Rain is answered by Walks itself and by Calm. Walks' own line wins and, with Away off, leads
    // to Shelters; Calm would have led to Rests.
    EXPECT_EQ(told, " la./ brr!");

    happening.clear();
    Think(mind);
    // Shelters is done from the start, so "then" leads on after one update. No event was the
    // cause, hence no "!".
    EXPECT_EQ(told, " la./ brr!./ la");

    happening = {"rings"};
    Think(mind);
    Think(mind);
    // Walks has no answer to ringing, so the one shared from Calm applies. The second thought only
    // adds a dot.
    EXPECT_EQ(told, " la./ brr!./ la./ zzz!.") << "nothing leads on from there";
}

TEST_F(MindTest, HearsOfFacts)
{
    SceneObject& mind =
        Mind("begins: Waits\nlogStateChanges: true\n\nWaits:\n    says hm\n    when Miller Fed is true "
             "-> Rests\n\nRests:\n    says zzz\n");
    BeginLevel(mind);
    Think(mind);
    // The fact isn't true yet, so the thought is a mere update.
    EXPECT_EQ(told, " hm.");

    Assets::Load<SavedBoolReference>("facts/Miller Fed")->Trigger();
    Log::Capture log;
    Think(mind);
    // The first dot is from the thought before. In the second the mind updates, leaves and enters
    // Rests, all in one step.
    EXPECT_EQ(told, " hm../ zzz!");
    EXPECT_TRUE(log.Has("Waits -> Rests, Miller Fed")) << log.text;
}

TEST_F(MindTest, APlainMindThinksWithoutALevel)
{
    SceneObject& mind = Make(R"({"components": {"AIController": {"startState": "./Walks"}}, "children": [
        {"name": "Walks", "components": {"TellingBehaviour": {"line": "la", "isDone": true},
                                         "AIState": {"behaviour": ".", "nextState": "./Choice"}},
         "children": [{"name": "Choice", "components": {"AIStateChooser": {"states": ["Rests"]}}}]},
        {"name": "Rests", "components": {"TellingBehaviour": {"line": "zzz"}, "AIState": {"behaviour": "."}}}]})");
    // No BeginLevel was called; making the object is enough to enter the start state.
    EXPECT_EQ(told, " la");
    Frames(2);
    // In the first frame Walks updates, is done and goes through Choice to Rests; in the second
    // Rests updates.
    EXPECT_EQ(told, " la./ zzz.");

    auto *walks = mind.Find("Walks")->Get<AIState>(), *rests = mind.Find("Rests")->Get<AIState>();
    IAIEvent* event = nullptr;
    EXPECT_TRUE(walks->HasTransitionToStateChooser(*rests, event, true, true));
    // The last argument says whether ways through a chooser count. Walks leads to Rests only
    // through Choice, so without it there is none.
    EXPECT_FALSE(walks->HasTransitionToStateChooser(*rests, event, true, false)) << "only by way of a choice";
    EXPECT_FALSE(rests->HasTransitionToStateChooser(*walks, event, true, true));
}

TEST_F(MindTest, ComesBackInTheStateInWhichItWasSaved)
{
    const char* page = "begins: Walks\nsaved: true\n\nWalks:\n    says la\n    when it rings -> "
                       "Rests\n\nRests:\n    says zzz\n";
    SceneObject& mind = Mind(page);
    // The saved state is kept under the guid, so the loaded mind must be given the same one before
    // its level begins.
    mind.Get<GuidComponent>()->SetGuid("guard");
    BeginLevel(mind);
    happening = {"rings"};
    Think(mind);
    Json saved = SavedState(mind);

    SceneObject& loaded = Make(R"({"template": "minds/Guard"})");
    loaded.Get<GuidComponent>()->SetGuid("guard");
    told.clear();
    BeginLevel(loaded, saved);
    // The mind goes straight into Rests: no " la" before it, and no "!", as loading is not an
    // event.
    EXPECT_EQ(told, " zzz");

    loaded.Get<OrvanelAIController>()->ResetAI();
    EXPECT_FALSE(loaded.Get<OrvanelAIController>()->curentState()) << "for a frame";
    Frames(2);
    // Left and entered again: this reset, before any thought since loading, leads back to the
    // saved state.
    EXPECT_EQ(told, " zzz/ zzz");

    Think(loaded);
    loaded.Get<OrvanelAIController>()->ResetAI();
    // The reset is still waiting for its frame when the mind is switched off. It must not be lost:
    // once awake again, the mind needs a state, and this time it is the first one, Walks.
    loaded.SetActive(false); // the hero is far away by then
    Frames(2);
    loaded.SetActive(true);
    Frames(2);
    ASSERT_TRUE(loaded.Get<OrvanelAIController>()->curentState());
    EXPECT_EQ(loaded.Get<OrvanelAIController>()->curentState()->object().name(), "Walks");
}

TEST_F(MindTest, SaysWhatIsWrongOnThePage)
{
    struct {
        const char* page;
        const char* problem;
    } cases[] = {
        {"Walks:\n    says la\n", "doesn't say how the mind"},
        {"begins: Walks\nWalks:\n    dances wildly\n", "line 3: \"dances wildly\""},
        {"begins: Walks\nWalks:\n    when it rains\n", "line 3"},
        {"begins: Walks\nWalks:\n    when -> Walks\n", "line 3"},
        {"begins: Walks\nWalks:\n    says la\n    when it rains -> Runs\n",
         "refers to \"Runs\", which is not there"},
    };
    for (const auto& each : cases) {
        // Every case uses the same path, so what was loaded for the last page has to be forgotten
        // first.
        PerRunBase::ResetAll();
        Author({{"minds/Guard.mind", each.page}});
        Log::Capture log;
        // Finding the asset reads the page, so the capture must already be running.
        Assets::Find("minds/Guard");
        EXPECT_TRUE(log.Has(each.problem)) << each.page << log.text;
    }
}
