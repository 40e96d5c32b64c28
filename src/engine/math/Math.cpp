/*
 * Does the vector, angle, easing and rotation arithmetic on top of glm. Angles come and go in
 * degrees and become radians just before glm or the trigonometric functions take them. Normalize
 * answers an exact zero for a vector too short to have a direction, and the functions that build
 * on it compare with that zero to give 0 or the identity instead of NaN.
 */
#include "engine/math/Math.h"

#include <algorithm>
#include <cmath>

namespace Math {

static constexpr float shortest = 1e-5f;
static constexpr float toDegrees = 180 / pi;

template <class Vector>
static Vector NormalizeAny(Vector v)
{
    float length = glm::length(v);
    return length > shortest ? v / length : Vector(0);
}

Vector3 Normalize(Vector3 v)
{
    return NormalizeAny(v);
}

Vector2 Normalize(Vector2 v)
{
    return NormalizeAny(v);
}

bool Same(Vector3 a, Vector3 b)
{
    Vector3 d = a - b;
    return glm::dot(d, d) < 1e-10f;
}

Vector3 Project(Vector3 v, Vector3 onto)
{
    float square = glm::dot(onto, onto);
    // The squared length spares normalizing first: (3, 4, 0) onto (2, 0, 0) is 6 / 4 of it, so (3,
    // 0, 0).
    return square > shortest * shortest ? onto * (glm::dot(v, onto) / square) : zero;
}

Vector3 ProjectOnPlane(Vector3 v, Vector3 normal)
{
    return v - Project(v, normal);
}

float Angle(Vector3 a, Vector3 b)
{
    a = Normalize(a);
    b = Normalize(b);
    if (a == zero || b == zero)
        return 0;
    return std::acos(std::clamp(glm::dot(a, b), -1.0f, 1.0f)) * toDegrees;
}

float SignedAngle(Vector3 from, Vector3 to, Vector3 axis)
{
    float angle = Angle(from, to);
    return glm::dot(axis, glm::cross(from, to)) < 0 ? -angle : angle;
}

float Angle(Quaternion a, Quaternion b)
{
    // A quaternion and its negative are the same turn, hence the absolute value. The dot is the
    // cosine of half the angle; close to 1 rounding swamps acos, so turns below about 0.16 degrees
    // read as 0.
    float dot = std::min(std::abs(glm::dot(a, b)), 1.0f);
    return dot > 1 - 1e-6f ? 0 : 2 * std::acos(dot) * toDegrees;
}

float Lerp(float a, float b, float t)
{
    return a + (b - a) * Clamp01(t);
}

Vector3 Lerp(Vector3 a, Vector3 b, float t)
{
    return a + (b - a) * Clamp01(t);
}

Color Lerp(Color a, Color b, float t)
{
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

Quaternion Slerp(Quaternion a, Quaternion b, float t)
{
    return glm::slerp(a, b, Clamp01(t));
}

float InverseLerp(float a, float b, float value)
{
    return a == b ? 0 : Clamp01((value - a) / (b - a));
}

float MoveTowards(float from, float to, float step)
{
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

Vector3 MoveTowards(Vector3 from, Vector3 to, float step)
{
    Vector3 way = to - from;
    float length = glm::length(way);
    return length <= step || length == 0 ? to : from + way * (step / length);
}

float SmoothDamp(float from, float to, float& velocity, float time, float delta)
{
    if (delta <= 0)
        return from;
    if (time <= 0) {
        velocity = 0;
        return to;
    }
    // A spring without swing: exp(-x) by its first terms, which keeps it steady in long frames.
    float pull = 2 / time, x = pull * delta;
    float rest = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    // Both are offsets from the goal. From 0 to 10 at rest, with time 1 and delta 0.5, way and
    // push are -10 each and rest is 0.368, so it arrives at 2.63 with a velocity of 7.37.
    float way = from - to, push = (velocity + pull * way) * delta;
    float there = to + (way + push) * rest;
    if ((way < 0) == (there > to) && there != to) { // never beyond
        velocity = 0;
        return to;
    }
    velocity = (velocity - pull * push) * rest;
    return there;
}

float DeltaAngle(float from, float to)
{
    // From 350 to 10, -340 wraps to 20; from 10 to 350, 340 is told as -20.
    float delta = Repeat(to - from, 360);
    return delta > 180 ? delta - 360 : delta;
}

float Repeat(float value, float length)
{
    // Floor lifts negatives too: -30 in 360 becomes 330. Rounding can turn a tiny negative into
    // the length itself, which ToEuler has to catch.
    return std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}

float Clamp(float value, float low, float high)
{
    return value < low ? low : value > high ? high : value;
}

float Clamp01(float value)
{
    return Clamp(value, 0, 1);
}

int Round(float value)
{
    return int(std::nearbyint(Clamp(value, -2e9f, 2e9f))); // what no int can hold is undefined
}

Quaternion Euler(Vector3 degrees)
{
    Vector3 angles = degrees / toDegrees;
    return glm::angleAxis(angles.y, up) * glm::angleAxis(angles.x, right) * glm::angleAxis(angles.z, forward);
}

Vector3 ToEuler(Quaternion q)
{
    glm::mat3 m = glm::mat3_cast(glm::normalize(q));
    float sinX = std::clamp(-m[2][1], -1.0f, 1.0f);
    Vector3 angles;
    angles.x = std::asin(sinX);
    // The cosine of x scales all four entries read here. Within about 0.8 degrees of the poles it
    // nears zero, and y and z can't be told apart.
    if (std::abs(sinX) < 0.9999f) {
        angles.y = std::atan2(m[2][0], m[2][2]);
        angles.z = std::atan2(m[0][1], m[1][1]);
    } else {
        // Looking straight up or down: the whole turn is told as y.
        angles.y = std::atan2(-m[0][2], m[0][0]);
        angles.z = 0;
    }
    angles *= toDegrees;
    for (int i = 0; i < 3; ++i) {
        angles[i] = Repeat(angles[i], 360);
        if (angles[i] >= 360)
            angles[i] = 0;
    }
    return angles;
}

Quaternion AngleAxis(float degrees, Vector3 axis)
{
    axis = Normalize(axis);
    return axis == zero ? identity : glm::angleAxis(degrees / toDegrees, axis);
}

Quaternion LookRotation(Vector3 direction, Vector3 upwards)
{
    Vector3 z = Normalize(direction);
    if (z == zero)
        return identity;
    Vector3 x = Normalize(glm::cross(upwards, z));
    // Looking along upwards leaves no sideways axis, so the shortest turn from forward has to do.
    if (x == zero)
        return FromTo(forward, z);
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Quaternion FromTo(Vector3 from, Vector3 to)
{
    from = Normalize(from);
    to = Normalize(to);
    if (from == zero || to == zero)
        return identity;
    float dot = glm::dot(from, to);
    // For opposite directions the sum below would vanish, so this makes a half turn about a
    // perpendicular axis. Right stands in for up when from is nearly vertical, as that cross
    // product would vanish too.
    if (dot < -1 + 1e-6f)
        return AngleAxis(180, std::abs(from.y) < 0.9f ? glm::cross(from, up) : glm::cross(from, right));
    Vector3 axis = glm::cross(from, to);
    // These are the cosine and sine of half the angle times a common factor, which normalizing
    // removes.
    return glm::normalize(Quaternion(1 + dot, axis.x, axis.y, axis.z));
}

Matrix4 Pose(Vector3 position, Quaternion rotation, Vector3 scale)
{
    glm::mat3 turn = glm::mat3_cast(rotation);
    // Scaling the columns of the rotation makes scale act first, then the turn, then the move.
    return {Vector4(turn[0] * scale.x, 0), Vector4(turn[1] * scale.y, 0), Vector4(turn[2] * scale.z, 0),
            Vector4(position, 1)};
}

Vector3 Transform(const Matrix4& matrix, Vector3 point)
{
    return Vector3(matrix * Vector4(point, 1));
}

Vector3 TransformDirection(const Matrix4& matrix, Vector3 direction)
{
    return Vector3(matrix * Vector4(direction, 0));
}

} // namespace Math
