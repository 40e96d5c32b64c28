/*
 * Works out world matrices only when they are asked for. Setters store the local value and call
 * Changed, which marks this transform and those below it stale; `matrix` then recomputes,
 * refreshing the parents first. So a fresh transform has no stale parent, and Changed can stop at
 * the first stale one it meets. Watched transforms are also noted once in the shared list `moved`,
 * until TakeMoved hands them over.
 */
#include "engine/object/Transform.h"

#include "engine/object/SceneObject.h"
#include "engine/run/PerRun.h"

#include <glm/matrix.hpp>

static PerRun<std::vector<Transform*>> moved;

void Transform::Changed()
{
    if (_isStale)
        return;
    _isStale = true;
    // Goes up once for each step from fresh to stale: two setters in a row with no read between
    // them count as one change.
    ++_version;
    if (_isWatched && !_isNoted) {
        _isNoted = true;
        moved->push_back(this);
    }
    for (SceneObject* child : _object.children())
        child->transform().Changed();
}

void Transform::Watch()
{
    matrix(); // the next change is noted only if it finds a fresh one
    _isWatched = true;
}

void Transform::TakeMoved(std::vector<Transform*>& taken)
{
    taken.clear();
    taken.swap(*moved);
    for (Transform* each : taken) {
        each->_isNoted = false;
        each->matrix(); // so that the next change is noted
    }
}

// The list holds plain pointers, so a noted transform has to be taken out before it is destroyed.
void Transform::ForgetMove()
{
    if (_isNoted)
        std::erase(*moved, this);
    _isNoted = false;
}

const Matrix4& Transform::matrix() const
{
    if (_isStale) {
        _matrix = Math::Pose(_position, _rotation, _scale);
        if (SceneObject* parent = _object.parent())
            _matrix = parent->transform().matrix() * _matrix;
        _isStale = false;
    }
    return _matrix;
}

void Transform::SetLocalPosition(Vector3 position)
{
    if (position == _position)
        return;
    _position = position;
    Changed();
}

void Transform::SetLocalRotation(Quaternion rotation)
{
    if (rotation == _rotation)
        return;
    _rotation = glm::normalize(rotation);
    Changed();
}

void Transform::SetLocalScale(Vector3 scale)
{
    if (scale == _scale)
        return;
    _scale = scale;
    Changed();
}

// Multiplied up from the local rotations, not taken out of the matrix, where scale is mixed in.
Quaternion Transform::rotation() const
{
    SceneObject* parent = _object.parent();
    return parent ? parent->transform().rotation() * _rotation : _rotation;
}

// Multiplied axis by axis, leaving out the rotations in between: 2 above and 3 here give 6.
Vector3 Transform::lossyScale() const
{
    SceneObject* parent = _object.parent();
    return parent ? parent->transform().lossyScale() * _scale : _scale;
}

void Transform::SetPosition(Vector3 position)
{
    SceneObject* parent = _object.parent();
    SetLocalPosition(parent ? parent->transform().ToLocal(position) : position);
}

void Transform::SetRotation(Quaternion rotation)
{
    SceneObject* parent = _object.parent();
    SetLocalRotation(parent ? glm::inverse(parent->transform().rotation()) * rotation : rotation);
}

void Transform::SetPose(Vector3 position, Quaternion rotation)
{
    SetPosition(position);
    SetRotation(rotation);
}

Vector3 Transform::ToLocal(Vector3 worldPoint) const
{
    const Matrix4& m = matrix();
    if (glm::determinant(m) == 0) // flattened to nothing: there is no way back
        return Math::zero;
    return Math::Transform(glm::inverse(m), worldPoint);
}
