#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/tween/TweenSlot.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/interaction/InteractionContracts.h"

class Animator;
class ParticleSystem;
class Renderer;
class SoundEventEmitter;

/// A small fire that keeps the Skarrow off whoever is near it. It is complete while it burns.
class FireSpot : public ComponentSetTrigger<CharacterMoverNavmesh>,
                 public ISaveable,
                 public IOrvanelBehaviour,
                 public ICompleteStateProvider,
                 public IHighlightable {
public:
    /// Not while somebody stands in it. One that burns doesn't flare up again.
    void Light(bool isAnimating);
    void Extinguish();
    bool isLitt() const { return _isLit; }

    bool isComplete() const override { return _isInitialized && _isLit; }
    Event<>& OnComplete() override { return _onComplete; }
    Event<>& OnCompleteChanged() override { return _onCompleteChanged; }
    SceneObject& sceneObject() override { return object(); }

    std::string identifier() const override { return GuidOf(object()); }
    void Save(SaveData& data) override { data.SetBool("isLitt", _isInitialized ? _isLit : _startLit); }
    void Load(const SaveData& data) override { _startLit = data.GetBool("isLitt", _startLit); }

    Routine ManualStart() override;
    void OnEnable() override;

private:
    friend struct Description<FireSpot>;

    void Burn(bool isAnimating);
    void Show(float share);
    void GrowTo(float share, float duration);
    void ShowDissolve();

    bool _startLit = true;
    Ref<Animator> _fireAnimator;
    Ref<SceneObject> _colliders; // there while it burns
    Ref<ParticleSystem> _smokeParticles;
    Ref<ParticleSystem> _extinguishParticles;
    Ref<SoundEventEmitter> _fireLoopSound;
    std::vector<Ref<Renderer>> _fireRenderers;

    bool _isLit = false;
    bool _isInitialized = false;
    float _dissolveValue = 0; // the share of the flames that is seen
    TweenSlot _growing;
    Event<> _onComplete;
    Event<> _onCompleteChanged;
};
