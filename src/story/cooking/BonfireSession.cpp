/*
 * Runs a bonfire that goes through a list of stages, each with a recipe, greetings and a tale for
 * the meal. Zone changes pick what is said next and keep a pointer to it, and without that pointer
 * the fire can't be used. On arrival the hero either hears it or, if he has the ingredients,
 * cooks; the tale then follows from a delayed routine. What a meal still owes is noted under the
 * fire's identifier, so a tale that was cut off is told at the next start.
 */
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/ScreenMessages.h"
#include "core/save/Owed.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMover.h"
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
        // Null once no recipe is current, as after the last stage, so callers must check it.
        return HasCurrentRecipe() ? &_recipeAndDialogues[size_t(_recipeIndex)] : nullptr;
    }

    // ---- What waits to be said ----

    void SetUpcomingDialogue()
    {
        const RecipeAndDialogues* stage = currentStage();
        // Arrive cooks in this case and doesn't say the chosen dialogue itself. The pointer still
        // matters, because CanInteract refuses the hero while it is null, which it could be for a
        // stage without greetings.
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
        // The greeting index moves in the callback and not here, so a dialogue that never starts
        // doesn't use up a greeting.
        DialogueManager::Say(dialogue, &object(),
                             {.onStarted = {this, &BonfireSession::OnDialogueStarted}, .isAnswer = true});
    }

    void OnDialogueStarted(DialogueInstance&)
    {
        // Settled before the stage is checked: after the last meal there is no current stage, yet
        // its tale must still count as told.
        Owed::Settle(Owed::tale, identifier());
        const RecipeAndDialogues* stage = currentStage();
        if (!stage)
            return;
        // With three greetings and the index at 2, 2 + 1 >= 3 makes this the last: looping goes
        // back to 0, otherwise the index becomes 3 and SetUpcomingGreeting leaves the pointer as
        // it is.
        bool wasLast = _dialogueStartIndex + 1 >= stage->dialoguesStart.size();
        _dialogueStartIndex = wasLast && _loopStartDialogues ? 0 : _dialogueStartIndex + 1;
    }

    void OnZoneChanged() override
    {
        if (!HasCurrentRecipe())
            return;
        // If the hero is near and already in place, neither branch runs, so the recipe and the
        // chosen dialogue stay as they are. The flag is cleared only after both checks have read
        // it.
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
        // This way out leaves the interaction open; WaitTriggerStamina completes it once the tale
        // has been asked for.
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
        // Both debts are noted before the wait begins, so leaving the game during those two
        // seconds doesn't lose them.
        Owed::Add(Owed::tale, identifier());
        Owed::Add(Owed::breath, identifier());
        SetRecipeVisible(false, true);
        _waitStaminaRoutine.Start(this, WaitTriggerStamina());
    }

    Routine WaitTriggerStamina()
    {
        co_await Seconds{2};
        // Listening starts before the tale is asked for, so that its card can't come too early to
        // be heard.
        Messenger::AddListener<NPopupShowing, &BonfireSession::OnPopupChangedShowing>(this);
        // The index has already moved past the cooked stage: at 1, the tale is in entry 0 and the
        // next greetings are in entry 1.
        TryTriggerDialogue(_recipeAndDialogues[size_t(_recipeIndex - 1)].dialoguesIngredient);
        if (const RecipeAndDialogues* stage = currentStage(); stage && !stage->dialoguesStart.empty())
            _upcomingCriticalDialogue = &stage->dialoguesStart.front();
        CompleteInteraction();
    }

    /// The meal's dialogue leads to a card that tells what it was good for.
    void OnPopupChangedShowing(NPopupShowing& message)
    {
        // Other popups are passed over and the listener stays. The first instruction removes it,
        // so the exit music plays once for a meal.
        if (!message.isInstruction)
            return;
        Messenger::RemoveListener<NPopupShowing, &BonfireSession::OnPopupChangedShowing>(this);
        AudioUtils::PlaySound(_exitMusic);
    }

    // ---- Its life ----

    bool hasCooked() const { return _recipeIndex > 0 && _recipeIndex <= recipeCount(); }

    /// Earlier saves have here what is owed after a meal: 1 its tale too, 2 only more breath.
    void Load(const SaveData& data) override
    {
        CookingFire::Load(data);
        // Read after the base has loaded, because hasCooked depends on _recipeIndex. Without a
        // cooked meal an old reward counts as 0 and adds no debt.
        int reward = hasCooked() ? data.GetInt("Reward") : 0;
        if (reward == 1)
            Owed::Add(Owed::tale, identifier());
        if (reward == 1 || reward == 2)
            Owed::Add(Owed::breath, identifier());
    }

    /// Who left the game over his meal hears its tale now.
    Routine ManualStart() override
    {
        SetUpcomingGreeting();
        // hasCooked also keeps the routine's _recipeIndex - 1 inside the list: with three stages,
        // 1 to 3 lead to entries 0 to 2.
        if (hasCooked() && Owed::Has(Owed::tale, identifier()))
            _waitStaminaRoutine.Start(this, WaitTriggerStamina());
        return CookingFire::ManualStart();
    }

    std::vector<RecipeAndDialogues> _recipeAndDialogues;
    bool _loopStartDialogues = false;
    Ref<SoundEventEmitter> _bonfireSessionMusic, _exitMusic;

    size_t _dialogueStartIndex = 0; // the next greeting
    // Points into _recipeAndDialogues and owns nothing, so that list must not grow or shrink while
    // this is set.
    const DialogueReference* _upcomingCriticalDialogue = nullptr;
    RoutineSlot _waitStaminaRoutine;
};

COMPONENT(BonfireSession)
    .base<CookingFire>()
    .field("recipeAndDialogues", &BonfireSession::_recipeAndDialogues)
    .field("loopStartDialogues", &BonfireSession::_loopStartDialogues)
    .field("bonfireSessionMusic", &BonfireSession::_bonfireSessionMusic)
    .field("exitMusic", &BonfireSession::_exitMusic);
