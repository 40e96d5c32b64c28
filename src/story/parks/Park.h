#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/ParkMessages.h"
#include "engine/event/Listening.h"
#include "engine/object/Component.h"
#include "presentation/zones/ILocalCamera.h"

#include <vector>

class DialogueInstance;
class IngameCutsceneController;
class IResettableTriggerEffect;
class ParkBoundsArea;
class ParkCamera;
class ParkCheckpoint;
class ParkCompoundCollider;
class ParkReference;
class RootPanel;
class SoundEventEmitter;
class SoundGlobalParameterTrigger;
struct QCanFadeOutBlack;

/// A part of a level that guards keep until the hero has pulled down its signs. While he is in it, nothing is saved.
/// When a guard catches him, he begins anew at the last checkpoint; when he has completed it, it never begins again.
class Park : public Component, public IPark, public IOrvanelBehaviour, public ILocalCamera {
public:
    const std::string& id() const override;
    bool isPlayerVisibleByGuard() const override;
    bool IsPlayerInDangerZone() const override;
    bool IsLegalGuardPosition(Vector3 position) const override;
    Vector3 GetEntryPosition() const override;
    VirtualCamera* localCamera() const override;

    void RegisterGuard(ParkGuardNewAI& guard) override;
    void SetCheckpoint(ParkCheckpoint* checkpoint);

    void TriggerGuardCaughtPlayer(const DialogueReference& dialogue) override;
    void SetComplete() override { SetNewStatus(ParkStatus::Complete); }
    /// Does nothing when it is that already. To complete it takes a while.
    void SetNewStatus(ParkStatus newStatus);

    Routine ManualAwake() override;
    Routine ManualStart() override;

private:
    friend struct Description<Park>;

    void EnterPark();
    void ExitPark();
    void SetPlayerExitedPark();

    void OnCaughtDialogueStarted(DialogueInstance& dialogue);
    void OnCaughtDialogueEnded();
    Routine ScoldAndReset(DialogueReference dialogue);
    void FadeToResetPark(float fadeDelay);
    void ResetPark();
    void OnResetComplete();
    void OnCanFadeOutQuery(QCanFadeOutBlack& query);

    void DoCompleteParkFade();
    void OnShowFadeComplete();

    Ref<ParkReference> _parkReference;
    Ref<ParkCheckpoint> _checkpoint;                       // the one to begin with
    Ref<SceneObject> _completePosition;                    // where the hero stands then
    Ref<IngameCutsceneController> _completeIngameCutscene; // before the screen goes dark for it
    Ref<ParkCompoundCollider> _parkArea;
    Ref<ParkBoundsArea> _parkGuardSafeArea; // where guards may go: everywhere unless set
    bool _triggerSignsPopup = true;
    bool _showSigncounterHud = true;
    Ref<SceneObject> _postParkElement; // appears with the completion; the screen stays dark until it has
    float _endFadeOutDelay = 0.5f;     // seconds
    Ref<ParkCamera> _camera;
    Ref<SoundGlobalParameterTrigger> _inParkSoundTrigger;
    Ref<SoundEventEmitter> _inParkMusic;
    Ref<SoundGlobalParameterTrigger> _exitParkSoundTrigger;
    Ref<SoundEventEmitter> _exitParkMusic; // unless the park is complete
    Ref<SceneObject> _inParkSoundObject;   // only there while the hero is
    std::vector<Ref<IResettableTriggerEffect>> _completeEffects;

    std::vector<Ref<ParkGuardNewAI>> _guards;
    bool _isPlayerInside = false;
    bool _isPlayerCaught = false; // until all begins anew
    bool _isResetting = false;    // which ends then, too
    bool _isCompleting = false;
    bool _isToComplete = false; // when all has begun anew
    Listening _whileCaught;
    Listening _whileResetting;
};
