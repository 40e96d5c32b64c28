#include "core/messages/LevelMessages.h"
#include "core/save/Guid.h"
#include "core/save/SavedBoolReference.h"
#include "dialogue/TalkWorld.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "player/interaction/InteractionContracts.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "text/settings/SettingsManager.h"

/// Something that designers can let change.
struct TestChange : Component, IChangeNotifier {
    Event<>& onChanged() override { return changed; }
    Event<> changed;
};
COMPONENT(TestChange);

/// What the last save knows of somebody.
struct Record : Object, JSONSaveData {
    void OnSave()
    {
        if (of)
            of->Save(*this);
    }
    Ref<ISaveable> of;
};

class ActivatorsTest : public TalkWorld {
protected:
    ActivatorsTest() : TalkWorld({{"talks/Miller.talk", ExampleFile("people.md", "talks/Miller.talk")}}) {}

    ItemId* const harmonica = Assets::Load<ItemId>("items/Harmonica");

    /// Talks to it as the hero does. False when there is nothing to say.
    bool Talk(SceneObject& to) const
    {
        auto* partner = to.Get<IActvatable>();
        if (!partner->CanInteract(*hero->interactor()))
            return false;
        partner->OnInteract(*hero->interactor());
        return true;
    }

    /// As it is after the game was left and continued.
    static SceneObject& Again(SceneObject& object, const char* authored)
    {
        JSONSaveData record;
        object.Get<ISaveable>()->Save(record);
        DestroyNow(&object);
        SceneObject& again = Make(authored);
        again.Get<ISaveable>()->Load(record);
        return again;
    }
};

TEST_F(ActivatorsTest, SayAOneShotDialogueOnce)
{
    const char* authored =
        R"({"components": {"GuidComponent": {"guid": "a"}, "SphereCollider": {"isTrigger": true},
        "InteractionDialogueActivator": {"dialogueReference": "Hello"}}})";
    SceneObject* miller = &Make(authored);
    Frames();
    EXPECT_EQ(miller->Get<SphereCollider>()->radius(), 2);

    bubbles->isRefusing = true;
    EXPECT_TRUE(Talk(*miller));
    bubbles->isRefusing = false;
    EXPECT_TRUE(Talk(*miller)) << "nobody has heard it yet";
    EXPECT_EQ(shown(), "Hello ");
    EndBubble();
    EXPECT_FALSE(Talk(*miller));
    EXPECT_FALSE(Talk(Again(*miller, authored)));
}

TEST_F(ActivatorsTest, SayAgainWhatTheHeroLeftInTheMiddleUnlessItGaveHimSomething)
{
    LevelManager::instance()->UnloadForSplashReturn();
    for (std::string dialogue : {"Weather", "Pear"}) {
        std::string entry = R"({"dialogueReference": ")" + dialogue + R"(", "oneshot": true})";
        std::pair<std::string, std::string> speakers[] = {
            {R"("TriggerEffectDialogueActivator": )" + entry, "triggered"},
            {R"("TriggerEffectDialogueChooser": {"entries": [)" + entry + "]}", "Triggered " + dialogue},
            {R"("TriggerEffectRandomDialogueActivator": {"entries": [)" + entry + "]}",
             "Triggered " + dialogue}};
        for (const auto& [speaker, key] : speakers) {
            SceneObject& wind =
                Make((R"({"components": {"GuidComponent": {"guid": "a"}, )" + speaker + "}}").c_str());
            wind.Get<ITriggerEffect>()->Trigger();
            ASSERT_EQ(shown(), dialogue + " ");
            EndBubble();
            JSONSaveData record;
            wind.Get<ISaveable>()->Save(record);
            EXPECT_EQ(record.GetBool(key), dialogue == "Pear") << speaker;
        }
    }
}

TEST_F(ActivatorsTest, SpeakWhenTheHeroComes)
{
    Make(R"({"position": [5, 0, 0], "components": {"BoxCollider": {"isTrigger": true, "size": [2, 2, 2]},
        "TriggerDialogue": {"dialogueReference": "Weather"}}})");
    Frames(5);
    EXPECT_EQ(shown(), "");
    hero->Teleport({5, 0, 0}, Math::identity);
    Frames(5);
    EXPECT_EQ(shown(), "Weather ");
}

TEST_F(ActivatorsTest, ChooseByChanceAmongWhatMayBeSaid)
{
    SceneObject& crowd = Make(R"({"components": {"TriggerEffectRandomDialogueActivator": {"entries": [
        {"dialogueReference": "Hello", "oneshot": true},
        {"dialogueReference": "Thoughts", "requirements": [{"type": "InventoryCount", "itemId": "items/Harmonica", "minCount": 1}]},
        "Weather"]}}})");
    std::string said;
    for (int i = 0; i < 30; ++i) {
        crowd.Get<ITriggerEffect>()->Trigger();
        crowd.Get<ITriggerEffect>()->Trigger(); // it is speaking
        said += shown();
        EndBubble();
    }
    EXPECT_EQ(said.find("Hello"), said.rfind("Hello"));
    EXPECT_NE(said.find("Hello"), said.npos);
    EXPECT_NE(said.find("Weather Weather"), said.npos);
    EXPECT_EQ(said.find("Thoughts"), said.npos);
}

TEST_F(ActivatorsTest, GiveTheHeroSomethingToSayToHimself)
{
    Make(R"({"position": [5, 0, 0], "components": {"BoxCollider": {"isTrigger": true, "size": [2, 2, 2]},
        "ChatterManipulator": {"characterId": "Orvanel", "dialogues": ["Thoughts", "Weather"]}}})");
    hero->Teleport({5, 0, 0}, Math::identity);
    Play(9.5f);
    EXPECT_EQ(shown(), "");
    for (const char* expected : {"Thoughts ", "Weather "}) {
        Play(31);
        EXPECT_EQ(shown(), expected);
        EndBubble();
    }
    Play(31);
    EXPECT_EQ(shown(), "") << "each once";
}

// ---- Choosers ----

TEST_F(ActivatorsTest, SayTheFirstThatFits)
{
    const char* authored =
        R"({"components": {"GuidComponent": {"guid": "b"}, "InteractionDialogueChooser": {"entries": [
        {"dialogueReference": "Hello", "oneshot": true}, "Weather"]}}})";
    SceneObject& miller = Make(authored);
    EXPECT_TRUE(Talk(miller));
    EXPECT_EQ(shown(), "Hello ");
    EXPECT_FALSE(Talk(miller)) << "he is speaking";
    EndBubble();
    EXPECT_TRUE(Talk(Again(miller, authored)));
    EXPECT_EQ(shown(), "Weather ");
}

TEST_F(ActivatorsTest, SpeakAlsoToWhoCarriesSomething)
{
    Make(R"({"position": [0, 0, 1.5], "components": {"SphereCollider": {"isTrigger": true},
        "InteractionDialogueChooser": {"entries": ["Hello"]}}})");
    auto* jar = Make(R"({"components": {"GuidComponent": {}, "Pickupable": {}}})").Get<IPickupable>();
    OrvanelInteractor3D& hands = *hero->interactor();
    hands.PickUpItem(*jar, true);
    Play(1);
    hands.OnInteractBegin();
    EXPECT_EQ(shown(), "Hello ");
    Play(1);
    EXPECT_EQ(hands.currentPickup(), jar);
    hands.OnInteractBegin(); // he is speaking
    Play(1);
    EXPECT_FALSE(hands.currentPickup());
}

TEST_F(ActivatorsTest, SpeakAsDesignersReadInTheHandbook)
{
    SceneObject& miller = Make(Example("people.md", "Miller").c_str());
    auto* pear = Assets::Load<ItemId>("items/Pear");

    Talk(miller);
    EXPECT_EQ(shown(), "Miller greets ");
    EndBubble();
    EXPECT_EQ(shown(), "Miller is hungry ");
    EndBubble();
    InventorySaveDataManager::AddItem(pear, 3);
    for (const char* expected : {"Miller has pears ", "Miller on the weather ", "Miller on the weather "}) {
        Talk(miller);
        EXPECT_EQ(shown(), expected);
        EndBubble();
    }
}

TEST_F(ActivatorsTest, LetOneDialogueFollowTheOther)
{
    SceneObject& miller = Make(R"({"components": {"InteractionDialogueChooser": {"entries": [
        {"dialogueReference": "Hello", "oneshot": true, "triggerNext": true, "directResponses": ["Thoughts"]},
        "Weather"]}}})");
    Talk(miller);
    EndBubble();
    EXPECT_EQ(shown(), "Thoughts ");
    EndBubble();
    EXPECT_EQ(shown(), "");
    EXPECT_TRUE(Talk(miller));
    EXPECT_EQ(shown(), "Weather ");
}

TEST_F(ActivatorsTest, LookForWhatFollowsFromTheTopOrFromThere)
{
    for (bool skipAbove : {false, true}) {
        InventorySaveDataManager::TryRemoveAllItem(harmonica);
        std::string authored = R"({"components": {"InteractionDialogueChooser": {"entries": [
            {"dialogueReference": "Weather", "requirements": [{"type": "InventoryCount", "itemId": "items/Harmonica", "minCount": 1}]},
            {"dialogueReference": "Hello", "triggerNext": true, "skipAbove": )";
        SceneObject& miller = Make((authored + (skipAbove ? "true" : "false") + "}]}}}").c_str());
        bool isOver = false;
        miller.Get<IChangeNotifier>()->onChanged().Add(nullptr, [&] { isOver = true; });
        Talk(miller);
        EXPECT_EQ(shown(), "Hello ");
        InventorySaveDataManager::AddItem(harmonica, 1);
        EndBubble();
        EXPECT_EQ(shown(), skipAbove ? "" : "Weather ");
        EXPECT_EQ(isOver, skipAbove);
        bubbles->StopAllDialogues();
        DestroyNow(&miller);
    }
}

TEST_F(ActivatorsTest, KeepAsAFactThatSomethingWasSaid)
{
    SceneObject& miller = Make(R"({"components": {"InteractionDialogueChooser": {"entries": [
        {"dialogueReference": "Hello", "dialogueCompleteTracker": "facts/Greeted"}]}}})");
    auto* greeted = Assets::Load<SavedBoolReference>("facts/Greeted");
    Talk(miller);
    EXPECT_FALSE(greeted->value());
    EXPECT_TRUE(SaveManager::isSavingDisabled());
    EndBubble();
    EXPECT_TRUE(greeted->value());
    EXPECT_FALSE(SaveManager::isSavingDisabled());
}

TEST_F(ActivatorsTest, KnowWhatWasSaidThoughMoreIsToBeSaidSince)
{
    SceneObject& miller = Make(R"({"components": {"InteractionDialogueChooser": {"entries": [
        {"dialogueReference": "Hello", "oneshot": true}, "Weather"]}}})");
    Talk(miller);
    EndBubble();
    JSONSaveData record;
    miller.Get<ISaveable>()->Save(record);
    DestroyNow(&miller);

    SceneObject& later = Make(R"({"components": {"InteractionDialogueChooser": {"entries": [
        {"dialogueReference": "Thoughts", "oneshot": true}, {"dialogueReference": "Hello", "oneshot": true},
        "Weather"]}}})");
    later.Get<ISaveable>()->Load(record);
    for (const char* expected : {"Thoughts ", "Weather "}) {
        Talk(later);
        EXPECT_EQ(shown(), expected);
        EndBubble();
    }
}

TEST_F(ActivatorsTest, KeepThatFactAlsoWhenTheSpeakerIsLeftBehind)
{
    SceneObject& miller = Make(R"({"components": {"InteractionDialogueChooser": {"entries": [
        {"dialogueReference": "Hello", "oneshot": true, "dialogueCompleteTracker": "facts/Greeted"}]}}})");
    Record record;
    record.of = miller.Get<ISaveable>();
    Messenger::AddListener<CLevelSave, &Record::OnSave>(&record);
    Talk(miller);
    EXPECT_FALSE(record.GetBool("Triggered Hello", true)) << "who leaves now hears it again";
    DestroyNow(&miller); // with his part of the level
    EndBubble();
    EXPECT_TRUE(Assets::Load<SavedBoolReference>("facts/Greeted")->value());
    EXPECT_FALSE(SaveManager::isSavingDisabled());
}

TEST_F(ActivatorsTest, WaitForAChangeWhileTheHeroIsThere)
{
    SceneObject& zone = Make(R"({"position": [5, 0, 0], "components": {
        "BoxCollider": {"isTrigger": true, "size": [2, 2, 2]},
        "TriggerDialogueChooser": {"notifiers": ["Mill"], "entries": [{"dialogueReference": "Hello", "noTriggerOnEnter": true}]}},
        "children": [{"name": "Mill", "components": {"TestChange": {}}}]})");
    auto* behaviour = zone.Get<IOrvanelBehaviour>();
    behaviour->ManualAwake().Step();
    behaviour->ManualStart().Step();
    Event<>& change = Scenes::Get<TestChange>()->changed;

    change();
    hero->Teleport({5, 0, 0}, Math::identity);
    Frames(5);
    EXPECT_EQ(shown(), "");
    change();
    EXPECT_EQ(shown(), "Hello ");
}

TEST_F(ActivatorsTest, LoseOnlyOneChanceWhileTheHeroIsBusy)
{
    SceneObject& miller = Make(R"({"components": {"TriggerEffectDialogueChooser": {"entries": [
        {"dialogueReference": "Thoughts", "oneshot": true}, {"dialogueReference": "Warning", "oneshot": true}]}}})");
    DialogueManager::TryTriggerDialogue(DialogueReference("Vow"), nullptr);
    miller.Get<ITriggerEffect>()->Trigger();
    EXPECT_EQ(shown(), "Vow!");
    fullScreen->shown->SetComplete();
    Play(1);
    miller.Get<ITriggerEffect>()->Trigger();
    EXPECT_EQ(shown(), "Warning ");
}

// ---- For those who don't like small talk ----

/// Something that a scene ties to a dialogue.
struct TestEffect : Component, ITriggerEffect {
    void Trigger() override { ++count; }
    int count = 0;
};
COMPONENT(TestEffect);

class SmallTalkTest : public ActivatorsTest {
protected:
    SmallTalkTest()
    {
        SettingsManager::Initialise();
        SettingsManager::skipNonImportantTalk = true;
    }
};

TEST_F(SmallTalkTest, IsPassedOverWhileAllThatHangsOnItHappens)
{
    SceneObject& mill =
        Make(R"({"name": "Mill", "children": [{"name": "Bell", "components": {"TestEffect": {}}},
        {"name": "Miller", "components": {"TriggerEffectDialogueChooser": {"entries": [
            {"dialogueReference": {"dialogueId": "Hello", "objectReferences": {"onTriggerDialogueEffects": ["Bell"]}},
             "oneshot": true, "dialogueCompleteTracker": "facts/Greeted"},
            "Weather", {"dialogueReference": "Thoughts", "oneshot": true}]}}},
        {"name": "Boy", "components": {"TriggerEffectDialogueActivator": {"dialogueReference":
            {"dialogueId": "Weather", "objectReferences": {"onTriggerDialogueEffects": ["Bell"]}}}}}]})");
    const int& rung = mill.Find("Bell")->Get<TestEffect>()->count;
    mill.Find("Miller")->Get<ITriggerEffect>()->Trigger();
    EXPECT_EQ(shown(), "Thoughts ");
    EXPECT_TRUE(Assets::Load<SavedBoolReference>("facts/Greeted")->value());
    EXPECT_EQ(rung, 1);
    EndBubble();
    for (int i = 0; i < 2; ++i) {
        mill.Find("Miller")->Get<ITriggerEffect>()->Trigger();
        mill.Find("Boy")->Get<ITriggerEffect>()->Trigger();
    }
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(rung, 2) << "each once";
}

TEST_F(SmallTalkTest, IsHeardByWhoeverAsks)
{
    SceneObject& miller = Make(R"({"components": {"InteractionDialogueChooser": {"entries": ["Hello"]}}})");
    EXPECT_TRUE(Talk(miller));
    EXPECT_EQ(shown(), "Hello ");
}

TEST_F(ActivatorsTest, TheSameDialogueCanStandTwiceInAList)
{
    const char* made = R"({"components": {"GuidComponent": {"guid": "miller"}, "InteractionDialogueChooser": {"entries": [
        {"dialogueReference": "Hello", "oneshot": true, "requirements": [
            {"type": "InventoryCount", "itemId": "items/Pear", "minCount": 3}]},
        {"dialogueReference": "Hello", "oneshot": true}, "Weather"]}}})";
    SceneObject& miller = Make(made);
    Talk(miller);
    EXPECT_EQ(shown(), "Hello ");
    EndBubble();
    Json record = Json::Object();
    SaveDataUtils::SaveSaveables(record, {miller.Get<ISaveable>()});
    DestroyNow(&miller);
    SceneObject& later = Make(made);
    SaveDataUtils::LoadSaveables(record, {later.Get<ISaveable>()});
    Talk(later);
    EXPECT_EQ(shown(), "Weather ") << record.ToText();
}
