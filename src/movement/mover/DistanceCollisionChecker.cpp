/*
 * Keeps characters from walking into each other by a box whose trigger events gather the boxes it
 * touches in _colliderList. LetOthersGoFirst reads that list and notes in _goesFirst whom it waits
 * for; the others read the note to avoid waiting in return.
 */
#include "movement/mover/DistanceCollisionChecker.h"

#include "core/messages/PlayerMessages.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/Random.h"

#include <algorithm>
#include <cmath>

COMPONENT(DistanceCollisionChecker)
    .field("collisionLayer", &DistanceCollisionChecker::_collisionLayer)
    .field("boxSizeMin", &DistanceCollisionChecker::_boxSizeMin)
    .field("boxSizeMax", &DistanceCollisionChecker::_boxSizeMax)
    .field("letterOthersPass", &DistanceCollisionChecker::_letterOthersPass);

void DistanceCollisionChecker::OnEnable()
{
    RegistryComponent::OnEnable();
    if (auto* box = Get<BoxCollider>()) {
        // Rounded to tenths: 1.4637 becomes 14.637, then 15, then 1.5.
        float size = std::nearbyint(Random::Range(_boxSizeMin, _boxSizeMax) * 10) / 10;
        box->SetSize({size, 1, size});
    }
}

void DistanceCollisionChecker::OnDisable()
{
    RegistryComponent::OnDisable();
    _colliderList.clear();
    // Cleared so that nobody still finds this one waiting for them.
    _goesFirst = nullptr;
}

void DistanceCollisionChecker::OnTriggerEnter(Collider& other)
{
    auto* checker = _collisionLayer.Has(other.object().layer()) ? FetchComponent(&other.object()) : nullptr;
    if (!checker)
        return;
    if (_letterOthersPass) {
        QPlayerOnMovingObject query;
        Messenger::Dispatch(query);
        if (query.currentPlatform) // there is no room to wait
            return _colliderList.clear();
    }
    // Who always lets others pass is never listed, so nobody waits for them, and no box is listed
    // twice.
    if (checker->letterOthersPass() ||
        std::find(_colliderList.begin(), _colliderList.end(), &other) != _colliderList.end())
        return;
    _colliderList.emplace_back(&other);
}

void DistanceCollisionChecker::OnTriggerExit(Collider& other)
{
    // References whose collider is gone are dropped along with the one that leaves.
    std::erase_if(_colliderList, [&](const Ref<Collider>& each) { return !each || each == &other; });
}

bool DistanceCollisionChecker::LetOthersGoFirst(Vector3 targetPos)
{
    _goesFirst = nullptr;
    if (_letterOthersPass && !_colliderList.empty())
        return true;
    float own = glm::distance(transform().position(), targetPos);
    for (const Ref<Collider>& each : _colliderList) {
        const DistanceCollisionChecker* other = FetchComponent(&each->object());
        bool isWaitingForMe = other && other->_goesFirst == &object();
        // Both distances are to this one's own target: at 3 it waits for another at 2, but not for
        // one at 3.
        if (isWaitingForMe || glm::distance(each->transform().position(), targetPos) >= own)
            continue;
        _goesFirst = &each->object();
        return true;
    }
    return false;
}
