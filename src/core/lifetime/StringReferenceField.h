#pragma once

#include "engine/assets/Assets.h"
#include "engine/object/Form.h"

class CopyMap;
class FieldReader;
class Material;
class Recording;
class Sprite;
class Texture;

/// Names a file of content, which isn't loaded before somebody asks for it. Designers write its address.
struct StringReference {
    std::string path;
    bool isInResources = false; // it can be loaded from there
    std::string resourcesPath;

    /// That of the file, without folder and ending.
    std::string AssetName() const;
};

template <class T>
struct StringReferenceField : StringReference {
    /// None when there is nothing to load.
    T* value() const { return LoadFromResources(); }
    T* LoadFromResources() const { return canLoad() ? Assets::Load<T>(resourcesPath) : nullptr; }

    /// Answers in a later frame, or at once when there is nothing to load.
    void LoadFromResourcesAsync(Delegate<T*> callback) const
    {
        if (!canLoad())
            return callback(nullptr);
        Assets::LoadAsync(resourcesPath, {nullptr, [callback](const AssetResult& result) {
                                              callback(ObjectAs<T>(result.asset));
                                          }});
    }

private:
    bool canLoad() const { return isInResources && !resourcesPath.empty(); }
};

using StringReferenceMaterial = StringReferenceField<Material>;
using StringReferenceTexture2D = StringReferenceField<Texture>;
using StringReferenceSprite = StringReferenceField<Sprite>;
using StringReferenceSceneObject = StringReferenceField<SceneObject>;
using StringReferenceAudioClip = StringReferenceField<Recording>;

/// Scenes are opened by their names, and never loaded like the others.
struct StringReferenceScene : StringReferenceField<Object> {
    std::string SceneName() const { return AssetName(); }
};

namespace Value {

void ReadStringReference(const Json& json, StringReference& value, FieldReader& reader);

template <class T>
requires std::is_base_of_v<StringReference, T>
struct Kind<T> {
    static constexpr const char* form = "address of a file";
    static void Read(const Json& json, T& value, FieldReader& reader)
    {
        ReadStringReference(json, value, reader);
    }
    static Json Write(const T& value) { return value.path; }
    static void Copy(const T& from, T& to, const CopyMap&) { to = from; }
};

} // namespace Value
