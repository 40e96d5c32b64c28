/*
 * Gives animators that would otherwise run alike a value of their own. Four of the components
 * write a random parameter, which the animator's states can then use, and the last restarts the
 * current state at a random place. The choice is made once, in OnStart, and is not repeated later.
 * Without an animator they do nothing.
 */
#include "engine/animation/AnimationNames.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"

// What keeps many of a kind from moving as one. Each of these chooses something for the animator beside it at its
// start. Nobody asks for them, so they have no header.

struct AnimationRandomInt : Component {
    void OnStart() override
    {
        // The whole-number range leaves out its upper end, hence the 1: from 0 to 1 it is called
        // with 0 and 2 and gives 0 or 1.
        if (auto* animator = Get<Animator>())
            animator->SetInteger(_parameterName, Random::Range(_minValue, _maxValue + 1));
    }

    int _minValue = 0;
    int _maxValue = 1; // can be chosen too
    AnimationParameter _parameterName = "RandomIntValue";
};

COMPONENT(AnimationRandomInt)
    .field("minValue", &AnimationRandomInt::_minValue)
    .field("maxValue", &AnimationRandomInt::_maxValue)
    .field("parameterName", &AnimationRandomInt::_parameterName);

struct AnimationRandomBool : Component {
    void OnStart() override
    {
        // A chance of 0.25 is true for about a quarter of the values; at 0 no value lies below it,
        // so the result is false.
        if (auto* animator = Get<Animator>())
            animator->SetBool(_parameterName, Random::Value() < _chanceOfTrue);
    }

    float _chanceOfTrue = 0.5f;
    AnimationParameter _parameterName = "RandomBoolValue";
};

COMPONENT(AnimationRandomBool)
    .field("chanceOfTrue", &AnimationRandomBool::_chanceOfTrue)
    .field("parameterName", &AnimationRandomBool::_parameterName);

struct AnimationRandomFloat : Component {
    void OnStart() override
    {
        if (auto* animator = Get<Animator>())
            animator->SetFloat(_parameterName, Random::Range(_minValue, _maxValue));
    }

    float _minValue = 0;
    float _maxValue = 1;
    AnimationParameter _parameterName = "RandomFloatValue";
};

COMPONENT(AnimationRandomFloat)
    .field("minValue", &AnimationRandomFloat::_minValue)
    .field("maxValue", &AnimationRandomFloat::_maxValue)
    .field("parameterName", &AnimationRandomFloat::_parameterName);

/// For states that say `"speedBy": "RandomSpeed"`.
struct AnimationRandomStartSpeed : Component {
    void OnStart() override
    {
        // The spread is not scaled by the median: 10 gives 0.1, so a median of 1 yields 0.9 to 1.1
        // and a median of 2 yields 1.9 to 2.1. A spread above the median lets the speed fall below
        // zero.
        float spread = _randomnessPercentage * 0.01f;
        if (auto* animator = Get<Animator>())
            animator->SetFloat(_parameterName, Random::Range(_medianSpeed - spread, _medianSpeed + spread));
    }

    float _medianSpeed = 1;
    float _randomnessPercentage = 10; // of a speed of 1
    AnimationParameter _parameterName = "RandomSpeed";
};

COMPONENT(AnimationRandomStartSpeed)
    .field("medianSpeed", &AnimationRandomStartSpeed::_medianSpeed)
    .field("randomnessPercentage", &AnimationRandomStartSpeed::_randomnessPercentage)
    .field("parameterName", &AnimationRandomStartSpeed::_parameterName);

/// Begins somewhere in the clip.
struct AnimationRandomStartTime : Component {
    void OnStart() override
    {
        // Plays the state the layer is already in, so only the place within it changes. It has to
        // run once that layer has a current state.
        if (auto* animator = Get<Animator>())
            animator->Play(animator->current(_layerIndex).hash, _layerIndex, Random::Value());
    }

    int _layerIndex = 0;
};

COMPONENT(AnimationRandomStartTime).field("layerIndex", &AnimationRandomStartTime::_layerIndex);
