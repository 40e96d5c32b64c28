#pragma once

#include "core/save/ISaveable.h"
#include "engine/assets/Asset.h"
#include "engine/object/SceneObject.h"

#include <string>

/// A new random identity, like "3f1c9a52-0b7e-4d11-9c3a-6a5d2e8f7b10".
std::string NewGuid();

/// On an object that a save lists with its identity and makes again. Unless one is authored it is a random one, so
/// that any number of them may have one name.
class IMadeBySave {
public:
    virtual ~IMadeBySave() = default;
};

/// What a scene object's saved state is found by. An empty one follows from the next one above it and the names on
/// the way down, so whoever places a template gives an identity to all that is in it.
class GuidComponent : public Component {
public:
    const std::string& guid();
    void GenerateGuid() { _made = NewGuid(); }
    void SetGuid(std::string guid) { _guid = std::move(guid); }
    /// Whether it is the same whenever the game runs. Else it was made up, and only a save can keep it.
    bool isLasting() const { return !_guid.empty() || Above(); }

    /// The one that an empty one follows from.
    GuidComponent* Above() const;

private:
    friend struct Description<GuidComponent>;
    std::string _guid;
    std::string _made; // in place of an empty one; copies make their own
};

/// Of the component on an object; empty when it has none.
std::string GuidOf(const SceneObject& object);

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

/// Whether two references mean the same asset, or both mean none.
inline bool AreSame(const GuidAsset* a, const GuidAsset* b)
{
    return a && b ? *a == *b : a == b;
}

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
