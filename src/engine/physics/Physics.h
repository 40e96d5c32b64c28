#pragma once

#include "engine/math/Math.h"
#include "engine/object/Layers.h"

#include <limits>
#include <optional>
#include <span>

class Collider;
class RigidBody;

/// What a cast met. Keep a `Ref` to the collider, should it be needed later.
struct Hit {
    Collider* collider = nullptr;
    float distance = 0; // that was travelled
    Vector3 point{0};
    Vector3 normal{0}; // of the surface, towards the caster
};

enum class Triggers { Ignored, Included };

// What is solid has a Collider; what falls and is pushed has a RigidBody too. Components hear of what they meet by
// OnTriggerEnter, OnCollisionEnter and the like. Who is switched off or destroyed has left whatever he was in; only who
// is switched off himself, or goes in the same moment, hears nothing.

/// Questions to the world of colliders, answered for where everything is at this moment. A cast doesn't meet
/// what it starts inside of, nor triggers. Where a list is asked for, the caller's buffer takes as many as
/// fit.
namespace Physics {
inline constexpr float endless = std::numeric_limits<float>::infinity();

/// The first collider on the way.
std::optional<Hit> RayCast(Ray ray, float length = endless, LayerMask layers = {});
std::optional<Hit> SphereCast(Ray ray, float radius, float length = endless, LayerMask layers = {});

/// All on the way, the nearest first; answers their number.
int RayCastAll(std::span<Hit> hits, Ray ray, float length = endless, LayerMask layers = {});
/// The same for a capsule around the line from `a` to `b`.
int CapsuleCastAll(std::span<Hit> hits, Vector3 a, Vector3 b, float radius, Vector3 direction,
                   float length = endless, LayerMask layers = {});
/// What a body would meet if it moved, once for each collider.
int SweepAll(std::span<Hit> hits, const RigidBody& body, Vector3 direction, float length = endless);

/// The colliders that reach into a sphere; answers their number.
int OverlapSphere(std::span<Collider*> found, Vector3 center, float radius, LayerMask layers = {},
                  Triggers triggers = Triggers::Ignored);

/// The frame's part: moves the bodies, then tells of everything that met or parted.
void Step();
} // namespace Physics
