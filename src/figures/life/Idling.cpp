#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "engine/run/RoutineSlot.h"
#include "figures/BaseCharacterAnimation.h"

// What moves now and then, by chance. Nobody asks for these components, so they have no header.

static Seconds Pick(Vector2 range)
{
    return {Random::Range(range.x, range.y)};
}

/// A character's small habits: a yawn, a look around.
struct TimedAnimationTrigger : Component {
    void OnEnable() override { _repeating.Start(this, Repeat()); } // also after it was away

    Routine Repeat()
    {
        while (true) {
            co_await Pick(_timings);
            if (_anim)
                _anim->SetTrigger(_triggerName);
        }
    }

    Ref<BaseCharacterAnimation> _anim;
    AnimationParameter _triggerName = "trigger";
    Vector2 _timings{1.5f, 15}; // least and most seconds between them
    RoutineSlot _repeating;
};

COMPONENT(TimedAnimationTrigger)
    .needs("anim", &TimedAnimationTrigger::_anim)
    .field("triggerName", &TimedAnimationTrigger::_triggerName)
    .field("timings", &TimedAnimationTrigger::_timings);

/// A bush that wiggles while something to find is still in it.
struct InspirationBushWiggle : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        if (!object().activeInHierarchy() || !_agentSpawner)
            co_return;
        _agentSpawner->onChanged().Add(this, &InspirationBushWiggle::OnChanged);
        _isStarted = true;
        OnChanged();
    }

    void OnEnable() override
    {
        if (_isStarted) // it was away
            OnChanged();
    }

    void OnChanged()
    {
        _enabled = !_agentSpawner->isSatisfied();
        ShowParticle(_enabled);
        StopRoutines();
        if (_enabled)
            Start(Wiggle());
    }

    Routine Wiggle()
    {
        while (true) {
            co_await Pick(_interval);
            if (_anim)
                _anim->SetTrigger(_triggerName);
        }
    }

    void ShowParticle(bool isShown)
    {
        if (_inspirationParticle)
            _inspirationParticle->SetActive(isShown);
    }

    Ref<Animator> _anim;
    AnimationParameter _triggerName = "trigger";
    Vector2 _interval{3, 10};                            // least and most seconds between them
    Ref<INotifyingInteractionRequirement> _agentSpawner; // satisfied once it has been found
    Ref<SceneObject> _inspirationParticle;
    bool _enabled = true;
    bool _isStarted = false;
};

COMPONENT(InspirationBushWiggle)
    .needs("anim", &InspirationBushWiggle::_anim)
    .field("triggerName", &InspirationBushWiggle::_triggerName)
    .field("interval", &InspirationBushWiggle::_interval)
    .needs("agentSpawner", &InspirationBushWiggle::_agentSpawner)
    .field("inspirationParticle", &InspirationBushWiggle::_inspirationParticle);
