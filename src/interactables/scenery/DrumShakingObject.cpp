/*
 * Shakes a tree with each drum beat and drops what hangs in it once the drum effect completes. The
 * tree plays animations on the effect's events and tells onComplete, to which hanging objects
 * subscribe at their start; each falls only if it was marked ready by then. Where the tree was
 * already complete in a saved game, they read isComplete() instead, as the tree no longer listens
 * to the effect.
 */
#include "interactables/scenery/DrumShakingObject.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "tunes/ImpactTuneEffect.h"

// ---- The tree ----

COMPONENT(DrumShakingObject)
    .base<Saver>()
    .needs("anim", &DrumShakingObject::_anim)
    .field("leafParticles", &DrumShakingObject::_leafParticles)
    .needs("drumEffect", &DrumShakingObject::_drumEffect)
    .field("triggerChangeAppearance", &DrumShakingObject::_triggerChangeAppearance)
    .field("resetToCompleteAnimTrigger", &DrumShakingObject::_resetToCompleteAnimTrigger)
    .saved("complete", &DrumShakingObject::_isComplete);

Routine DrumShakingObject::ManualStart()
{
    // Without the subscriptions below, a finished tree neither shakes to the drum nor announces
    // its completion again.
    if (_isComplete)
        co_return;
    _drumEffect->OnComplete().Add(this, &DrumShakingObject::OnDrumComplete);
    _drumEffect->OnTriggerTuneImpact().Add(this, [this](Tune, int, TuneImpactEmitter&) { ShakeObject(); });
}

void DrumShakingObject::ShakeObject()
{
    constexpr int leaves = 10;
    if (_leafParticles)
        _leafParticles->Emit(leaves);
    _anim->SetTrigger("shakeTree");
}

void DrumShakingObject::OnDrumComplete()
{
    onComplete();
    _isComplete = true;
    if (_triggerChangeAppearance)
        _anim->SetTrigger("transformTree");
}

void DrumShakingObject::OnLoaded()
{
    if (!_isComplete)
        return;
    _anim->SetTrigger(_resetToCompleteAnimTrigger);
    _drumEffect->SetReacting(false);
}

// ---- What hangs in it ----

/// A fruit or a nest that drops when its tree has been shaken enough, unless it wasn't ripe then.
struct FallByShake : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        // Or-ed in, so that a SetReadyToFall() called before the start isn't lost.
        _isReadyToFall |= _setReadyToFall;
        if (!_rb)
            _rb = Get<RigidBody>();
        if (_fallObject->isComplete()) // it fell before the game was saved
            Fall();
        else
            _fallObject->onComplete.Add(this, &FallByShake::OnTreeComplete);
        co_return;
    }

    void OnTreeComplete()
    {
        // Fall() tests this too, but without the check here an unripe fruit would reset the drum
        // progress though nothing fell.
        if (!_isReadyToFall)
            return;
        Fall();
        if (_resetDrumProgress)
            _fallObject->drumEffect()->ResetProgress();
    }

    void Fall()
    {
        if (!_isReadyToFall)
            return;
        // From here on physics moves it. Without a body the prompt and the collider still change.
        if (_rb) {
            _rb->SetKinematic(false);
            _rb->SetGravity(true);
        }
        if (_prompt)
            _prompt->SetActive(true);
        if (_outerCollider)
            _outerCollider->SetTrigger(false);
    }

    // Only sets the mark: if the tree was completed before, the object keeps hanging until
    // onComplete is told again.
    void SetReadyToFall() { _isReadyToFall = true; }

    Ref<SceneObject> _prompt;
    Ref<SphereCollider> _outerCollider; // solid only once it has fallen
    Ref<DrumShakingObject> _fallObject;
    bool _resetDrumProgress = false; // then the tree can be played to again
    bool _setReadyToFall = false;
    Ref<RigidBody> _rb; // its own unless set

    bool _isReadyToFall = false;
};

COMPONENT(FallByShake)
    .field("prompt", &FallByShake::_prompt)
    .field("outerCollider", &FallByShake::_outerCollider)
    .needs("fallObject", &FallByShake::_fallObject)
    .field("resetDrumProgress", &FallByShake::_resetDrumProgress)
    .field("setReadyToFall", &FallByShake::_setReadyToFall)
    .field("rb", &FallByShake::_rb)
    .call("SetReadyToFall", &FallByShake::SetReadyToFall);
