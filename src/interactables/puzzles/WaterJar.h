#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/ISaveable.h"

class Animator;
class Collectable;
class ParticleSystem;
class Pickupable;
class SoundEventEmitter;
class Sprite;
class SpriteRenderer;

/// Is carried to where water drips. Once it is full, the hero puts what is in it into his bag.
class WaterJar : public Component, public IProgressProvider, public ISaveable, public IOrvanelBehaviour {
public:
    void AddWater();

    float progress() const override;
    Event<float, float>& OnProgressChanged() override { return _onProgressChanged; }

    std::string identifier() const override;
    void Save(SaveData& data) override { data.SetInt("FillAmount", _fillAmount); }
    void Load(const SaveData& data) override;
    Routine ManualAwake() override;

private:
    friend struct Description<WaterJar>;

    void UpdatePickupStatus();
    void OnCollected();

    int _capacity = 5;
    Ref<Pickupable> _pickupable;   // as long as it isn't full
    Ref<Collectable> _collectable; // from then on
    int _fillAmount = 0;
    float _oldProgress = 0;
    Event<float, float> _onProgressChanged;
};

/// Drips. What doesn't fall into a jar splashes into the puddle below. It fills jars only so many times, and is
/// satisfied when it has run dry.
class WaterSource : public ComponentSetTrigger<WaterJar>,
                    public INotifyingInteractionRequirement,
                    public ISaveable {
public:
    void Drip();
    bool isSatisfied() const override { return _remainingCollectings == 0; }
    Event<>& onChanged() override { return _onChanged; }

    std::string identifier() const override;
    void Save(SaveData& data) override { data.SetInt("RemainingCollectings", _remainingCollectings); }
    void Load(const SaveData& data) override;

    void OnUpdate() override;

private:
    friend struct Description<WaterSource>;

    Routine Fall();
    void Splash();
    WaterJar* JarBelow() const;

    Ref<Animator> _splashAnimator; // has "splash"
    float _dripDellay = 5;         // seconds from one drop to the next
    int _remainingCollectings = 0;
    Ref<ParticleSystem> _dripParticles;
    Ref<SceneObject> _puddleShape;
    Ref<SoundEventEmitter> _dripSound;
    Ref<SoundEventEmitter> _splashSound;
    float _timer = 0;
    Event<> _onChanged;
};

/// Shows how full a jar is, also in the hand.
class WaterJarVisualProgress : public Component, public IOrvanelBehaviour {
public:
    Routine ManualAwake() override;

private:
    friend struct Description<WaterJarVisualProgress>;

    void OnProgressChanged(float progress, float delta);

    Ref<IProgressProvider> _progressProvider;
    Ref<SpriteRenderer> _spriteRenderer;
    std::vector<Ref<Sprite>> _spriteStates; // from empty to full
    Ref<Pickupable> _pickupable;
};
