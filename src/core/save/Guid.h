#pragma once

#include "core/save/ISaveable.h"
#include "engine/assets/Asset.h"
#include "engine/object/SceneObject.h"

#include <string>

/// A new random identity, like "3f1c9a52-0b7e-4d11-9c3a-6a5d2e8f7b10".
std::string NewGuid();

/// What a scene object's saved state is found by. Authored ones are stable; an empty one is made up at first
/// use.
class GuidComponent : public Component {
public:
    const std::string& guid();
    void GenerateGuid() { _guid = NewGuid(); }
    void SetGuid(std::string guid) { _guid = std::move(guid); }

private:
    friend struct Description<GuidComponent>;
    std::string _guid;
};

/// For objects that are made from templates.
class TemplateGuidComponent : public GuidComponent {};

/// A data asset that is the same as every other with its GUID.
class GuidAsset : public Asset {
public:
    const std::string& guid() const { return _guid; }
    bool operator==(const GuidAsset& other) const { return _guid == other._guid; }

private:
    friend struct Description<GuidAsset>;
    std::string _guid;
};

/// Base of saving components: known by the GUID of their object.
class Saver : public Component, public ISaveable {
public:
    std::string identifier() const override;

protected:
    friend struct Description<Saver>;
    mutable Ref<GuidComponent> _guid; // that of the same object unless set
};

/// Keeps whether its object is active.
class DisableStateSaveable : public Saver {
public:
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;
};
