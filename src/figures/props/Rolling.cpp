#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/run/Time.h"
#include "figures/props/MovementAnimationController.h"

#include <cmath>

// Things that roll where they are pushed. A flat one is told by its shader how to turn what is painted on it, a few
// times a second like all that is drawn by hand; a solid one turns itself.

COMPONENT(MovementAnimationController);

/// How far a movement leads along an axis, or against it.
static float SignedLength(Vector3 movement, Vector3 axis)
{
    Vector3 along = Math::Project(movement, axis);
    return std::copysign(glm::length(along), glm::dot(along, axis));
}

static bool IsNone(float way)
{
    return std::abs(way) <= 8 * std::numeric_limits<float>::denorm_min();
}

/// Rolls to all sides.
struct BoulderAnimationController : MovementAnimationController {
    void OnStart() override { _oriPos = transform().localPosition(); }

    void OnMoved(Vector3 movement) override
    {
        Roll(SignedLength(movement, _horisontalRollAxis), SignedLength(movement, _verticalRollAxis));
        Vector3 axis = glm::cross(Math::up, movement); // as long as the way
        if (_body && axis != Math::zero) {
            float angle = glm::degrees(glm::length(axis) / _visualRadius);
            _body->transform().SetRotation(Math::AngleAxis(angle, axis) * _body->transform().rotation());
        }
    }

    /// For clips that move it: a little further, unless it is where it was at first.
    void OnAnimMoved()
    {
        if (transform().localPosition() != _oriPos)
            OnMoved({0.3f, 0, 0});
    }

    void Roll(float horizontal, float vertical)
    {
        if (IsNone(glm::length(Vector2(horizontal, vertical))))
            return;
        float heading = _rotation.z;
        _rotation.z -= horizontal / _visualRadius;
        _rotation.x -= 2 * std::sin(heading) * vertical / _visualRadius;
        _rotation.y -= 2 * std::cos(heading) * vertical / _visualRadius;

        double step = 1.0 / _framerate;
        double steps = std::floor((Time::now() - _lastFrameUpdateTime) / step);
        if (steps < 1 || !_rockRenderer)
            return;
        _lastFrameUpdateTime += steps * step;
        _rockRenderer->overrides.SetVector("_RockRotation", Vector4(_rotation, 0));
    }

    Vector3 _horisontalRollAxis{1, 0, 0};
    Vector3 _verticalRollAxis{0, 0, 1};
    float _visualRadius = 1;
    Ref<Renderer> _rockRenderer;
    Ref<SceneObject> _body; // of a solid one
    int _framerate = 16;

    Vector3 _rotation{0};
    Vector3 _oriPos{0};
    double _lastFrameUpdateTime = 0;
};

COMPONENT(BoulderAnimationController)
    .base<MovementAnimationController>()
    .field("horisontalRollAxis", &BoulderAnimationController::_horisontalRollAxis)
    .field("verticalRollAxis", &BoulderAnimationController::_verticalRollAxis)
    .field("visualRadius", &BoulderAnimationController::_visualRadius)
    .needs("rockRenderer", &BoulderAnimationController::_rockRenderer)
    .field("body", &BoulderAnimationController::_body)
    .field("framerate", &BoulderAnimationController::_framerate)
    .call("OnAnimMoved", &BoulderAnimationController::OnAnimMoved);

/// Rolls to and fro.
struct LogAnimationController : MovementAnimationController {
    static constexpr float _circumference = 3.141f;

    void OnMoved(Vector3 movement) override
    {
        Roll(SignedLength(movement, transform().rotation() * _rollAxis));
    }

    void Roll(float way)
    {
        if (IsNone(way)) {
            _accumulatedMoveDistance = 0;
            return;
        }
        _accumulatedMoveDistance += way;
        _accumulatedTime += Time::delta();
        float step = 1.0f / float(_framerate);
        if (_accumulatedTime < step || !_logRenderer)
            return;
        _accumulatedTime = std::fmod(_accumulatedTime, step);
        float roll = _logRenderer->overrides.Float("_LogRoll") - _accumulatedMoveDistance / (2 * Math::pi);
        _logRenderer->overrides.SetFloat("_LogRoll", Math::Repeat(roll, 1));
        if (_logSideTransform) {
            Transform& ends = _logSideTransform->transform();
            float angle = _accumulatedMoveDistance / _circumference * 360;
            ends.SetLocalRotation(ends.localRotation() * Math::AngleAxis(angle, Math::right));
        }
        _accumulatedMoveDistance = 0;
    }

    Vector3 _rollAxis{0, 0, 1};
    Ref<Renderer> _logRenderer;
    Ref<SceneObject> _logSideTransform; // its ends, or all of a solid one
    int _framerate = 16;

    float _accumulatedTime = 0;
    float _accumulatedMoveDistance = 0;
};

COMPONENT(LogAnimationController)
    .base<MovementAnimationController>()
    .field("rollAxis", &LogAnimationController::_rollAxis)
    .needs("logRenderer", &LogAnimationController::_logRenderer)
    .field("logSideTransform", &LogAnimationController::_logSideTransform)
    .field("framerate", &LogAnimationController::_framerate);
