#include "core/spawn/Spawnable.h"

#include "core/level/LevelManager.h"
#include "core/save/ISaveDataContainer.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/PerRun.h"

#include <unordered_map>

COMPONENT(Spawnable).field("spawnableID", &Spawnable::_spawnableID).field("guid", &Spawnable::_guid);
COMPONENT(MovingSpawnable)
    .base<Spawnable>()
    .field("useGroundColliderChunk", &MovingSpawnable::_useGroundColliderChunk)
    .field("groundLayers", &MovingSpawnable::_groundLayers);
COMPONENT(DestroyIfExist).field("guid", &DestroyIfExist::_guid);

GuidComponent* Spawnable::Guid() const
{
    if (!_guid)
        _guid = Get<GuidComponent>();
    return _guid;
}

std::string Spawnable::identifier() const
{
    return Guid() ? Guid()->guid() : std::string();
}

void Spawnable::SetIdentifier(const std::string& identifier)
{
    if (Guid())
        Guid()->SetGuid(identifier);
}

void Spawnable::Save(Json node)
{
    SceneObject* parent = object().parent();
    SaveDataUtils::SaveSaveables(node, object().GetAllInChildren<ISaveable>(true),
                                 parent ? parent->path() : "");
}

void Spawnable::Load(const Json& node)
{
    SaveDataUtils::LoadSaveables(node, object().GetAllInChildren<ISaveable>(true));
}

SceneObject* MovingSpawnable::FindRoot() const
{
    if (_useGroundColliderChunk) {
        Ray down{transform().position() + Math::up * 0.1f, -Math::up};
        if (std::optional<Hit> hit = Physics::RayCast(down, 0.3f, _groundLayers))
            return &hit->collider->object().root();
    }
    return LevelManager::GetRootAt(transform().position());
}

void MovingSpawnable::OnLateUpdate()
{
    if (!updateChunk || !LevelManager::isReady())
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

static PerRun<std::unordered_map<std::string, Ref<DestroyIfExist>>> existing;

void DestroyIfExist::OnEnable()
{
    if (!_guid)
        _guid = Get<GuidComponent>();
    Ref<DestroyIfExist>& first = (*existing)[_guid ? _guid->guid() : ""];
    if (!first || first->destroyRequested())
        first = this;
    else if (first != this)
        Destroy(&object());
}
