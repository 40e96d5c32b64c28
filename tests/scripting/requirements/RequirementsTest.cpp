/*
 * Checks the conditions that dialogues, texts and effects depend on, from inventory and carried
 * things to distances and waiting. Most dialogue conditions go through Holds, which puts one
 * authored requirement into a small scene of its own and returns the answer. Conditions that
 * change over time get a scene that stays, where the test flips a Switch, moves an object or lets
 * time pass and asks again. Each test starts from the constructor's assets and inventory, and many
 * expected answers rest on those amounts.
 */
#include "ai/agents/Agent.h"
#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "core/messages/PlayerMessages.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"
#include "player/interaction/InteractionContracts.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "scripting/DialogueRequirement.h"
#include "scripting/LocalisedTextCollection.h"
#include "scripting/Scripted.h"

/// A condition that the test sets. It counts what it is triggered to do, too.
struct Switch : Component, ICompleteStateProvider, ITriggerEffect, IDetectionRadius {
    // Both events are the same one, so a listener to either hears each Set, whether it turns on or
    // off.
    Event<>& OnComplete() override { return changed; }
    Event<>& OnCompleteChanged() override { return changed; }
    bool isComplete() const override { return isOn; }
    void Trigger() override { ++triggered; }
    // Fixed, so that the DetectionRadius cases with a minCount of 2 test the exact limit.
    int count() const override { return 2; }

    // Stores the value before it raises the event, because listeners ask isComplete() while they
    // are being told. It tells them even if the value is the same. Writing isOn directly changes
    // the state in silence.
    void Set(bool on)
    {
        isOn = on;
        changed();
    }

    bool isOn = false;
    int triggered = 0;
    Event<> changed;
};
COMPONENT(Switch);

/// Asks its questions when somebody comes.
struct Asker : Component {
    void OnTriggerEnter(Collider& other) override
    {
        // Other colliders are ignored. Each entry of the hero adds one answer, so the string is a
        // history of how often the question was asked.
        if (other.name() == "Hero")
            answers += IsAllSatisfied(requirements) ? "yes;" : "no;";
    }

    DialogueRequirements requirements;
    std::string answers;
};
COMPONENT(Asker).field("requirements", &Asker::requirements);

class RequirementsTest : public World {
protected:
    RequirementsTest()
    {
        Author({{"catalogue.json", R"({"labels": {"ItemId": ["items/"]}, "layers": ["Default", "Player"],
                                       "folders": {"Assets/6. Settings/": "settings/"}})"},
                {"settings/InspirationLevelSettings.asset.json",
                 R"({"type": "InspirationLevelSettings", "levelInspirationCost": [0, 3]})"},
                {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "p"})"},
                {"items/Bread.asset.json", R"({"type": "ItemId", "guid": "b"})"},
                {"Kettle.asset.json", R"({"type": "PickupableId", "guid": "k"})"},
                {"Log.asset.json", R"({"type": "PickupableId", "guid": "l"})"},
                {"Told.asset.json", R"({"type": "SavedBoolReference", "guid": "t"})"},
                {"Greetings.asset.json", R"({"type": "LocalisedTextCollection", "texts": [
                     {"text": {"localisationId": "HELLO"}},
                     {"text": {"localisationId": "AGAIN"}, "requirements": [{"type": "InventoryCount", "minCount": 1}]},
                     {"text": {"localisationId": "WELCOME"}, "requirements": [{"type": "InventoryCount", "minCount": 1, "lessThan": true}]}]})"},
                {"Silence.asset.json", R"({"type": "LocalisedTextCollection", "texts": [
                     {"text": {"localisationId": "AGAIN"}, "requirements": [{"type": "InventoryCount", "minCount": 1}]}]})"}});
        // The ids have to be known before GetItemId can look for the pear.
        ItemIdTransitionHelper::Initialize();
        // Each test thus starts with two pears and no bread.
        InventorySaveDataManager::AddItem(ItemIdTransitionHelper::GetItemId("Pear"), 2);
    }
    ~RequirementsTest() override { Scenes::Quit(); }

    // Takes the JSON of one requirement and may refer to the children On, Off and Owl. Level start
    // isn't run here, so the answer comes from the objects as they were made.
    static bool Holds(const std::string& requirement)
    {
        std::string authored = R"({"components": {"Asker": {"requirements": [)" + requirement + R"(]}},
            "children": [{"name": "On", "components": {"Switch": {}}}, {"name": "Owl", "components": {"TuneReactor": {}}}, {"name": "Off", "components": {"Switch": {}}}]})";
        SceneObject& made = Make(authored.c_str());
        // Off keeps its default, which gives the cases one complete and one incomplete provider.
        made.Find("On")->Get<Switch>()->isOn = true;
        const DialogueRequirements& requirements = made.Get<Asker>()->requirements;
        // Makes sure that the text was read as exactly one requirement. Otherwise a misspelt type
        // could give the expected answer by accident.
        EXPECT_TRUE(requirements.size() == 1 && requirements.front()) << requirement;
        // Asked before DestroyNow, since the requirements belong to the Asker that goes with the
        // scene.
        bool isSatisfied = IsAllSatisfied(requirements);
        DestroyNow(&made);
        return isSatisfied;
    }
};

TEST_F(RequirementsTest, DialoguesAskAboutTheState)
{
    // No dialogue takes place in this test, and the plain form holds, so these two serve as a
    // constant true and false inside the lists.
    const std::string yes = R"({"type": "WasJustInDialogueRequirement"})",
                      no = R"({"type": "WasJustInDialogueRequirement", "invert": true})";
    // With two pears in the bag, the first is met, the second isn't as there is no bread, and the
    // third isn't as it wants three.
    const std::string pears = R"({"itemId": "items/Pear"})", bread = R"({"itemId": "items/Bread"})",
                      manyPears = R"({"itemId": "items/Pear", "minCount": 3})";
    // "Some" means at least one but not all: pears alone fail it, pears with bread meet it, and an
    // empty list fails. "None" wants every item unmet.
    auto list = [](const std::string& condition, const std::string& items) {
        return R"({"type": "InventoryList", "condition": ")" + condition + R"(", "items": [)" + items + "]}";
    };
    // An empty And holds and an empty Or doesn't, and null entries count for neither. Without a
    // status, the tune conditions ask for "not completed" and InteractionRequirement asks for
    // "satisfied". Counts include their limit: 2 meets a minCount of 2, and with lessThan it
    // doesn't. A DetectionRadius without its object fails even with lessThan, rather than counting
    // as zero.
    const std::pair<std::string, bool> cases[] = {
        {yes, true},
        {no, false},
        {R"({"type": "AndRequirementList"})", true},
        {R"({"type": "AndRequirementList", "and": [)" + yes + ", null, " + no + "]}", false},
        {R"({"type": "OrRequirementList"})", false},
        {R"({"type": "OrRequirementList", "or": [null, )" + no + ", " + yes + "]}", true},

        {R"({"type": "CompletableRequirement"})", false},
        {R"({"type": "CompletableRequirement", "tuneReqactor": "Off"})", true},
        {R"({"type": "CompletableRequirement", "tuneReqactor": "Off", "status": "Completed"})", false},
        {R"({"type": "TuneReactorRequirement", "tuneReqactor": "Owl"})", true},
        {R"({"type": "TuneReactorRequirement", "tuneReqactor": "Owl", "status": "Completed"})", false},
        {R"({"type": "InteractionRequirement", "interactionRequirement": "On"})", true},
        {R"({"type": "InteractionRequirement", "interactionRequirement": "On", "status": "NotSatisfied"})",
         false},
        {R"({"type": "DialogueTrackerRequirement", "dialogueCompleteTracker": "Told"})", false},
        {R"({"type": "DialogueTrackerRequirement", "dialogueCompleteTracker": "Told", "status": "NotCompleted"})",
         true},

        {R"({"type": "DetectionRadius", "detectionRadius": "On", "minCount": 2})", true},
        {R"({"type": "DetectionRadius", "detectionRadius": "On", "minCount": 2, "lessThan": true})", false},
        {R"({"type": "DetectionRadius", "lessThan": true, "minCount": 2})", false},
        {R"({"type": "InspirationLevel", "minLevel": 1})", false},
        {R"({"type": "InspirationLevel", "minLevel": 1, "lessThan": true})", true},
        {R"({"type": "InventoryCount", "itemId": "items/Pear", "minCount": 1.5})", true},
        {R"({"type": "InventoryCount", "itemId": "items/Bread", "minCount": 0.5, "lessThan": true})", true},

        {list("All", pears), true},
        {list("All", pears + "," + bread), false},
        {list("Some", pears), false},
        {list("Some", pears + "," + bread), true},
        {list("Some", pears + "," + manyPears), true},
        {list("None", bread + "," + manyPears), true},
        {list("None", pears), false},
        {list("Some", ""), false},
    };
    for (const auto& [requirement, isSatisfied] : cases)
        EXPECT_EQ(Holds(requirement), isSatisfied) << requirement;
}

TEST_F(RequirementsTest, DialoguesAskWhatTheHeroCarriesAndWhoIsAlive)
{
    Ref<IPickupable> carried;
    // Replaces what the hero carries with a new object of the given id.
    auto answer = [&](const char* name) {
        carried = Make(("{\"name\": \"Thing\", \"components\": {\"Pickupable\": {\"id\": \"" +
                        std::string(name) + "\"}}}")
                           .c_str())
                      .Get<IPickupable>();
    };
    // A local struct can't use the variables around it, so it gets a pointer to `carried`. Through
    // it, each query sees the thing that was made last, without a new listener.
    struct Hands : Object {
        void Answer(QPlayerCurrentPickup& query) { query.pickup = *carried; }
        Ref<IPickupable>* carried;
    } hands;
    hands.carried = &carried;
    Messenger::AddListener<QPlayerCurrentPickup, &Hands::Answer>(&hands);

    const char *empty = R"({"type": "HoldingItemRequirement"})",
               *kettle = R"({"type": "HoldingItemRequirement", "pickupId": "Kettle"})",
               *noKettle = R"({"type": "HoldingItemRequirement", "pickupId": "Kettle", "invert": true})";
    // A requirement without a pickupId asks for empty hands. The inverted one only rules out the
    // kettle, so empty hands meet it, and so does the log further down.
    EXPECT_TRUE(Holds(empty) && !Holds(kettle) && Holds(noKettle));
    answer("Kettle");
    EXPECT_TRUE(!Holds(empty) && Holds(kettle) && !Holds(noKettle));
    answer("Log");
    EXPECT_TRUE(!Holds(empty) && !Holds(kettle) && Holds(noKettle));

    const char* isGone = R"({"type": "AgentIsDestroyed", "agentId": "bee 1"})";
    SceneObject& bee = Make(R"({"name": "Bee", "components": {"Agent": {}}})");
    // The bee is alive but doesn't have this id yet, and an id that no agent bears counts as
    // destroyed.
    EXPECT_TRUE(Holds(isGone));
    bee.Get<Agent>()->SetId("bee 1", false);
    EXPECT_FALSE(Holds(isGone));
    DestroyNow(&bee);
    EXPECT_TRUE(Holds(isGone));
}

TEST_F(RequirementsTest, SoManyOfAListAreEnough)
{
    // The null entry neither counts towards the two nor disturbs the others.
    SceneObject& made = Make(R"({"components": {"PartialRequirementList": {
            "requiredCount": 2, "requirements": ["A", null, "B", "C"], "effects": ["Effect"]}},
        "children": [{"name": "A", "components": {"Switch": {}}}, {"name": "B", "components": {"Switch": {}}},
                     {"name": "C", "components": {"Switch": {}}}, {"name": "Effect", "components": {"Switch": {}}}]})");
    auto* list = made.Get<INotifyingInteractionRequirement>();
    int changes = 0;
    // Added before the level begins; the 0 in the first step shows that the beginning itself tells
    // nothing.
    list->onChanged().Add(nullptr, [&] { ++changes; });
    BeginLevel(made);
    // Each step builds on the one before, and both counters are running totals. Changes are told
    // only when the answer flips, not at each Set: with A, B and C on, losing A leaves two and
    // nothing is told, while losing B leaves one and raises changes to 2. Effects are triggered
    // only when the list becomes satisfied, so that step leaves `triggered` at 1 and the last one
    // brings it to 2.
    struct {
        const char* name;
        bool on, isSatisfied;
        int changes, triggered;
    } steps[] = {{"A", true, false, 0, 0}, {"B", true, true, 1, 1},   {"C", true, true, 1, 1},
                 {"A", false, true, 1, 1}, {"B", false, false, 2, 1}, {"A", true, true, 3, 2}};
    for (const auto& step : steps) {
        made.Find(step.name)->Get<Switch>()->Set(step.on);
        EXPECT_EQ(list->isSatisfied(), step.isSatisfied) << step.name;
        EXPECT_EQ(changes, step.changes) << step.name;
        EXPECT_EQ(made.Find("Effect")->Get<Switch>()->triggered, step.triggered) << step.name;
    }
}

TEST_F(RequirementsTest, ADistanceCounts)
{
    SceneObject& made = Make(R"({"children": [{"name": "Bear", "position": [3, 0, 0]},
        {"name": "Near", "components": {"ObjectDistanceRequirement": {"object": "Bear", "distance": 3}}},
        {"name": "Far", "components": {"ObjectDistanceRequirement": {"object": "Bear", "distance": 3, "greater": true}}}]})");
    auto isMet = [&](const char* name) {
        return made.Find(name)->Get<IInteractionRequirement>()->isSatisfied();
    };
    Frames();
    // Exactly 3 away counts as far: "Near" needs less than its distance, and "Far" is content with
    // the limit.
    EXPECT_TRUE(!isMet("Near") && isMet("Far"));
    made.Find("Bear")->transform().SetPosition({2.9f, 0, 0});
    Frames();
    EXPECT_TRUE(isMet("Near") && !isMet("Far"));
    DestroyNow(made.Find("Bear"));
    Frames();
    // Without its object the condition fails both ways; a missing bear isn't a bear far away.
    EXPECT_TRUE(!isMet("Near") && !isMet("Far"));
}

TEST_F(RequirementsTest, WhoWaitsLongEnoughIsAskedAgain)
{
    // Talk and Song surround the bench with triggers of radius 3, and each requirement names the
    // collider of its own asker. They share one checker but want different times, 2 seconds and 1.
    SceneObject& made = Make(R"({"children": [
        {"name": "Bench", "components": {"BoxCollider": {"isTrigger": true}, "WaitForTriggerChecker": {}}},
        {"name": "Talk", "components": {"SphereCollider": {"isTrigger": true, "radius": 3}, "Asker": {"requirements": [
            {"type": "WaitForRequirement", "minWaitTime": 2, "triggerChecker": "Bench", "triggerDialogueCollider": "Talk"}]}}},
        {"name": "Song", "components": {"SphereCollider": {"isTrigger": true, "radius": 3}, "Asker": {"requirements": [
            {"type": "WaitForRequirement", "minWaitTime": 1, "triggerChecker": "Bench", "triggerDialogueCollider": "Song"}]}}}]})");
    // At 2 with a radius of 0.2, the hero is inside both dialogue triggers from the start but not
    // yet on the bench.
    SceneObject& hero = Make(R"({"name": "Hero", "layer": "Player", "position": [2, 0, 0],
                                 "components": {"SphereCollider": {"radius": 0.2}}})");
    const std::string& answers = made.Find("Talk")->Get<Asker>()->answers;
    const std::string& others = made.Find("Song")->Get<Asker>()->answers;
    Play(1);
    // Entered once and asked once: standing near the bench isn't waiting on it.
    EXPECT_EQ(answers, "no;");
    hero.transform().SetPosition({0, 0, 0}); // onto the bench
    // Long enough for either wait. The hero doesn't leave the dialogue triggers, so a second
    // answer can only come if the requirement has the question asked again.
    Play(4.5f);
    // Only the end is compared, as the number of refusals before it doesn't matter.
    EXPECT_TRUE(answers.ends_with("yes;")) << answers;
    EXPECT_TRUE(others.ends_with("yes;")) << "both wait at one bench: " << others;
    // A copy on purpose: `answers` is a reference and would grow along with the Asker's string.
    std::string before = answers;
    Play(5);
    EXPECT_EQ(answers, before) << "nobody is asked any more";
}

TEST_F(RequirementsTest, WhatIsSaidDependsOnTheStateOfTheGame)
{
    std::set<std::string> said;
    // The choice is random, so one draw proves little. If both texts are equally likely, 50 draws
    // miss one of them with a chance of 2 in 2^50. The result is used unchecked, which works
    // because HELLO has no requirements and can always be chosen.
    for (int i = 0; i < 50; ++i)
        said.insert(Assets::Load<LocalisedTextCollection>("Greetings")->GetRandom()->id());
    // The InventoryCount conditions here name no item and count as none, despite the two pears:
    // "at least 1" shuts AGAIN out and "less than 1" lets WELCOME in.
    EXPECT_EQ(said, (std::set<std::string>{"HELLO", "WELCOME"}));
    // Its only text has an unmet condition, so there is nothing to choose and the result is empty.
    EXPECT_FALSE(Assets::Load<LocalisedTextCollection>("Silence")->GetRandom());
}
