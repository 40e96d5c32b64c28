/*
 * Moves bodies and their loose parts by code, on top of what the clips do. TurningBody and
 * TrailingPart work late in the frame and carry their state in the world from one frame to the
 * next, so that they lag behind the objects above them; a jump makes both start afresh.
 * StartingPose acts once, at the start, and puts the animator into a given state.
 */
#include "figures/BodyMotion.h"

#include "engine/animation/Animator.h"
#include "engine/camera/CameraState.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"

COMPONENT(TurningBody)
    .field("turnTime", &TurningBody::turnTime)
    .field("lean", &TurningBody::lean)
    .field("mostLean", &TurningBody::mostLean);

COMPONENT(TrailingPart)
    .field("length", &TrailingPart::length)
    .field("stiffness", &TrailingPart::stiffness)
    .field("drag", &TrailingPart::drag)
    .field("flutter", &TrailingPart::flutter)
    .field("liftsTo", &TrailingPart::liftsTo);

COMPONENT(StartingPose)
    .field("state", &StartingPose::state)
    .field("hands", &StartingPose::hands)
    .field("instrument", &StartingPose::instrument)
    .field("holds", &StartingPose::holds)
    .field("time", &StartingPose::time)
    .field("movementSpeed", &StartingPose::movementSpeed)
    .field("isStill", &StartingPose::isStill);

static constexpr float farthestStep = 2; // units in a frame; whoever goes farther was put there
static constexpr float walkingSpeed = 3; // from which on a body leans as far as it can
static constexpr float leaningTime = 0.4f;

// Also called from OnLateUpdate after a jump, to forget the turn and the lean from before.
void TurningBody::OnEnable()
{
    _heading = object().parent() ? object().parent()->transform().euler().y : 0;
    _leaning = 0;
    _lastPosition = transform().position();
}

void TurningBody::OnLateUpdate()
{
    float delta = Time::delta();
    // The delta divides below, so a frame without time has to end here.
    if (!object().parent() || delta <= 0)
        return;
    Vector3 way = transform().position() - _lastPosition;
    if (glm::length(way) > farthestStep)
        return OnEnable();
    _lastPosition = transform().position();

    float above = object().parent()->transform().euler().y;
    float wanted = _lookTo == Math::zero ? above : Math::ToEuler(Math::LookRotation(_lookTo)).y;
    float turned = Damped(Math::DeltaAngle(_heading, wanted), turnTime, delta);
    _heading = Math::Repeat(_heading + turned, 360);

    float walking = Math::Clamp01(glm::length(Math::Flat(way)) / delta / walkingSpeed);
    // A turn of 100 degrees a second at full walk gives -100 * 0.05 = -5 degrees; 300 would give
    // -15 and is held at -12.
    float leaning = Math::Clamp(-turned / delta * lean * walking, -mostLean, mostLean);
    _leaning += Damped(leaning - _leaning, leaningTime, delta);
    // The heading is kept in the world, so the parent's is taken off. That lets the body lag when
    // the parent turns at once.
    transform().SetLocalEuler({0, _heading - above, _leaning});
}

/// From the joint to the end, in the world, where nothing moves it.
Vector3 TrailingPart::RestingWay() const
{
    // Built from the parent's rotation and _rest, not from its own rotation, which already
    // contains the swing.
    const SceneObject* parent = object().parent();
    Quaternion around = parent ? parent->transform().rotation() : Math::identity;
    return around * _rest * -Math::up * length;
}

void TrailingPart::OnEnable()
{
    // Taken at the first enabling only, for later the local rotation holds whatever swing was last
    // shown.
    if (!std::exchange(_isRestKnown, true))
        _rest = transform().localRotation();
    _end = transform().position() + RestingWay();
    _pace = Math::zero;
}

void TrailingPart::OnLateUpdate()
{
    // A long frame counts as 0.1 seconds at most, which limits the number of steps below.
    float left = std::min(Time::delta(), 0.1f);
    Vector3 joint = transform().position(), resting = RestingWay();
    if (left <= 0)
        return;
    if (glm::distance(joint, _end) > farthestStep)
        OnEnable();

    Vector3 away = object().parent() ? object().parent()->transform().rotation() * liftsTo : liftsTo;
    constexpr float longestStep = 0.01f; // that keeps the swing stable
    for (; left > 0; left -= longestStep) {
        float step = std::min(left, longestStep);
        // Stronger the faster the end moves; the length shifts the phase, so that parts of
        // different lengths don't flutter in unison.
        float wave = std::sin(float(Time::now()) * 19 + length * 40) * flutter * glm::length(_pace);
        Vector3 push = (joint + resting - _end) * stiffness + Math::up * wave * 6.f - _pace * drag;
        // The pace changes first and the end moves with the new one; the other order would make
        // the spring gain energy.
        _pace += push * step;
        _end += _pace * step;
        // Measures how far the end lies behind its resting place, against liftsTo, which should
        // have a length of one. The end is put back and just the inward pace is removed, so it can
        // still lift. A zero liftsTo never gets here.
        if (float sunk = glm::dot(joint + resting - _end, away); sunk > 0) {
            _end += away * sunk;
            _pace -= away * std::min(glm::dot(_pace, away), 0.0f);
        }
    }
    Vector3 way = Math::Normalize(_end - joint);
    if (way == Math::zero)
        way = Math::Normalize(resting);
    // The steps may have stretched or shortened it; only the direction counts.
    _end = joint + way * length;
    // Back to rest first, or each frame's swing would be added to the last one's.
    transform().SetLocalRotation(_rest);
    transform().SetRotation(Math::FromTo(resting, way) * transform().rotation());
}

void StartingPose::OnStart()
{
    auto* animator = Get<Animator>();
    if (!animator)
        return;
    animator->SetFloat("movementSpeed", movementSpeed);
    for (const AnimationParameter& each : holds)
        animator->SetBool(each, true);
    animator->Play(state, 0, time);
    if (!hands.empty())
        animator->Play(hands, 1, time);
    animator->SetBool("instrumentActive", !instrument.empty());
    animator->Play(instrument, animator->layerCount() - 1, time);
    // A step of no length applies the pose right away, also when the speed becomes zero next.
    animator->Step(0);
    if (isStill)
        animator->speed = 0;
}
