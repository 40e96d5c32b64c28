/*
 * Runs a park without guards from the hero's first step into it to its completion. The area's
 * events lead to EnterPark and ExitPark, which send messages and change the sound. Completion has
 * two halves: SetStatus starts the fade, and OnShowFadeComplete, its callback, records the status,
 * tells the listeners and switches the object off. BringLightBack then ends the darkness.
 */
#include "audio/AudioUtils.h"
#include "audio/ParameterTriggers.h"
#include "core/events/BlockingEventsManager.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/lifetime/RoutineHelper.h"
#include "core/utils/FindHero.h"
#include "engine/object/Describe.h"
#include "progress/parks/ParkReference.h"
#include "story/parks/ParkAreas.h"
#include "ui/effects/FadeController.h"

/// Whoever hears that the park has changed may say or show something in the dark; then it is light again.
static Routine BringLightBack()
{
    // Gives listeners time to begin an event of their own. Without the wait, the test below could
    // find none active yet and bring the light back too early.
    co_await Seconds{1};
    auto isOver = [] { return !BlockingEventsManager::isInActiveEvent(); };
    co_await Until{isOver};
    FadeController::FadeTo(0);
}

/// A park without guards, in which the player learns to pull down signs. When that is done the screen goes dark and the
/// park with it.
struct TutorialParkController : Component, IPark, IChangeNotifier, IOrvanelBehaviour {
    // For those who know parks in general.
    const std::string& id() const override { return _parkReference->parkId(); }
    // With no guards, these answers are constant, and the two guard calls further down have empty
    // bodies.
    bool isPlayerVisibleByGuard() const override { return false; }
    bool IsPlayerInDangerZone() const override { return false; }
    bool IsLegalGuardPosition(Vector3) const override { return true; }
    Vector3 GetEntryPosition() const override { return transform().position(); }
    void RegisterGuard(ParkGuardNewAI&) override {}
    void TriggerGuardCaughtPlayer(const DialogueReference&) override {}
    Event<>& onChanged() override { return _onChanged; }

    /// With the level, so that whoever counts its signs hears of a hero who goes on in the middle of it.
    Routine ManualStart() override
    {
        // The area is optional: without it nobody is announced as coming or going, but the park
        // can still be completed.
        if (!_parkArea)
            co_return;
        _parkArea->isActivated = true;
        _parkArea->onEnter.Add(this, &TutorialParkController::EnterPark);
        _parkArea->onExit.Add(this, &TutorialParkController::ExitPark);
        // The area stays silent about colliders it counted before activation, so a hero who begins
        // inside is found by his position instead.
        if (object().activeInHierarchy() && _parkArea->IsPositionWithinBounds(HeroPosition()))
            EnterPark();
    }

    void EnterPark()
    {
        // Passing this as the second argument lets listeners that are bound to one park, such as
        // ParkSignManager, hear only their own.
        Messenger::Dispatch(NParkPlayerEnter{.park = this, .shouldTriggerSignsAlert = _triggerSignsPopup},
                            this);
        AudioUtils::TriggerParameters(_inParkSoundTrigger);
        AudioUtils::PlaySound(_inParkMusic);
    }

    void ExitPark()
    {
        Messenger::Dispatch(NParkPlayerExit{.park = this}, this);
        AudioUtils::TriggerParameters(_exitParkSoundTrigger);
        if (_parkReference->status() != ParkStatus::Complete)
            AudioUtils::PlaySound(_exitParkMusic);
    }

    void SetComplete() override { SetStatus(ParkStatus::Complete); }

    void SetStatus(ParkStatus newStatus)
    {
        if (newStatus == _parkReference->status())
            return;
        if (newStatus == ParkStatus::Complete) {
            // The status becomes Complete only after the fade. Until then a second request would
            // pass the comparison above and start another fade, so this flag stops it. Nothing
            // lowers it again.
            if (std::exchange(_isCompleting, true))
                return;
            AudioUtils::TriggerParameters(_exitParkSoundTrigger);
            return FadeController::FadeToBlack(0.5f, {this, &TutorialParkController::OnShowFadeComplete});
        }
        // Other statuses take effect at once, without a fade. Listeners to this message still read
        // the old status from the reference, while those of _onChanged read the new one.
        Messenger::Dispatch(NParkStatusChanged{.id = id(), .status = newStatus});
        _parkReference->SetStatus(newStatus);
        _onChanged();
    }

    void OnShowFadeComplete()
    {
        // PlayerInPark teleports the hero to completePosition on this message, so it has to be set
        // for Complete. Sending it in the dark hides the jump.
        Messenger::Dispatch(NParkStatusChanged{
            .id = id(), .status = ParkStatus::Complete, .completePosition = &_completePosition->transform()});
        _parkReference->SetStatus(ParkStatus::Complete);
        // Sent by hand because ParkCompoundCollider forgets its colliders without raising onExit
        // when it is disabled, as happens if it lies on or below this object.
        Messenger::Dispatch(NParkPlayerExit{.park = this}, this);
        _onChanged();
        // Started through RoutineHelper and not on this component, whose object is switched off
        // next. That comes last, after everyone has been told.
        RoutineHelper::instance().Start(BringLightBack());
        object().SetActive(false);
    }

    Ref<ParkReference> _parkReference;
    Ref<SceneObject> _completePosition; // where the hero stands then
    Ref<ParkCompoundCollider> _parkArea;
    bool _triggerSignsPopup = true;
    Ref<SoundGlobalParameterTrigger> _inParkSoundTrigger;
    Ref<SoundEventEmitter> _inParkMusic;
    Ref<SoundGlobalParameterTrigger> _exitParkSoundTrigger;
    Ref<SoundEventEmitter> _exitParkMusic; // unless the park is complete
    bool _isCompleting = false;
    Event<> _onChanged;
};

COMPONENT(TutorialParkController)
    .needs("parkReference", &TutorialParkController::_parkReference)
    .needs("completePosition", &TutorialParkController::_completePosition)
    .field("parkArea", &TutorialParkController::_parkArea)
    .field("triggerSignsPopup", &TutorialParkController::_triggerSignsPopup)
    .field("inParkSoundTrigger", &TutorialParkController::_inParkSoundTrigger)
    .field("inParkMusic", &TutorialParkController::_inParkMusic)
    .field("exitParkSoundTrigger", &TutorialParkController::_exitParkSoundTrigger)
    .field("exitParkMusic", &TutorialParkController::_exitParkMusic)
    .call("SetComplete", &TutorialParkController::SetComplete)
    .call("SetStatus", &TutorialParkController::SetStatus);
