#include "core/messages/StoryMessages.h"
#include "core/save/Owed.h"
#include "core/utils/FindHero.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "levels/LevelManager.h"
#include "progress/inventory/ItemId.h"
#include "story/cooking/CookingFire.h"
#include "story/cooking/Recipe.h"
#include "tunes/TuneContracts.h"

struct CampfireStory {
    Ref<Recipe> recipe;
};

/// What the host says on one occasion.
struct BoolDialogue {
    bool use = true;
    bool autoTrigger = false; // a critical one doesn't wait until the hero uses the fire
    DialogueReference dialogue;
    // Since the level began:
    bool isSaid = false;
    Answer<DialogueEnding> ending; // of the last time he was asked for it
};

RECORD(CampfireStory).field("recipe", &CampfireStory::recipe);
RECORD(BoolDialogue)
    .field("use", &BoolDialogue::use)
    .field("autoTrigger", &BoolDialogue::autoTrigger)
    .field("dialogue", &BoolDialogue::dialogue);

/// A fire with a host, who greets the hero, asks for ingredients, and tells a story over each meal. While he is away the
/// hero cooks alone.
struct CampfireSession : CookingFire {
    int recipeCount() const override { return int(_stories.size()); }
    Recipe* RecipeAt(int index) const override { return _stories[size_t(index)].recipe; }

    // ---- What is said, and when ----

    static bool IsCritical(const BoolDialogue& role)
    {
        return DialogueManager::GetDialogueImportance(role.dialogue) == DialogueImportance::Critical;
    }

    bool isHostAway() const { return _pandrel && !_pandrel->activeInHierarchy(); }

    void PrepDialogue(BoolDialogue& role)
    {
        if (isHostAway())
            return;
        if (IsCritical(role) && !role.autoTrigger) {
            _upcomingCriticalDialogue = &role;
            return;
        }
        TryTriggerDialogue(role);
        _upcomingCriticalDialogue = nullptr;
    }

    /// What matters is asked for again until it is really said; of the rest once is enough. Who uses the fire is
    /// answered.
    Answer<DialogueEnding> TryTriggerDialogue(BoolDialogue& role, bool isAnswer = false)
    {
        bool isImportant =
            DialogueManager::GetDialogueImportance(role.dialogue) > DialogueImportance::Significant ||
            &role == &_returningWithIngredients;
        if (!isImportant)
            SetAsTriggered(role);
        auto onStarted = [this, &role](DialogueInstance&) { SetAsTriggered(role); };
        role.ending = DialogueManager::Say(role.dialogue, &object(),
                                           {.onStarted = {this, onStarted}, .isAnswer = isAnswer});
        return role.ending;
    }

    void SetAsTriggered(BoolDialogue& role)
    {
        role.isSaid = true;
        _upcomingCriticalDialogue = nullptr;
    }

    void OnUpdate() override
    {
        if (!LevelManager::isReady() || DialogueManager::isInCriticalDialogue())
            return;
        bool hasCooked = _isStoryComplete || _whenWalkingAway.isSaid;
        if (_beforeTalking.isSaid && (_afterWalkingAway.isSaid || !hasCooked))
            return;
        BoolDialogue* role = &_whenWalkingAway;
        if (_whenWalkingAway.isSaid || !HasAnsweredIngredients()) {
            if (!IsPlayerAtSomeDistance())
                return;
            bool isLeaving = _whenWalkingAway.isSaid && !_afterWalkingAway.isSaid;
            role = isLeaving ? &_afterWalkingAway : &_beforeTalking;
        }
        if (role->use && !role->isSaid)
            PrepDialogue(*role);
    }

    /// Or has nothing to say about them, though they are eaten.
    bool HasAnsweredIngredients() const
    {
        const BoolDialogue& answer = _returningWithIngredients;
        return answer.isSaid || (_isStoryComplete && answer.ending.isGiven());
    }

    bool IsPlayerAtSomeDistance() const
    {
        if (!_pandrel)
            return false;
        float distance = glm::distance(HeroPosition(), _pandrel->transform().position());
        return distance > _someDistanceFromPandrel.x && distance < _someDistanceFromPandrel.y;
    }

    void OnZoneChanged() override
    {
        if (!HasCurrentRecipe())
            return;
        UpdateShowRecipe(true);
        if (!isPlayerNear())
            return;
        if (!_startTalking.isSaid && _startTalking.use)
            PrepDialogue(_startTalking);
        else if (!_returningWithIngredients.isSaid && CanDoCurrentRecipe() &&
                 IsCritical(_returningWithIngredients))
            PrepDialogue(_returningWithIngredients);
    }

    void OnInventoryChanged(NInventoryItemUpdate& update) override
    {
        const Recipe* recipe = currentRecipe();
        if (!recipe || !_startTalking.isSaid || _whileGathering.isSaid || !_whileGathering.use)
            return;
        const auto& items = recipe->itemList();
        bool isNeeded = std::any_of(items.begin(), items.end(),
                                    [&](const Ref<ItemId>& each) { return AreSame(each, update.itemId); });
        if (isNeeded && !CanDoCurrentRecipe())
            PrepDialogue(_whileGathering);
    }

    // ---- At the fire ----

    bool CanInteract(IInteractor& interactor) override
    {
        return !_inStory && CookingFire::CanInteract(interactor) &&
               (_upcomingCriticalDialogue || CanDoCurrentRecipe());
    }

    void Arrive(CharacterMover&) override
    {
        if (CanDoCurrentRecipe())
            return StartStory();
        if (_upcomingCriticalDialogue)
            TryTriggerDialogue(*_upcomingCriticalDialogue, true);
        CompleteInteraction();
        SetRecipeVisible(false, true);
        _upcomingCriticalDialogue = nullptr;
    }

    void StartStory()
    {
        BeginCooking();
        Owed::Add(Owed::tale, identifier());
        Start(TellStory());
        _upcomingCriticalDialogue = nullptr;
        EndCooking();
        CompleteInteraction();
        _isStoryComplete = true;
    }

    Routine TellStory()
    {
        Answer<DialogueEnding> told = _returningWithIngredients.ending;
        if (isHostAway())
            told = DialogueManager::Say(_withoutHost, &object(), {.isAnswer = true});
        else if (!_returningWithIngredients.isSaid)
            told = TryTriggerDialogue(_returningWithIngredients, true);
        if ((co_await told).how != DialogueEnding::How::Gone)
            Owed::Settle(Owed::tale, identifier());
    }

    /// He left the game over his meal.
    Routine TellStoryOnReturn()
    {
        co_await Until{[this] { return LevelManager::isReady() && isPlayerNear(); }};
        co_await TellStory();
    }

    Routine ManualStart() override
    {
        if (Owed::Has(Owed::tale, identifier()))
            Start(TellStoryOnReturn());
        return CookingFire::ManualStart();
    }

    Routine ManualAwake() override
    {
        UpdateShowRecipe(false);
        SetReacting(_tuneEffect, false); // the fire doesn't listen to music
        co_return;
    }

    std::vector<CampfireStory> _stories;
    BoolDialogue _beforeTalking;            // he comes near the host
    BoolDialogue _startTalking;             // he comes to the fire
    BoolDialogue _whileGathering;           // he has found something, but not all
    BoolDialogue _returningWithIngredients; // he has all
    BoolDialogue _whenWalkingAway;          // a story has been told
    BoolDialogue _afterWalkingAway;         // he is some way off again
    DialogueReference _withoutHost;         // over a meal while he is away
    Ref<SceneObject> _pandrel;              // the host
    Vector2 _someDistanceFromPandrel{0};    // from and to
    Ref<IBaseTuneEffect> _tuneEffect;

    bool _isStoryComplete = false;                     // since the level began
    BoolDialogue* _upcomingCriticalDialogue = nullptr; // waits until he uses the fire
};

COMPONENT(CampfireSession)
    .base<CookingFire>()
    .field("stories", &CampfireSession::_stories)
    .field("beforeTalking", &CampfireSession::_beforeTalking)
    .field("startTalking", &CampfireSession::_startTalking)
    .field("whileGathering", &CampfireSession::_whileGathering)
    .field("returningWithIngredients", &CampfireSession::_returningWithIngredients)
    .field("whenWalkingAway", &CampfireSession::_whenWalkingAway)
    .field("afterWalkingAway", &CampfireSession::_afterWalkingAway)
    .field("withoutHost", &CampfireSession::_withoutHost)
    .field("pandrel", &CampfireSession::_pandrel)
    .field("someDistanceFromPandrel", &CampfireSession::_someDistanceFromPandrel)
    .field("tuneEffect", &CampfireSession::_tuneEffect);
