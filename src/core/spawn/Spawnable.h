#pragma once

#include "core/save/Guid.h"
#include "engine/assets/AuthoredNames.h"

#include <optional>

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

    /// It stands in a scene as designers placed it. What they gave it goes with it, also into scenes that don't have
    /// it.
    void SetAuthored();
    bool isAuthored() const { return _isAuthored; }

    /// The records of everything on and below the object that saves.
    virtual void Save(Json node);
    virtual void Load(const Json& node);

private:
    friend struct Description<Spawnable>;

    GuidComponent* Guid() const;

    std::string _spawnableID;
    bool _isAuthored = false;
    std::optional<Vector3> _authoredScale; // in the world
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
