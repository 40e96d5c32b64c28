#pragma once

#include "core/contracts/Requirements.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/object/EnumNames.h"
#include "scripting/MotionFeed.h"

class CharacterAnimation;
class Path;
class RigidBody;

/// A factor for the speed of a patrol.
class PatrolSpeedModifier : public Component {
public:
    virtual float GetSpeedModifier() const = 0;

protected:
    friend struct Description<PatrolSpeedModifier>;
    float _speedModifier = 1;
};

/// Carries an object from point to point: a raft, a log, a cart.
class ObjectPatroll : public Saver, public IOrvanelBehaviour {
public:
    enum class EndBehaviour { Loop = 0, Teleport = 1, Stop = 2, Pingpong = 3 };

    /// The path's, when it has one.
    const std::vector<Ref<SceneObject>>& patrollPoints() const;
    /// How far along its path the object is: 0 at the first point, 1 at the last; 0 without a path.
    float normalizedPathPoint() const;
    /// Units a second.
    float GetSpeed() const;
    /// Back on the first point, from where it goes on.
    void ReturnToBeginning();

    Routine ManualAwake() override;
    void OnUpdate() override;
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

protected:
    friend struct Description<ObjectPatroll>;

    /// Where the object gets on its way to a point when it goes so far. Less than nothing leads away from it.
    virtual Vector3 GetNextPosition(Vector3 target, float delta) const;

    Ref<SceneObject> _movingObject;

private:
    void OnStopTriggerChanged();
    void Turn(Vector3 target);
    void Arrive();
    void Rest(bool forceSpeed);
    void SetYaw(float degrees);
    const SceneObject* PointAt(int index) const; // none outside the list
    void KeepIndex();

    Ref<ICompletable> _stopTrigger; // it stands still while this is complete
    bool _rotateToPath = false;
    float _rotationSpeed = 10;    // degrees a second
    bool _fullRotation = false;   // turns as the points do, not only to the side
    bool _useFakeGravity = false; // faster downhill, slower uphill
    EndBehaviour _endBehaviour = EndBehaviour::Loop;
    bool _changeDirectionWhenResume = true;
    float _speed = 3;
    std::vector<Ref<PatrolSpeedModifier>> _speedModifiers;
    std::vector<Ref<SceneObject>> _patrollPoints;
    Ref<Path> _path;
    RequirementsList _requirements; // it waits for them
    Ref<CharacterAnimation> _anim;

    int _pathIndex = 0; // of the point that it is heading for
    bool _isMovingForward = true;
    bool _stopped = false;
    float _dropModifier = 0; // speed that it has from going downhill
    MotionFeed _motion;
};

/// Stops before what is in its way.
class ObjectPatrollColliding : public ObjectPatroll {
protected:
    Vector3 GetNextPosition(Vector3 target, float delta) const override;

private:
    friend struct Description<ObjectPatrollColliding>;
    Ref<RigidBody> _collisionBody;
};

ENUM_NAMES(ObjectPatroll::EndBehaviour, {ObjectPatroll::EndBehaviour::Loop, "Loop"},
           {ObjectPatroll::EndBehaviour::Teleport, "Teleport"}, {ObjectPatroll::EndBehaviour::Stop, "Stop"},
           {ObjectPatroll::EndBehaviour::Pingpong, "Pingpong"})
