/*
 * Keeps a group of fennicks spread over a disc that turns about its center. Joining gives each a
 * fixed spot in a unit disc and a direction to circle in; GetFennickPosition turns that spot by
 * _circlingTime and scales it to the disc at hand. Gather sends them to the resulting places, but
 * leaves alone those whose mover follows an overrider, such as the one Transfer hands out.
 */
#include "characters/followers/FennickFormation.h"

#include "core/utils/VectorExtender.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "tunes/TuneRelay.h"

#include <limits>

COMPONENT(FennickCharacter)
    .needs("mover", &FennickCharacter::_mover)
    .needs("tuneRelay", &FennickCharacter::_tuneRelay);

void FennickCharacter::OnStart()
{
    _tuneRelay->OnTriggerTuneImpact.Add(this, [this](Tune, int, TuneImpactEmitter&) {
        if (_mover && _mover->anim())
            _mover->anim()->SetTrigger("jump");
    });
}

void FennickFormation::Join(FennickCharacter& fennick, IMovementSpeedModifier& speed, const Disc& disc)
{
    // Joining twice would add the speed modifier again and take up a second spot.
    auto isSame = [&](const FennickListElement& each) { return each.fennick == &fennick; };
    if (std::any_of(_fennicks.begin(), _fennicks.end(), isSame))
        return;
    fennick.mover()->AddSpeedModifier(&speed);
    // Alternates by the number already there: with 0 it gives -1, with 1 it gives 1, with 2 it
    // gives -1 again.
    int direction = int(_fennicks.size()) % 2 * 2 - 1;
    Vector2 place = GetNewGroupPosition();
    _fennicks.push_back({.fennick = &fennick, .groupPosition = place, .circleDirection = direction});
    fennick.mover()->SetTarget(GetFennickPosition(_fennicks.back(), disc), 0);
}

void FennickFormation::Gather(const Disc& disc) const
{
    for (const FennickListElement& each : _fennicks) {
        CharacterMoverNavmesh* mover = each.fennick ? each.fennick->mover() : nullptr;
        if (!mover || mover->hasTargetOverrider())
            continue;
        Vector3 place = GetFennickPosition(each, disc);
        float length = 0;
        // Walks if there is a path. Otherwise he is put there at once, provided there is ground
        // within 0.5 of the place; failing that, he keeps the target he had.
        if (mover->HasPathTo(place, length))
            mover->SetTarget(place, 0);
        else if (Navigation::Nearest(place, 0.5f, disc.ground)) // not to where he is in the air
            mover->SetPosition(place, Math::identity, true);
    }
}

void FennickFormation::LookAt(IPositionProvider* target) const
{
    for (const FennickListElement& each : _fennicks)
        if (each.fennick)
            each.fennick->mover()->SetLookAtOverride(target);
}

void FennickFormation::Transfer(SceneObject* enterPosition, SceneObject& exitPosition)
{
    for (FennickListElement& each : _fennicks) {
        if (!each.fennick)
            continue;
        CharacterMoverNavmesh& mover = *each.fennick->mover();
        if (!enterPosition) {
            mover.SetPosition(exitPosition.transform().position(), Math::identity, false);
            continue;
        }
        // The list element owns the overrider on the heap, so the mover's pointer stays good when
        // the list grows and moves its elements.
        each.transfer = std::make_unique<TransferTargetOverrider>();
        each.transfer->Set(enterPosition, &exitPosition);
        mover.SetTargetOverrider(each.transfer.get());
    }
}

// ---- The spots ----

/// Of ten places the one with the most room.
Vector2 FennickFormation::GetNewGroupPosition() const
{
    auto pick = [] {
        // The square root spreads the spots evenly over the area. A quarter of the disc lies
        // within half its radius, and a draw of 0.25 gives just 0.5.
        float angle = Random::Range(0.f, 2 * glm::pi<float>()), far = std::sqrt(Random::Range(0.f, 1.f));
        return Vector2(std::cos(angle), std::sin(angle)) * far;
    };
    Vector2 best = pick();
    // For the first fennick the distance is infinite, so the first of the ten wins and no later
    // one can beat it.
    float room = 0;
    for (int i = 0; i < 10; ++i) {
        Vector2 place = pick();
        float distance = GetMinDistance(place);
        if (distance <= room)
            continue;
        room = distance;
        best = place;
    }
    return best;
}

float FennickFormation::GetMinDistance(Vector2 groupPosition) const
{
    float least = std::numeric_limits<float>::infinity();
    for (const FennickListElement& each : _fennicks)
        least = std::min(least, glm::distance(groupPosition, each.groupPosition));
    return least;
}

Vector3 FennickFormation::GetFennickPosition(const FennickListElement& element, const Disc& disc) const
{
    // One unit of _circlingTime is half a turn: 0.5 gives 90 degrees, or -90 for those who circle
    // the other way.
    float angle = glm::radians(_circlingTime * 180 * float(element.circleDirection));
    Vector3 offset =
        glm::angleAxis(angle, Math::up) * Vector2Extensions::ToVector3XZ(element.groupPosition, 0);
    Vector3 wanted = disc.center + offset * disc.radius;
    // The ray runs over the ground from the center, so a place beyond an edge is drawn in to that
    // edge.
    NavigationHit edge = Navigation::Raycast(disc.center, wanted, disc.ground);
    return edge ? edge.position : wanted;
}
