#include "characters/companion/CompanionMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/Guid.h"
#include "core/utils/FindHero.h"
#include "core/utils/HeroVolume.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "engine/run/RoutineSlot.h"
#include "engine/run/Time.h"
#include "input/InputManager.h"
#include "levels/LevelManager.h"
#include "movement/mover/MoverContracts.h"
#include "player/PlayerCharacter.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "tunes/TuneRelay.h"

/// A line, and what comes before it.
struct NameQuestStepData {
    DialogueReference dialogueRef;
    Ref<SceneObject> quellipStopPoint;
    bool isWaitingForRepositioning = false; // the companion walks to that point first
    bool isWaitingForInput = false;         // the hero plays something first
};
RECORD(NameQuestStepData)
    .field("dialogueRef", &NameQuestStepData::dialogueRef)
    .field("quellipStopPoint", &NameQuestStepData::quellipStopPoint)
    .field("isWaitingForRepositioning", &NameQuestStepData::isWaitingForRepositioning)
    .field("isWaitingForInput", &NameQuestStepData::isWaitingForInput);

/// Here the companion gets his name. The hero is held in its place from the first line to the last; then the two belong
/// together. A game that is left in the middle lets it begin anew.
class QuellipNameQuestTrigger : public HeroVolume<Saver>, public ITargetOverrider {
public:
    Vector3 position() const override { return transform().position(); }
    float triggerDistance() const override { return 0.2f; }
    void OnHitTarget(CharacterMover&) override {}

    void OnHeroEnter() override
    {
        if (!_isFinished && !_quest)
            _quest.Start(this, GiveName());
    }

    void OnDisable() override
    {
        HeroVolume::OnDisable();
        Hold(false);
    }

private:
    friend struct Description<QuellipNameQuestTrigger>;

    Routine GiveName();
    Routine WaitForMusic(DialogueReference request);
    Routine LeadTo(Ref<SceneObject> place);
    void Hold(bool isHolding);
    void OnArrived() { _hasArrived = true; }

    Ref<SceneObject> _quellipEnvironmentElement; // where he comes out
    std::vector<NameQuestStepData> _stepsData;
    DialogueReference _dialogueOutro;

    bool _isFinished = false;
    bool _isHolding = false;
    bool _hasArrived = false; // the companion, where he was led
    RoutineSlot _quest;
};

COMPONENT(QuellipNameQuestTrigger)
    .base<Saver>()
    .needs("quellipEnvironmentElement", &QuellipNameQuestTrigger::_quellipEnvironmentElement)
    .field("stepsData", &QuellipNameQuestTrigger::_stepsData)
    .field("dialogueOutro", &QuellipNameQuestTrigger::_dialogueOutro)
    .saved("isTriggered", &QuellipNameQuestTrigger::_isFinished);

Routine QuellipNameQuestTrigger::GiveName()
{
    co_await Until{[] { return LevelManager::isReady(); }};
    Hold(true);
    Messenger::Dispatch(
        CQuellipTriggerState{.state = QuellipStates::GetQuest, .source = _quellipEnvironmentElement});
    DialogueReference lastLine;
    for (size_t i = 0; i < _stepsData.size(); ++i) {
        const NameQuestStepData& step = _stepsData[i];
        if (step.isWaitingForInput)
            co_await WaitForMusic(lastLine);
        else if (step.isWaitingForRepositioning)
            co_await LeadTo(step.quellipStopPoint);
        else
            InputManager::DisablePlayerInput();
        lastLine = step.dialogueRef;
        Answer<DialogueEnding> said = DialogueManager::Say(lastLine, &object(), {.isForced = true});
        co_await said; // whatever becomes of it: the hero is held
        InputManager::EnablePlayerInput();
    }
    _isFinished = true;
    Hold(false);
    Messenger::Dispatch(CQuellipTriggerState{.state = QuellipStates::FollowPlayer});
    Messenger::Dispatch(CQuellipUnlock{});
    if (_dialogueOutro.dialogueId().empty())
        co_return;
    co_await Seconds{1};
    DialogueManager::TryTriggerDialogue(_dialogueOutro, &object());
}

void QuellipNameQuestTrigger::Hold(bool isHolding)
{
    if (std::exchange(_isHolding, isHolding) == isHolding)
        return;
    Messenger::Dispatch(CPlayerToggleTargetOverrider{.isSetting = isHolding, .targetOverrider = this});
    Messenger::Dispatch(CPlayerAllowJump{.canJump = !isHolding});
}

/// Any tune will do. He asks for it again now and then: the hero can't walk away, and the player may have missed it. With
/// full hands he couldn't play, so he puts down what he holds.
Routine QuellipNameQuestTrigger::WaitForMusic(DialogueReference request)
{
    constexpr double patience = 12;
    bool hasPlayed = false;
    Listening during;
    if (auto* relay = Get<TuneRelay>())
        during.To(relay->OnStartTuneEffect, this,
                  [&hasPlayed](Tune, int, TuneEmitter&) { hasPlayed = true; });
    else
        hasPlayed = true;
    while (!hasPlayed) {
        if (PlayerCharacter* hero = FindHero())
            hero->interactor()->DropItem(true, {}, true);
        double end = Time::now() + patience;
        co_await Until{[&hasPlayed, end] { return hasPlayed || Time::now() > end; }};
        if (!hasPlayed && !request.dialogueId().empty())
            DialogueManager::Say(request, &object(), {.isForced = true});
    }
    co_await Seconds{0.8f};
}

/// He isn't waited for for ever, should something stand in his way.
Routine QuellipNameQuestTrigger::LeadTo(Ref<SceneObject> place)
{
    if (!place)
        co_return;
    constexpr double patience = 10;
    double end = Time::now() + patience;
    _hasArrived = false;
    Listening during;
    during.To<NQuellipGetQuestMoveToPositionComplete, &QuellipNameQuestTrigger::OnArrived>(this);
    Messenger::Dispatch(CQuellipGetQuestMoveToPosition{.position = place->transform().position()});
    co_await Until{[this, end] { return _hasArrived || Time::now() > end; }};
}
