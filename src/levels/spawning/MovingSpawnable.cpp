#include "levels/spawning/MovingSpawnable.h"

#include "core/save/ISaveDataContainer.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "levels/LevelManager.h"

COMPONENT(MovingSpawnable)
    .base<Spawnable>()
    .field("useGroundColliderChunk", &MovingSpawnable::_useGroundColliderChunk)
    .field("groundLayers", &MovingSpawnable::_groundLayers);

SceneObject* MovingSpawnable::FindRoot() const
{
    if (_useGroundColliderChunk) {
        Ray down{transform().position() + Math::up * 0.1f, -Math::up};
        if (std::optional<Hit> hit = Physics::RayCast(down, 0.3f, _groundLayers))
            return &hit->collider->object().root();
    }
    return LevelManager::GetRootAt(transform().position());
}

/// What was pressed through the ground comes up again; else it would fall for ever, or lie where nobody sees it.
void MovingSpawnable::ReturnFromBelow()
{
    constexpr float above = 0.3f;
    auto* body = Get<RigidBody>();
    Vector3 here = transform().position();
    if (!body || body->isKinematic() || Physics::RayCast({here, -Math::up}, Physics::endless, _groundLayers))
        return;
    std::optional<Hit> ground = Physics::RayCast({here, Math::up}, Physics::endless, _groundLayers);
    if (!ground)
        return;
    transform().SetPosition(ground->point + Math::up * above);
    body->SetVelocity(Math::zero);
}

void MovingSpawnable::OnLateUpdate()
{
    if (!LevelManager::isReady())
        return;
    ReturnFromBelow();
    if (!updateChunk)
        return;
    SceneObject* root = FindRoot();
    Scene* here = object().scene();
    if (!root || root->scene() == here)
        return;
    ISaveDataContainer* from = LevelManager::GetSaveDataContainer(here);
    ISaveDataContainer* to = LevelManager::GetSaveDataContainer(root->scene());
    if (from && to) {
        from->RemoveSpawnable(*this);
        to->AddSpawnable(*this);
    }
    object().SetParent(root);
}
