#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/StoryMessages.h"
#include "core/save/Guid.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"
#include "tunes/TuneContracts.h"

// What creatures do once a tune has won them over; which one does, their tune effects say. Code never asks for these
// components, so they have no header.

/// Runs away for good.
struct TuneRunaway : Saver, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _tuneEffect->OnComplete().Add(this, [this] { _mover->SetTarget(Goal(), 0); });
        co_return;
    }

    Vector3 Goal() const { return _runToTarget->transform().position(); }

    void Save(SaveData& data) override
    {
        data.SetBool("Activated", _tuneEffect && _tuneEffect->isComplete());
    }
    void Load(const SaveData& data) override
    {
        if (!data.GetBool("Activated"))
            return;
        _tuneEffect->SetComplete(false, nullptr);
        _mover->SetPosition(Goal(), Math::identity, true);
    }

    Ref<CharacterMover> _mover;
    Ref<ICompletable> _tuneEffect;
    Ref<SceneObject> _runToTarget;
};

COMPONENT(TuneRunaway)
    .base<Saver>()
    .needs("mover", &TuneRunaway::_mover)
    .needs("tuneEffect", &TuneRunaway::_tuneEffect)
    .needs("runToTarget", &TuneRunaway::_runToTarget);

/// Bars a way until it is played to sleep.
struct FlyTrap : Saver, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        if (_tuneSleepReactor && (!_sleepEnabled || _isSleeping))
            _tuneSleepReactor->SetActive(false);
        _tuneEffect->OnTuneComplete().Add(this, [this](ITuneEmitter*) { FallAsleep(); });
        co_return;
    }

    void FallAsleep()
    {
        _anim->SetState("isSleeping", true);
        _isSleeping = true;
        Messenger::Dispatch(NFlyTrapStartSleep{.identifier = identifier()});
        if (_navMeshObstacle)
            _navMeshObstacle->SetEnabled(false);
    }

    void ResetSleep()
    {
        _isSleeping = false;
        _anim->SetState("isSleeping", false);
    }

    void Save(SaveData& data) override { data.SetBool("isSleeping", _isSleeping); }
    void Load(const SaveData& data) override
    {
        if (!data.GetBool("isSleeping"))
            return;
        _anim->SetTrigger("reset");
        FallAsleep();
    }

    Ref<ITuneEffect> _tuneEffect;
    Ref<NavigationObstacle> _navMeshObstacle;
    bool _sleepEnabled = false;
    Ref<SceneObject> _tuneSleepReactor;
    Ref<CharacterAnimation> _anim;
    bool _isSleeping = false;
};

COMPONENT(FlyTrap)
    .base<Saver>()
    .needs("tuneEffect", &FlyTrap::_tuneEffect)
    .field("navMeshObstacle", &FlyTrap::_navMeshObstacle)
    .field("sleepEnabled", &FlyTrap::_sleepEnabled)
    .field("tuneSleepReactor", &FlyTrap::_tuneSleepReactor)
    .needs("anim", &FlyTrap::_anim)
    .call("ResetSleep", &FlyTrap::ResetSleep);

/// Something that one tune lures out and another sends to sleep, in turn.
struct OnProgressActivateObject : Saver, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _sleepReactor->OnComplete().Add(this, [this] { Show(false, *_lureReactor); });
        _lureReactor->OnComplete().Add(this, [this] { Show(true, *_sleepReactor); });
        co_return;
    }

    void Show(bool isShown, ITuneEffect& next)
    {
        if (activateObject)
            activateObject->SetActive(isShown);
        next.ResetProgress(true);
    }

    void Save(SaveData& data) override { data.SetBool("complete", _complete); }
    void Load(const SaveData& data) override
    {
        _complete = data.GetBool("complete");
        _lureReactor->SetReacting(!_complete);
        _sleepReactor->SetReacting(!_complete);
    }

    Ref<ITuneEffect> _lureReactor;
    Ref<ITuneEffect> _sleepReactor;
    Ref<SceneObject> activateObject;
    bool _complete = false; // no tune does anything
};

COMPONENT(OnProgressActivateObject)
    .base<Saver>()
    .needs("lureReactor", &OnProgressActivateObject::_lureReactor)
    .needs("sleepReactor", &OnProgressActivateObject::_sleepReactor)
    .field("activateObject", &OnProgressActivateObject::activateObject)
    .field("complete", &OnProgressActivateObject::_complete);
