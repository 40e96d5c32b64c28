/*
 * Fills a jar drop by drop from a dripping source and shows its level by a sprite. A source's
 * timer starts a fall of one second, at whose end a jar in the trigger gets the water or the
 * puddle splashes. AddWater() passes the new level on through the progress event, which the visual
 * component listens to, and a full jar switches from being picked up to being collected.
 */
#include "interactables/puzzles/WaterJar.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/save/Guid.h"
#include "core/spawn/SpawnManager.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "interactables/collectables/Collectable.h"
#include "interactables/pickups/Pickupable.h"

COMPONENT(WaterJar)
    .field("capacity", &WaterJar::_capacity)
    .needs("pickupable", &WaterJar::_pickupable)
    .needs("collectable", &WaterJar::_collectable)
    .saved("FillAmount", &WaterJar::_fillAmount);
COMPONENT(WaterSource)
    .field("splashAnimator", &WaterSource::_splashAnimator)
    .field("dripDellay", &WaterSource::_dripDellay)
    .field("remainingCollectings", &WaterSource::_remainingCollectings)
    .field("dripParticles", &WaterSource::_dripParticles)
    .field("puddleShape", &WaterSource::_puddleShape)
    .field("dripSound", &WaterSource::_dripSound)
    .field("splashSound", &WaterSource::_splashSound)
    .saved("RemainingCollectings", &WaterSource::_remainingCollectings);
COMPONENT(WaterJarVisualProgress)
    .needs("progressProvider", &WaterJarVisualProgress::_progressProvider)
    .needs("spriteRenderer", &WaterJarVisualProgress::_spriteRenderer)
    .field("spriteStates", &WaterJarVisualProgress::_spriteStates)
    .field("pickupable", &WaterJarVisualProgress::_pickupable);

// ---- The jar ----

std::string WaterJar::identifier() const
{
    return GuidOf(object());
}

float WaterJar::progress() const
{
    // A capacity of zero or less counts as full, which agrees with UpdatePickupStatus() and avoids
    // dividing by zero.
    return _capacity > 0 ? Math::Clamp01(float(_fillAmount) / float(_capacity)) : 1;
}

Routine WaterJar::ManualAwake()
{
    _collectable->OnCollected.Add(this, &WaterJar::OnCollected);
    _oldProgress = progress();
    UpdatePickupStatus();
    co_return;
}

void WaterJar::AddWater()
{
    // Read before the amount goes up, as UpdatePickupStatus() reports the difference: from 2 to 3
    // of 5 it tells 0.6 and a change of 0.2.
    _oldProgress = progress();
    ++_fillAmount;
    UpdatePickupStatus();
}

void WaterJar::OnLoaded()
{
    UpdatePickupStatus();
}

void WaterJar::UpdatePickupStatus()
{
    bool isFull = _fillAmount >= _capacity;
    if (_pickupable)
        _pickupable->SetInteractable(!isFull);
    if (_collectable)
        _collectable->SetInteractable(isFull);
    _onProgressChanged(progress(), progress() - _oldProgress);
}

/// Else it would stand there again after a load.
void WaterJar::OnCollected()
{
    if (_pickupable)
        SpawnManager::Despawn(*_pickupable);
}

// ---- Where water drips ----

std::string WaterSource::identifier() const
{
    return GuidOf(object());
}

void WaterSource::OnLoaded()
{
    if (_remainingCollectings <= 0 && _puddleShape)
        _puddleShape->SetActive(false);
}

void WaterSource::OnUpdate()
{
    if (_remainingCollectings <= 0)
        return;
    _timer -= Time::delta();
    if (_timer > 0)
        return;
    // Added rather than set, so that the overshoot carries over: at -0.02 with a delay of 5 the
    // next drop comes after 4.98 seconds.
    _timer += _dripDellay;
    Drip();
}

void WaterSource::Drip()
{
    if (_dripParticles)
        _dripParticles->Emit(1);
    AudioUtils::PlaySound(_dripSound);
    Start(Fall());
}

Routine WaterSource::Fall()
{
    co_await Seconds{1};
    AudioUtils::PlaySound(_splashSound);
    if (_puddleShape)
        Tween::KillAll(_puddleShape->transform());
    // Looked up on landing, not when the drop let go, so a jar put under it during that second
    // still catches it.
    WaterJar* jar = JarBelow();
    if (!jar) {
        Splash();
        co_return;
    }
    jar->AddWater();
    // A drop that was in the air when the count ran out still fills the jar, but mustn't take the
    // count below zero: isSatisfied() asks for exactly 0.
    if (_remainingCollectings <= 0)
        co_return;
    if (_puddleShape)
        Tween::Scale(_puddleShape->transform(), 0, 0.55f)
            .SetEase(Ease::InSine)
            .OnComplete(_puddleShape.get(), [puddle = _puddleShape] { puddle->SetActive(false); });
    // Lowered before the event, so that listeners asking isSatisfied() get the new answer.
    --_remainingCollectings;
    _onChanged();
}

void WaterSource::Splash()
{
    if (_splashAnimator)
        _splashAnimator->SetTrigger("splash");
    if (_puddleShape)
        Tween::PunchScale(_puddleShape->transform(), {0.1f, 0.1f, 0}, 0.2f, 1, 0);
}

/// One that was just taken away may still be in the set.
WaterJar* WaterSource::JarBelow() const
{
    for (WaterJar* jar : elements())
        if (jar->object().activeInHierarchy())
            return jar;
    return nullptr;
}

// ---- How full it looks ----

Routine WaterJarVisualProgress::ManualAwake()
{
    _progressProvider->OnProgressChanged().Add(this, &WaterJarVisualProgress::OnProgressChanged);
    // The jar may have told its level before this was listening, so the first look is fetched
    // here.
    OnProgressChanged(_progressProvider->progress(), 0);
    co_return;
}

void WaterJarVisualProgress::OnProgressChanged(float progress, float)
{
    if (_spriteStates.empty())
        return;
    auto last = _spriteStates.size() - 1;
    // Six sprites make last 5: at 0.6 this is 0.61 * 5 = 3.05, so sprite 3. The added 0.01 keeps
    // rounding errors from dropping to the sprite below, and the min keeps a long list in range:
    // with 101 sprites a full jar would give about 101, beyond the last index 100.
    Sprite* look = _spriteStates[std::min(size_t((progress + 0.01f) * float(last)), last)];
    _spriteRenderer->sprite = look;
    if (_pickupable)
        _pickupable->SetCarrySprite(look);
}
