#pragma once

#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/event/Event.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/tween/TweenSlot.h"

class LineRenderer;
class SoundEventEmitter;

/// How a ladder unrolls: the bundle hops, falls, and leaves plank after plank behind.
class RopeLadderAnimation : public Component {
public:
    /// False when it hangs already, or is on its way.
    bool UnrollLadder();
    // At once.
    void ResetLadder();
    void ResetLadderUnrolled();
    /// Scatters the planks of one that hangs.
    void BreakUnrolledLadder();

    Event<> OnRopeLadderAnimationComplete;

    void OnUpdate() override;

private:
    friend struct Description<RopeLadderAnimation>;

    void RollStart();
    void GeneratePlank(bool isAnimating);
    void RollComplete(bool isAnimating);
    int CountPlanks() const;
    void RemovePlanks();
    void ShowBundle(bool shown);
    void HangRopeTo(Vector3 end);

    // ---- What designers set ----

    float _plankBundleFallSpeed = 1; // units a second
    float _plankSpacing = 0.5f;
    Ref<SceneObject> _topPosition, _bottomPosition;
    Ref<SceneObject> _plankBundle;
    Ref<LineRenderer> _lineRenderer; // its last point hangs on the bundle
    Ref<SceneObject> _plankHolder;
    Ref<SceneObject> _plankTemplate;

    // ---- What it remembers ----

    TweenSlot _bundleMove;
    bool _hasTriggered = false;
    bool _isRolling = false;
    bool _rollComplete = false;
    float _prevHeight = 0, _currentHeight = 0; // of the bundle
    int _planksMade = 0, _planksToMake = 0;
};

/// A ladder that hangs rolled up until something triggers it. As a requirement it is satisfied once it can be climbed.
class RopeLadder : public Component,
                   public IResettableTriggerEffect,
                   public IInteractionRequirement,
                   public ICriticalAwake {
public:
    bool isSatisfied() const override { return _rollComplete; }
    void CriticalAwake() override;
    void Trigger() override;
    void ResetToState(bool complete) override;

private:
    friend struct Description<RopeLadder>;

    void OnRollComplete();

    Ref<RopeLadderAnimation> _ropeLadderAnimation;
    Ref<SoundEventEmitter> _dropSound, _dropLoopSound, _dropEndSound;
    bool _rollComplete = false;
};
