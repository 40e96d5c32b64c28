#pragma once

#include "core/contracts/Contracts.h"
#include "core/events/BlockingEvents.h"
#include "cutscenes/CutsceneStep.h"
#include "engine/event/Listening.h"
#include "movement/blocking/InteractionBlocking.h"

class PlayerCharacter;
class SoundEventEmitter;

/// A cutscene within the level: the world lives on, while one step follows the other. It begins when nothing else wants
/// the player's attention, and nothing is saved while it runs. As a requirement it is satisfied once it is over.
class IngameCutsceneController : public Component,
                                 public IBlockingCutscene,
                                 public IInteractionBlocker,
                                 public INotifyingInteractionRequirement {
public:
    /// Nothing when it waits or runs already. There may be no player.
    void TryQueueCutscene(PlayerCharacter* player);

    /// Its turn has come.
    void StartCutscene() override;
    void OnRemovedFromQueue() override;

    bool isRunning() const;
    PlayerCharacter* player() const { return _request.player; }
    PlayerInteraction blockedInteractions() const override { return _blockedPlayerActions; }
    bool isSatisfied() const override { return _stepIndex >= int(_steps.size()); }
    Event<>& onChanged() override { return _onChanged; }
    Event<>& onCompleted() override { return _onCompleted; }

    void OnDestroy() override;

private:
    friend struct Description<IngameCutsceneController>;

    /// What it was asked with.
    struct Request {
        Ref<PlayerCharacter> player;
        std::string musicBefore; // its path
        bool isPending = false;  // until it is over, nothing is saved
    };

    void TriggerNextStep();
    void OnCutsceneEnded();
    void ChangeMusic();
    void Abandon();

    std::vector<Ref<CutsceneStep>> _steps;
    PlayerInteraction _blockedPlayerActions = PlayerInteraction::All;
    bool _enableLetterbox = true;
    Ref<SoundEventEmitter> _startNewMusicAfterCutscene;
    bool _resumeMusicAfterCutscene = true; // unless there is new music
    bool _stopAnySaving = false;           // also before it and after it

    Request _request;
    int _stepIndex = -1; // that of the step that runs; behind the last when it is over
    Listening _whileRunning;
    Event<> _onChanged;
    Event<> _onCompleted;
};
