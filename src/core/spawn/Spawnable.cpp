/*
 * Saves and restores an object with the saveable components on and below it, and lets one object
 * per GUID stay. Save and Load hand SaveDataUtils the same set of components. A scale that Load
 * took from a save is kept, so the next Save writes it again.
 */
#include "core/spawn/Spawnable.h"

#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"

#include <unordered_map>

COMPONENT(Spawnable).field("spawnableID", &Spawnable::_spawnableID).field("guid", &Spawnable::_guid);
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

void Spawnable::SetAuthored()
{
    _isAuthored = true;
    _authoredScale = transform().lossyScale();
}

void Spawnable::Save(Json node)
{
    SceneObject* parent = object().parent();
    SaveDataUtils::SaveSaveables(node, object().GetAllInChildren<ISaveable>(true),
                                 parent ? parent->path() : "");
    if (_authoredScale)
        node.Set("scale", SaveData::ToJson(*_authoredScale));
}

void Spawnable::Load(const Json& node)
{
    if (Json scale = node["scale"]; !_isAuthored && SaveData::IsPlace(scale)) {
        _authoredScale = SaveData::ToVector3(scale);
        Vector3 here = transform().lossyScale();
        // Dividing by the present world scale gives the factor for the local one: local 2 with
        // world 6 and a saved 12 becomes 2 * 12 / 6 = 4. A zero on an axis can't be divided by, so
        // the scale then stays.
        if (here.x != 0 && here.y != 0 && here.z != 0)
            transform().SetLocalScale(transform().localScale() * *_authoredScale / here);
    }
    SaveDataUtils::LoadSaveables(node, object().GetAllInChildren<ISaveable>(true));
}

static PerRun<std::unordered_map<std::string, Ref<DestroyIfExist>>> existing;

void DestroyIfExist::OnEnable()
{
    if (!_guid)
        _guid = Get<GuidComponent>();
    // A reference, so that the assignment below lands in the map. An object enabled again finds
    // itself here and stays.
    Ref<DestroyIfExist>& first = (*existing)[_guid ? _guid->guid() : ""];
    if (!first || first->destroyRequested())
        first = this;
    else if (first != this)
        Destroy(&object());
}
