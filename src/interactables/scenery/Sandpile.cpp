/*
 * Wears a pile of sand away as a tune makes progress, and remembers when it is gone. Progress
 * events throw up grains and smoke, and completion sets the saved flag, opens the way and uncovers
 * the pickup. After a load OnLoaded restores the finished look without the show, and ManualAwake
 * relies on the flag being loaded by then.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "tunes/TuneContracts.h"

/// Worn away by the drum until what lies under it is free. Code never asks for it, so it has no header.
struct Sandpile : Saver, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        // A finished pile needs no listeners, and its pickup mustn't be hidden again: OnLoaded
        // doesn't switch it on.
        if (_isComplete)
            co_return;
        if (_impactProgress) {
            _impactProgress->OnComplete().Add(this, &Sandpile::Disappear);
            _impactProgress->OnProgressChanged().Add(this, &Sandpile::OnImpactProgress);
        }
        if (_pickupContainer)
            _pickupContainer->SetActive(false);
    }

    void OnImpactProgress(float, float delta)
    {
        // Progress that falls back or stands still throws up no sand.
        if (delta <= 0)
            return;
        _sandAnimator->SetTrigger("impact");
        // A delta of 0.6 gives 3, so 6 grains of sand and 3 puffs of smoke. A delta of 0.05 rounds
        // to 0 but still shows 1; from 3 upwards it stays at 15.
        int grains = std::clamp(Math::Round(delta * 5), 1, 15);
        Emit(2 * grains, grains);
    }

    void Disappear()
    {
        _isComplete = true;
        _sandAnimator->SetTrigger("disappear");
        Emit(10, 10);
        if (_sandColliders)
            _sandColliders->SetActive(false);
        if (_pickupContainer)
            _pickupContainer->SetActive(true);
    }

    void Emit(int sand, int smoke)
    {
        if (_smokeParticles)
            _smokeParticles->Emit(smoke);
        if (_sandParticles)
            _sandParticles->Emit(sand);
    }

    void OnLoaded() override
    {
        if (!_isComplete)
            return;
        if (_sandColliders)
            _sandColliders->SetActive(false);
        _sandAnimator->SetTrigger("disappearInstant");
        if (_tuneTargetGO)
            _tuneTargetGO->SetActive(false);
    }

    Ref<ITuneProgressEffect> _impactProgress;
    Ref<Animator> _sandAnimator;
    Ref<ParticleSystem> _sandParticles;
    Ref<ParticleSystem> _smokeParticles;
    Ref<SceneObject> _sandColliders;
    Ref<SceneObject> _pickupContainer; // what lies under it
    Ref<SceneObject> _tuneTargetGO;
    bool _isComplete = false;
};

COMPONENT(Sandpile)
    .base<Saver>()
    .field("impactProgress", &Sandpile::_impactProgress)
    .needs("sandAnimator", &Sandpile::_sandAnimator)
    .field("sandParticles", &Sandpile::_sandParticles)
    .field("smokeParticles", &Sandpile::_smokeParticles)
    .field("sandColliders", &Sandpile::_sandColliders)
    .field("pickupContainer", &Sandpile::_pickupContainer)
    .field("tuneTargetGO", &Sandpile::_tuneTargetGO)
    .saved("complete", &Sandpile::_isComplete);
