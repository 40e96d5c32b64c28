#pragma once

#include "core/save/Guid.h"
#include "engine/assets/AuthoredNames.h"

/// The spawnableID of a template.
using SpawnableName = Name<"spawnable", IsAuthoredAt<"Spawnable.spawnableID">>;

/// On every template whose copies are saved and made again from the save.
class Spawnable : public Component, public IMadeBySave {
public:
    /// Which template it is.
    const std::string& spawnableID() const { return _spawnableID; }
    /// The GUID of the object.
    std::string identifier() const;
    void SetIdentifier(const std::string& identifier);

    /// The records of everything on and below the object that saves.
    virtual void Save(Json node);
    virtual void Load(const Json& node);

private:
    friend struct Description<Spawnable>;

    GuidComponent* Guid() const;

    std::string _spawnableID;
    mutable Ref<GuidComponent> _guid;
};

/// Keeps one object for each GUID: later ones destroy themselves.
class DestroyIfExist : public Component {
public:
    void OnEnable() override;

private:
    friend struct Description<DestroyIfExist>;
    Ref<GuidComponent> _guid;
};
