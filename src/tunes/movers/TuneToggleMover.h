#pragma once

#include "scripting/movers/WalkingMove.h"
#include "tunes/movers/TuneToggle.h"

/// Moves an object to the other of two points each time that a tune completes. A ferry only goes while the hero is
/// aboard something that moves; it comes back for him.
class TuneToggleMover : public TuneToggle, public WalkingMove {
public:
    Event<float> OnMoveTweenUpdated; // with the progress
    Event<> OnMoveTweenComplete;

    /// The share of the way from start to end; exactly 1 at the end.
    float progress() const;

private:
    friend struct Description<TuneToggleMover>;

    void SetState(bool atEnd) override;
    void Move(bool toEnd) override;
    void OnTuneComplete() override;

    void OnMovementUpdated();
    void OnMoveComplete();
    bool MayStart() const;
    /// The object's distance from a point, as a share of the whole way.
    float ShareTo(const SceneObject& point) const;

    Ref<SceneObject> _movingObject;
    Ref<SceneObject> _startPoint;
    Ref<SceneObject> _endPoint;
    bool _onlyMoveWithPlayer = false;
    std::vector<Ref<ITriggerEffect>> _onMoveCompleteEffects;
    bool _isReturning = false; // the hero has left it on the way
};
