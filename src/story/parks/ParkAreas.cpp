/*
 * Answers where the hero or a position is: inside an area, past a checkpoint or on a path.
 * ParkCompoundCollider and ParkPath count the colliders that overlap them, so stepping from one
 * box into an overlapping one is no exit. ParkPath also adds to a count shared by all paths, which
 * lets the static question be answered without an instance.
 */
#include "story/parks/ParkAreas.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/PerRun.h"
#include "story/parks/Park.h"

#include <algorithm>

COMPONENT(ParkBoundsArea);
COMPONENT(ParkCompoundCollider).field("maskPlayer", &ParkCompoundCollider::_maskPlayer);
COMPONENT(ParkCheckpoint).field("entry", &ParkCheckpoint::_entry);
COMPONENT(ParkPath).field("targetMask", &ParkPath::_targetMask);

// ---- Where something is ----

const std::vector<Ref<BoxCollider>>& ParkBoundsArea::boxes() const
{
    // An empty list counts as not asked yet, so an area without boxes searches again at each call.
    if (_c.empty())
        for (BoxCollider* box : object().GetAllInChildren<BoxCollider>())
            _c.push_back(box);
    return _c;
}

bool ParkBoundsArea::IsPositionWithinBounds(Vector3 position) const
{
    return std::any_of(boxes().begin(), boxes().end(), [&](const BoxCollider* box) {
        if (!box)
            return false;
        // A box with its center at x 10 and extents.x of 4 holds x from 6 to 14, edges included.
        Vector3 away = glm::abs(position - box->bounds().center);
        return away.x <= box->bounds().extents.x && away.z <= box->bounds().extents.z;
    });
}

// ---- Coming and going ----

void ParkCompoundCollider::OnTriggerEnter(Collider& other)
{
    if (!_maskPlayer.Has(other.object().layer()))
        return;
    // Counted even before activation, so someone already inside raises no onEnter afterwards.
    if (_numCollidersEntered++ == 0 && isActivated)
        onEnter();
}

void ParkCompoundCollider::OnTriggerExit(Collider& other)
{
    if (!_maskPlayer.Has(other.object().layer()) || --_numCollidersEntered > 0)
        return;
    _numCollidersEntered = 0;
    if (isActivated)
        onExit();
}

/// Nobody leaves what is switched off; whoever is still there comes again afterwards.
void ParkCompoundCollider::OnDisable()
{
    _numCollidersEntered = 0;
}

void ParkCheckpoint::OnHeroEnter()
{
    if (Park* park = GetInParents<Park>())
        park->SetCheckpoint(this);
}

// ---- Paths ----

static PerRun<int> stepsOnPaths;

bool ParkPath::isPlayerSteppingOnPath()
{
    return *stepsOnPaths > 0;
}

bool ParkPath::IsStep(const Collider& collider) const
{
    // Other colliders on the same layer, if they are no capsules, don't count as steps.
    return dynamic_cast<const CapsuleCollider*>(&collider) && _targetMask.Has(collider.object().layer());
}

void ParkPath::OnTriggerEnter(Collider& other)
{
    if (!IsStep(other))
        return;
    ++_numCollidersEntered;
    ++*stepsOnPaths;
}

void ParkPath::OnTriggerExit(Collider& other)
{
    if (!IsStep(other))
        return;
    --_numCollidersEntered;
    --*stepsOnPaths;
}

/// Nobody leaves a path that goes with its level.
void ParkPath::OnDisable()
{
    *stepsOnPaths -= _numCollidersEntered;
    // Cleared only after its share has left the common count, which would otherwise stay too high.
    _numCollidersEntered = 0;
}
