/*
 * Turns the distance that a saw is moved into cuts, and closes the grab spot when there are
 * enough. A grab hides the hero and sets the figures sawing, each movement adds to the current
 * cut, and a release shows him again. The last cut starts Finish, which ends the grab over several
 * frames. The saved cut count is the source of the condition, the look of the log and the lock.
 */
#include "core/contracts/Requirements.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "figures/drivers/SawhorseCharacterAnimation.h"
#include "figures/looks/OrvanelSkinChanger.h"
#include "interactables/grabbing/GrabMover.h"
#include "movement/mover/CharacterAnimation.h"
#include "scripting/notifiers/MoveDistanceNotifier.h"

/// The hero pushes and pulls a saw until a log is cut up. Meanwhile the figures of the sawhorse stand for him. A condition
/// that holds once all cuts are done.
struct SawSpotController : Saver, IOrvanelBehaviour, INotifyingInteractionRequirement {
    // At least, not exactly: with four cuts to make, a loaded count of 5 holds as well.
    bool isSatisfied() const override { return _cutCount >= _cutsToComplete; }
    Event<>& onChanged() override { return _onChanged; }

    void Save(SaveData& data) override { data.SetInt("cutCount", _cutCount); }
    // The distance sawn since the last cut isn't saved, so a cut that was only begun starts again.
    void Load(const SaveData& data) override
    {
        _cutCount = data.GetInt("cutCount");
        _sawhorseCharacter->SetLogState(_cutCount);
    }

    Routine ManualAwake() override
    {
        _sawMovementNotifier->onMoved.Add(this, &SawSpotController::OnSawMoved);
        _grabSpot->OnInteractGrab.Add(this, &SawSpotController::OnGrab);
        _grabSpot->OnInteractRelease.Add(this, &SawSpotController::OnRelease);
        // Asked only here. If the requirements change later, the figure follows at the next awake.
        _sawhorseCharacter->SetPappaEnabled(IsAllSatisfied(_talloweeFatherShowRequirements));
        // The save holds the count but no lock, so the lock is made again from the count.
        if (isSatisfied())
            _grabSpot->Lock();
        co_return;
    }

    // ---- The hero, and who stands for him ----

    void OnGrab(IInteractor&)
    {
        if (_skinChanger)
            _skinChanger->UpdateDeluxeSkin();
        Start(BeginSawing());
    }

    // The figures saw for a frame before the hero vanishes. He may let go in that frame, so he is
    // asked for only afterwards, and nobody is hidden if he is gone.
    Routine BeginSawing()
    {
        _sawhorseCharacter->SetSawing(true);
        co_await NextFrame{};
        if (IInteractor* hero = _grabSpot->curentInteractor())
            SetVisible(*hero, false);
    }

    /// However it ended: nobody stays invisible.
    void OnRelease(IInteractor& hero)
    {
        SetVisible(hero, true);
        if (_sawhorseCharacter && _sawhorseCharacter->isActiveAndEnabled())
            _sawhorseCharacter->SetSawing(false);
    }

    static void SetVisible(IInteractor& hero, bool isVisible)
    {
        if (hero.Anim())
            hero.Anim()->SetVisible(isVisible);
    }

    // ---- Cuts ----

    void OnSawMoved(float distance)
    {
        _sawMovedDistance += distance;
        if (_sawDustParticles)
            _sawDustParticles->Emit(1);
        // Comes before the cut is counted, so the share can pass 1: 10.5 moved at 10 for each cut
        // gives 1.05.
        _sawhorseCharacter->SetSawState(_sawMovedDistance / _sawDistancePerCut,
                                        _sawMovementNotifier->positionT());
        if (_sawMovedDistance >= _sawDistancePerCut)
            CompleteCut();
    }

    void CompleteCut()
    {
        // The saw may still move until Finish has released it. Without this the count would go on
        // and Finish would start again.
        if (isSatisfied())
            return;
        _sawhorseCharacter->TriggerBreak(++_cutCount);
        // What was sawn too far is dropped, and one movement makes one cut at most, even if it is
        // 25 long.
        _sawMovedDistance = 0;
        // Raised at each cut, after the count has grown, so listeners that ask isSatisfied get the
        // new answer.
        _onChanged();
        if (!isSatisfied())
            return;
        _grabSpot->Lock();
        _grabSpot->SetPosition(1);
        Start(Finish());
    }

    Routine Finish()
    {
        co_await NextFrame{};
        co_await NextFrame{};
        _sawhorseCharacter->SetSawing(false);
        co_await NextFrame{};
        co_await NextFrame{};
        IInteractor* hero = _grabSpot->curentInteractor();
        // If he let go during these frames, OnRelease has shown him already.
        if (!hero)
            co_return;
        SetVisible(*hero, true);
        co_await NextFrame{};
        _grabSpot->ForceRelease();
    }

    Ref<MoveDistanceNotifier> _sawMovementNotifier;
    // Must be above zero, as the moved distance is divided by it.
    float _sawDistancePerCut = 10;
    int _cutsToComplete = 4;
    Ref<SawhorseCharacterAnimation> _sawhorseCharacter;
    Ref<GrabMover> _grabSpot;
    Ref<ParticleSystem> _sawDustParticles;
    std::vector<Ref<IInteractionRequirement>> _talloweeFatherShowRequirements;
    Ref<OrvanelSkinChanger> _skinChanger;

    float _sawMovedDistance = 0; // since the last cut
    int _cutCount = 0;
    Event<> _onChanged;
};

COMPONENT(SawSpotController)
    .base<Saver>()
    .needs("sawMovementNotifier", &SawSpotController::_sawMovementNotifier)
    .field("sawDistancePerCut", &SawSpotController::_sawDistancePerCut)
    .field("cutsToComplete", &SawSpotController::_cutsToComplete)
    .needs("sawhorseCharacter", &SawSpotController::_sawhorseCharacter)
    .needs("grabSpot", &SawSpotController::_grabSpot)
    .field("sawDustParticles", &SawSpotController::_sawDustParticles)
    .field("talloweeFatherShowRequirements", &SawSpotController::_talloweeFatherShowRequirements)
    .field("skinChanger", &SawSpotController::_skinChanger);
