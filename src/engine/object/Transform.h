#pragma once

#include "engine/math/Math.h"

#include <vector>

class SceneObject;

/// Where a scene object is, in itself and in the world.
class Transform {
public:
    explicit Transform(SceneObject& object) : _object(object) {}
    Transform(const Transform&) = delete;

    SceneObject& object() const { return _object; }

    Vector3 localPosition() const { return _position; }
    Quaternion localRotation() const { return _rotation; }
    Vector3 localScale() const { return _scale; }
    Vector3 localEuler() const { return Math::ToEuler(_rotation); }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);
    void SetLocalEuler(Vector3 degrees) { SetLocalRotation(Math::Euler(degrees)); }

    Vector3 position() const { return Vector3(matrix()[3]); }
    Quaternion rotation() const;
    Vector3 lossyScale() const;
    Vector3 euler() const { return Math::ToEuler(rotation()); }
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEuler(Vector3 degrees) { SetRotation(Math::Euler(degrees)); }
    void SetPose(Vector3 position, Quaternion rotation);

    Vector3 right() const { return rotation() * Math::right; }
    Vector3 up() const { return rotation() * Math::up; }
    Vector3 forward() const { return rotation() * Math::forward; }

    /// From the object's own space to the world's.
    const Matrix4& matrix() const;
    Vector3 ToWorld(Vector3 localPoint) const { return Math::Transform(matrix(), localPoint); }
    Vector3 ToLocal(Vector3 worldPoint) const;
    Vector3 DirectionToWorld(Vector3 local) const { return rotation() * local; }
    Vector3 DirectionToLocal(Vector3 world) const { return glm::inverse(rotation()) * world; }

    /// Another one whenever the world pose may have changed since it was last asked for.
    uint32_t version() const
    {
        matrix(); // the next change is noted only if it finds a fresh one
        return _version;
    }

    /// Moves of watched transforms are noted, so that physics need not look at those that stand still.
    void Watch();
    /// Puts the watched ones that moved since the last call in place of what is in `moved`. They exist still.
    static void TakeMoved(std::vector<Transform*>& moved);

private:
    friend class SceneObject;

    void Changed();
    void ForgetMove();

    SceneObject& _object;
    Vector3 _position{0};
    Quaternion _rotation = Math::identity;
    Vector3 _scale{1};
    mutable Matrix4 _matrix{1};
    mutable bool _isStale = false; // then everything below is stale too
    bool _isWatched = false;
    bool _isNoted = false;
    uint32_t _version = 0;
};
