#pragma once

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Left-handed: x right, y up, z forward. Headings grow clockwise seen from above. Angles are in degrees.

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix4 = glm::mat4;

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    bool operator==(const Color&) const = default;
};

/// One tinted by the other.
constexpr Color operator*(Color a, Color b)
{
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

/// A rectangle with its origin at the lower left.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    float xMax() const { return x + width; }
    float yMax() const { return y + height; }
    Vector2 center() const { return {x + width / 2, y + height / 2}; }
    Vector2 size() const { return {width, height}; }
    bool Contains(Vector2 p) const { return p.x >= x && p.x < xMax() && p.y >= y && p.y < yMax(); }
    bool operator==(const Rect&) const = default;
};

struct Bounds {
    Vector3 center{0};
    Vector3 extents{0}; // half the size

    Vector3 min() const { return center - extents; }
    Vector3 max() const { return center + extents; }
};

struct Ray {
    Vector3 origin{0};
    Vector3 direction{0, 0, 1};

    Vector3 At(float distance) const { return origin + direction * distance; }
};

namespace Math {
inline constexpr Vector3 right{1, 0, 0};
inline constexpr Vector3 up{0, 1, 0};
inline constexpr Vector3 forward{0, 0, 1};
inline constexpr Vector3 zero{0, 0, 0};
inline constexpr Vector3 one{1, 1, 1};
inline constexpr Quaternion identity{1, 0, 0, 0};
inline constexpr float pi = 3.14159265358979f;

/// Length one, or zero where there is next to no direction (1e-5 and below).
Vector3 Normalize(Vector3 v);
Vector2 Normalize(Vector2 v);

/// Whether two positions are the same for all purposes of the game.
bool Same(Vector3 a, Vector3 b);

/// The part of `v` along `onto`; zero where `onto` is next to nothing.
Vector3 Project(Vector3 v, Vector3 onto);
Vector3 ProjectOnPlane(Vector3 v, Vector3 normal);

/// Degrees between two directions, 0 to 180; 0 where one of them is next to nothing.
float Angle(Vector3 a, Vector3 b);
/// The same with a sign: positive is clockwise when `axis` points at the viewer.
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);
float Angle(Quaternion a, Quaternion b);

float Lerp(float a, float b, float t); // t is clamped to 0..1
Vector3 Lerp(Vector3 a, Vector3 b, float t);
Color Lerp(Color a, Color b, float t);
Quaternion Slerp(Quaternion a, Quaternion b, float t);
float InverseLerp(float a, float b, float value);
float MoveTowards(float from, float to, float step);
Vector3 MoveTowards(Vector3 from, Vector3 to, float step);
/// Goes over softly in about `time` seconds; `velocity` is what it remembers. At once without a time.
float SmoothDamp(float from, float to, float& velocity, float time, float delta);
/// The short way from one angle to another, -180 to 180.
float DeltaAngle(float from, float to);
/// `value` wrapped into 0..length.
float Repeat(float value, float length);
float Clamp(float value, float low, float high);
float Clamp01(float value);
/// To the nearest whole number; halves go to the even one.
int Round(float value);

/// Turns by z, then x, then y.
Quaternion Euler(Vector3 degrees);
/// Each angle from 0 up to 360.
Vector3 ToEuler(Quaternion rotation);
Quaternion AngleAxis(float degrees, Vector3 axis);
/// Faces `direction`; the identity where there is none.
Quaternion LookRotation(Vector3 direction, Vector3 up = Math::up);
Quaternion FromTo(Vector3 from, Vector3 to);

Matrix4 Pose(Vector3 position, Quaternion rotation, Vector3 scale = one);
Vector3 Transform(const Matrix4& matrix, Vector3 point);
Vector3 TransformDirection(const Matrix4& matrix, Vector3 direction);
} // namespace Math
