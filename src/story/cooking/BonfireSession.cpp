#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/ScreenMessages.h"
#include "core/utils/FindHero.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMover.h"
#include "player/PlayerCharacter.h"
#include "player/StaminaController.h"
#include "story/cooking/CookingFire.h"
#include "story/cooking/Recipe.h"

/// One stage of a bonfire.
struct RecipeAndDialogues {
    Ref<Recipe> recipe;
    std::vector<DialogueReference> dialoguesStart; // one for each visit, until he has what is needed
    DialogueReference dialoguesIngredient;         // when he has
};

RECORD(RecipeAndDialogues)
    .field("recipe", &RecipeAndDialogues::recipe)
    .field("dialogueStart", &RecipeAndDialogues::dialoguesStart)
    .field("dialogueIngredient", &RecipeAndDialogues::dialoguesIngredient);

/// A fire that always has one thing to say to whoever uses it. A meal gives the hero more breath for running.
struct BonfireSession : CookingFire {
    int recipeCount() const override { return int(_recipeAndDialogues.size()); }
    Recipe* RecipeAt(int index) const override { return _recipeAndDialogues[size_t(index)].recipe; }

    const RecipeAndDialogues* currentStage() const
    {
        return HasCurrentRecipe() ? &_recipeAndDialogues[size_t(_recipeIndex)] : nullptr;
    }

    // ---- What waits to be said ----

    void SetUpcomingDialogue()
    {
        const RecipeAndDialogues* stage = currentStage();
        if (stage && CanDoCurrentRecipe())
            _upcomingCriticalDialogue = &stage->dialoguesIngredient;
        else
            SetUpcomingGreeting();
    }

    /// After the last greeting it stays.
    void SetUpcomingGreeting()
    {
        const RecipeAndDialogues* stage = currentStage();
        if (stage && _dialogueStartIndex < stage->dialoguesStart.size())
            _upcomingCriticalDialogue = &stage->dialoguesStart[_dialogueStartIndex];
    }

    void TryTriggerDialogue(const DialogueReference& dialogue)
    {
        DialogueManager::TryTriggerDialogue(dialogue, &object(), {this, &BonfireSession::OnDialogueStarted});
    }

    void OnDialogueStarted(DialogueInstance&)
    {
        if (_reward == Reward::ToTell)
            _reward = Reward::ToGive;
        const RecipeAndDialogues* stage = currentStage();
        if (!stage)
            return;
        bool wasLast = _dialogueStartIndex + 1 >= stage->dialoguesStart.size();
        _dialogueStartIndex = wasLast && _loopStartDialogues ? 0 : _dialogueStartIndex + 1;
    }

    void OnZoneChanged() override
    {
        if (!HasCurrentRecipe())
            return;
        if (!isPlayerNear() || !_playerInPlace)
            UpdateShowRecipe(true);
        if (isPlayerNear() && !_playerInPlace)
            SetUpcomingDialogue();
        _playerInPlace = false;
    }

    // ---- At the fire ----

    bool CanInteract(IInteractor& interactor) override
    {
        return !_inStory && CookingFire::CanInteract(interactor) && _upcomingCriticalDialogue &&
               !_playerInPlace;
    }

    void OnHitTarget(CharacterMover& mover) override
    {
        mover.SetForward({-1, 0, 0}); // also during the last small step
        CookingFire::OnHitTarget(mover);
    }

    void Arrive(CharacterMover&) override
    {
        if (CanDoCurrentRecipe())
            return StartStory();
        if (_upcomingCriticalDialogue)
            TryTriggerDialogue(*_upcomingCriticalDialogue);
        CompleteInteraction();
        SetRecipeVisible(false, true);
    }

    void StartStory()
    {
        AudioUtils::PlaySound(_bonfireSessionMusic);
        BeginCooking();
        EndCooking();
        _dialogueStartIndex = 0;
        _reward = Reward::ToTell;
        SetRecipeVisible(false, true);
        _waitStaminaRoutine.Start(this, WaitTriggerStamina());
    }

    Routine WaitTriggerStamina()
    {
        co_await Seconds{2};
        ExpectPopup();
        TryTriggerDialogue(_recipeAndDialogues[size_t(_recipeIndex - 1)].dialoguesIngredient);
        if (const RecipeAndDialogues* stage = currentStage(); stage && !stage->dialoguesStart.empty())
            _upcomingCriticalDialogue = &stage->dialoguesStart.front();
        CompleteInteraction();
    }

    void ExpectPopup()
    {
        Messenger::AddListener<NPopupShowing, &BonfireSession::OnPopupChangedShowing>(this);
    }

    /// The meal's dialogue leads to a card that tells what it was good for.
    void OnPopupChangedShowing(NPopupShowing& message)
    {
        if (!message.isInstruction)
            return;
        _reward = Reward::None;
        GrowStamina();
        Messenger::RemoveListener<NPopupShowing, &BonfireSession::OnPopupChangedShowing>(this);
    }

    void GrowStamina()
    {
        PlayerCharacter* hero = FindHero();
        if (auto* stamina = hero ? hero->Get<StaminaController>() : nullptr)
            stamina->IncreaseLevelByOne(true);
        AudioUtils::PlaySound(_exitMusic);
    }

    // ---- Its life ----

    /// A game may be saved and left between the meal and what it is good for, already by the meal's own dialogue.
    void Save(SaveData& data) override
    {
        CookingFire::Save(data);
        data.SetInt("Reward", int(_reward));
    }
    void Load(const SaveData& data) override
    {
        CookingFire::Load(data);
        bool hasCooked = _recipeIndex > 0 && _recipeIndex <= recipeCount();
        _reward = hasCooked ? Reward(data.GetInt("Reward")) : Reward::None;
    }

    Routine ManualStart() override
    {
        SetUpcomingGreeting();
        if (_reward == Reward::ToTell)
            _waitStaminaRoutine.Start(this, WaitTriggerStamina());
        else if (_reward == Reward::ToGive)
            ExpectPopup();
        return CookingFire::ManualStart();
    }

    /// What the hero has cooked for, and not got yet.
    enum class Reward { None, ToTell, ToGive };

    std::vector<RecipeAndDialogues> _recipeAndDialogues;
    bool _loopStartDialogues = false;
    Ref<SoundEventEmitter> _bonfireSessionMusic, _exitMusic;

    size_t _dialogueStartIndex = 0; // the next greeting
    const DialogueReference* _upcomingCriticalDialogue = nullptr;
    Reward _reward = Reward::None;
    RoutineSlot _waitStaminaRoutine;
};

COMPONENT(BonfireSession)
    .base<CookingFire>()
    .field("recipeAndDialogues", &BonfireSession::_recipeAndDialogues)
    .field("loopStartDialogues", &BonfireSession::_loopStartDialogues)
    .field("bonfireSessionMusic", &BonfireSession::_bonfireSessionMusic)
    .field("exitMusic", &BonfireSession::_exitMusic);
