/*
 * Runs a park in stages: each sends guards out of a door, lets a ghost appear, and ends when all
 * of those guards have reached their final state. _stage drives it, from -1 before the first to
 * one past the last, where the park is completed. SetStage clears what was going on and begins a
 * stage, and OnUpdate moves on to the next. When the hero leaves or the park is reset, the guards
 * go home but _stage stays, so he resumes at the same stage from its beginning. Delayed ghost
 * steps are tweens on the manager, which lets EnableGhost cancel them together.
 */
#include "ai/minds/AIController.h"
#include "characters/guards/ParkGuardNewAI.h"
#include "core/contracts/Requirements.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/ParkMessages.h"
#include "core/save/Guid.h"
#include "engine/animation/AnimationNames.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/run/RoutineSlot.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "figures/drivers/GhostCharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/navigation/PatrollNodeGraph.h"
#include "movement/navigation/PatrollNodeGraphFollowController.h"
#include "scripting/ElementReferences.h"

#include <algorithm>

// A park that is completed by fright. In each stage guards come out of a door and walk about, until a ghost has scared
// all of them; it grows by that. Code never asks for these components, so they have no header.

/// On each guard there.
struct GhostParkGuard : Component {
    /// He has had enough.
    bool isFinished() const { return _guard->ai()->curentState() == _finalState; }

    void ComeOut(Vector3 position, PatrollNodeGraph* graph)
    {
        object().SetActive(true);
        _patrollPath->SetGraph(graph);
        _guard->ResetGuard(); // which takes him home
        CharacterMoverNavmesh& mover = *_guard->mover();
        mover.SetPosition(position, mover.rotation(), true);
    }

    void GoHome()
    {
        // The reset must also bring him out of _finalState: OnUpdate asks the guards of a new
        // stage before they have come out, and would end it at once if they still counted as
        // finished.
        _guard->ResetGuard();
        object().SetActive(false);
    }

    Ref<ParkGuardNewAI> _guard;
    Ref<PatrollNodeGraphFollowController> _patrollPath;
    Ref<AIState> _finalState;
};

COMPONENT(GhostParkGuard)
    .needs("guard", &GhostParkGuard::_guard)
    .needs("patrollPath", &GhostParkGuard::_patrollPath)
    .needs("finalState", &GhostParkGuard::_finalState);

/// As a condition it holds once the first stage has begun.
struct GhostParkStateManager : Saver, IInteractionRequirement, IOrvanelBehaviour {
    struct StageElement {
        int guardCount = 1; // at most all that there are
        Ref<SceneObject> ghostPosition;
        Ref<SceneObject> scareZone;
        Ref<PatrollNodeGraph> patrollGraph; // where the guards walk
        GhostSize ghostSize = GhostSize::Small;
    };

    bool isSatisfied() const override { return _stage >= 0; }

    Routine ManualAwake() override
    {
        Object* park = ObjectOf(_park.get());
        // Park passes itself along when it dispatches these two, so they can be bound to one park.
        // It sends NParkReset without that, which is why OnParkReset compares the park itself.
        Messenger::AddListener<NParkPlayerEnter, &GhostParkStateManager::OnPlayerEnterPark>(this, park);
        Messenger::AddListener<NParkPlayerExit, &GhostParkStateManager::OnPlayerExitPark>(this, park);
        Messenger::AddPersistentListener<NParkReset, &GhostParkStateManager::OnParkReset>(this);
        for (const auto& each : _requirements)
            if (each)
                each->onChanged().Add(this, &GhostParkStateManager::OnRequirementChanged);
        ResetGhostSize();
        co_return;
    }

    // ---- The hero ----

    void OnPlayerEnterPark()
    {
        _playerInPark = true;
        OnRequirementChanged();
    }

    void OnPlayerExitPark()
    {
        _playerInPark = false;
        if (_stage >= 0)
            ResetPark();
    }

    void OnParkReset(NParkReset& message)
    {
        if (message.park != _park || _stage < 0)
            return;
        ResetPark();
        OnRequirementChanged();
    }

    void OnRequirementChanged()
    {
        // The first time -1 becomes 0. Later the number stays and that stage starts over, for
        // instance stage 2 when he comes back after leaving in it.
        if (_playerInPark && IsAllSatisfied(_requirements))
            SetStage(std::max(_stage, 0), false);
    }

    // ---- Stages ----

    /// None before the first and after the last.
    const StageElement* currentStage() const
    {
        return _stage >= 0 && _stage < int(_stageElements.size()) ? &_stageElements[size_t(_stage)] : nullptr;
    }

    std::vector<Ref<GhostParkGuard>> GuardsOfStage() const
    {
        // Needs a current stage. With three guards, a guardCount of 5 gives three and one of -1
        // gives none; a stage without guards is over at the next update.
        size_t count = size_t(std::clamp(currentStage()->guardCount, 0, int(_guards.size())));
        return {_guards.begin(), _guards.begin() + std::ptrdiff_t(count)};
    }

    void SetStage(int stage, bool didScare)
    {
        // Set first, because currentStage below must already mean the new stage.
        _stage = stage;
        SendGuardsHome();
        if (!currentStage()) {
            _isComplete = true;
            TriggerScale();
            return After(_ghostScaleDuration + _bufferTime, [this] { _park->SetComplete(); });
        }
        _spawnRoutine.Start(this, SpawnPoliceRoutine());
        // Runs beside the guards' routine from the start of the stage. With the default 2.5
        // seconds the ghost comes after the guard of second 2 and before the one of second 3.
        _ghostAppearTimer = _ghostAppearTime;
        for (const StageElement& each : _stageElements)
            if (each.scareZone)
                each.scareZone->SetActive(false);
        DisableGhost(didScare);
    }

    void OnUpdate() override
    {
        if (!_playerInPark || !currentStage() || _isComplete)
            return;
        // Calls EnableGhost in the one frame that takes the timer from above zero to zero or
        // below; after that the first test fails until SetStage winds it up again.
        if (_ghostAppearTimer > 0 && (_ghostAppearTimer -= Time::delta()) <= 0)
            EnableGhost();
        auto guards = GuardsOfStage();
        if (std::all_of(guards.begin(), guards.end(),
                        [](const auto& each) { return each && each->isFinished(); }))
            SetStage(_stage + 1, true);
    }

    /// Nothing of the running stage is left. It begins anew when he comes back.
    void ResetPark()
    {
        SendGuardsHome();
        ResetGhostSize();
        if (_scaleElementReference)
            _scaleElementReference->SetValue(Math::zero, false, true, true);
    }

    // ---- The guards ----

    /// One after another, in a second each.
    Routine SpawnPoliceRoutine()
    {
        SetDoor(true);
        // GuardsOfStage returns a copy that the loop keeps alive across the waits. An empty entry
        // still costs its second.
        for (const Ref<GhostParkGuard>& guard : GuardsOfStage()) {
            co_await Seconds{1};
            if (!guard)
                continue;
            // Read after a wait, yet still the stage this routine was started for: SetStage stops
            // the routine in the same call that changes the number.
            guard->ComeOut(_guardSpawnPosition->transform().position(), currentStage()->patrollGraph);
            if (_doorAnimator && !_spawAnimTrigger.empty())
                _doorAnimator->SetTrigger(_spawAnimTrigger);
        }
        SetDoor(false);
    }

    void SendGuardsHome()
    {
        // Stopped first, or it could bring out another guard after all have been sent home. It
        // then can't close the door itself, so that is done here.
        _spawnRoutine.Stop();
        SetDoor(false);
        // All of them, not GuardsOfStage: SetStage has already moved the number, and the new stage
        // may use fewer guards than the one that ended.
        for (const Ref<GhostParkGuard>& guard : _guards)
            if (guard)
                guard->GoHome();
    }

    void SetDoor(bool isSpawning)
    {
        if (_doorAnimator && !_isSpawningAnimBool.empty())
            _doorAnimator->SetBool(_isSpawningAnimBool, isSpawning);
    }

    // ---- The ghost ----

    void EnableGhost()
    {
        // With the defaults a grown ghost is gone after 0.6 + 0.4 + 1.1 = 2.1 seconds, before the
        // timer's 2.5. With a shorter _ghostAppearTime the old calls would hide the new ghost if
        // they weren't cancelled here.
        Tween::KillAll(this); // it may still be dissolving elsewhere
        _ghostVisuals->SetActive(true);
        ResetGhostSize(); // nobody may have seen it grow, or not to its end
        const StageElement& stage = *currentStage();
        if (stage.ghostPosition)
            _ghost->transform().SetPosition(stage.ghostPosition->transform().position());
        _ghost->SetActive(true);
        Puff();
        if (stage.scareZone)
            stage.scareZone->SetActive(true);
    }

    /// After a good fright it grows first.
    void DisableGhost(bool didScare)
    {
        if (!didScare)
            return GhostDissolve();
        TriggerScale();
        After(_ghostScaleDuration + _bufferTime, [this] { GhostDissolve(); });
    }

    void GhostDissolve()
    {
        Puff();
        _ghostVisuals->SetActive(false);
        // The object stays active for 1.1 seconds with its visuals hidden. Then it is switched off
        // itself, and the visuals are switched on again for the next time.
        After(1.1f, [this] {
            _ghost->SetActive(false);
            _ghostVisuals->SetActive(true);
        });
    }

    void ResetGhostSize()
    {
        if (const StageElement* stage = currentStage())
            _anim->SetGhostGrowth(stage->ghostSize);
    }

    void TriggerScale() { _anim->StartGrowAnimation(); }

    void Puff()
    {
        if (_particles)
            _particles->Emit(10);
    }

    template <class F>
    void After(float seconds, F action)
    {
        // Real time, so the steps go on when the game's time is slowed or stopped. `this` is the
        // key by which EnableGhost cancels them.
        Tween::Call(this, seconds, std::move(action)).SetRealTime();
    }

    void Save(SaveData& data) override { data.SetInt("Stage", _stage); }
    // A save without a stage gives -1. Only the number comes back; the guards and the ghost wait
    // until the hero enters.
    void Load(const SaveData& data) override { _stage = data.GetInt("Stage", -1); }

    Ref<IPark> _park;
    Ref<SceneObject> _ghost;
    Ref<SceneObject> _guardSpawnPosition; // the door
    Ref<SceneObject> _ghostVisuals;       // what is seen of it; hidden while it dissolves
    Ref<GhostCharacterAnimation> _anim;
    std::vector<StageElement> _stageElements;
    std::vector<Ref<GhostParkGuard>> _guards; // in the order in which they come
    Ref<Animator> _doorAnimator;
    AnimationParameter _isSpawningAnimBool; // true while guards come out
    AnimationParameter _spawAnimTrigger;    // for each of them
    float _ghostAppearTime = 2.5f;          // seconds after the guards
    std::vector<Ref<INotifyingInteractionRequirement>> _requirements;
    Ref<ScaleElementReference> _scaleElementReference;
    float _ghostScaleDuration = 0.6f;
    Ref<ParticleSystem> _particles;
    float _bufferTime = 0.4f; // after it has grown

    int _stage = -1; // none has begun yet; behind the last when all are done
    float _ghostAppearTimer = 0;
    bool _isComplete = false;
    bool _playerInPark = false;
    RoutineSlot _spawnRoutine;
};

RECORD(GhostParkStateManager::StageElement)
    .field("guardCount", &GhostParkStateManager::StageElement::guardCount)
    .field("ghostPosition", &GhostParkStateManager::StageElement::ghostPosition)
    .field("scareZone", &GhostParkStateManager::StageElement::scareZone)
    .field("patrollGraph", &GhostParkStateManager::StageElement::patrollGraph)
    .field("ghostSize", &GhostParkStateManager::StageElement::ghostSize);
COMPONENT(GhostParkStateManager)
    .base<Saver>()
    .needs("park", &GhostParkStateManager::_park)
    .needs("ghost", &GhostParkStateManager::_ghost)
    .needs("guardSpawnPosition", &GhostParkStateManager::_guardSpawnPosition)
    .needs("ghostVisuals", &GhostParkStateManager::_ghostVisuals)
    .needs("anim", &GhostParkStateManager::_anim)
    .field("stageElements", &GhostParkStateManager::_stageElements)
    .field("guards", &GhostParkStateManager::_guards)
    .field("doorAnimator", &GhostParkStateManager::_doorAnimator)
    .field("isSpawningAnimBool", &GhostParkStateManager::_isSpawningAnimBool)
    .field("spawAnimTrigger", &GhostParkStateManager::_spawAnimTrigger)
    .field("ghostAppearTime", &GhostParkStateManager::_ghostAppearTime)
    .field("requirements", &GhostParkStateManager::_requirements)
    .field("scaleElementReference", &GhostParkStateManager::_scaleElementReference)
    .field("ghostScaleDuration", &GhostParkStateManager::_ghostScaleDuration)
    .field("particles", &GhostParkStateManager::_particles)
    .field("bufferTime", &GhostParkStateManager::_bufferTime)
    .call("TriggerScale", &GhostParkStateManager::TriggerScale);
