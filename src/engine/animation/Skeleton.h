#pragma once

#include "engine/assets/Asset.h"
#include "engine/assets/AuthoredNames.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"

#include <string>
#include <vector>

class Material;
class Mesh;
class MeshRenderer;

/// A look of a figure: what some of its parts, the slots, show in place of what they were authored with.
struct Skin {
    struct Attachment {
        std::string slot; // path of the part below the figure
        Ref<Mesh> mesh;   // none leaves the slot empty
        Color color;
        std::vector<Ref<Material>> materials;
    };

    std::string name;
    std::vector<Attachment> attachments; // one for each slot

    const Attachment* Find(std::string_view slot) const;
    /// In the place of what was there for the same slot.
    void Add(Attachment attachment);
    void Add(const Skin& other);
};

using SkinName = Name<"skin", IsAuthoredAt<"SkeletonData.skins.name">>;

/// The skins of a kind of figure:
///
///     { "type": "SkeletonData", "skins": [
///         { "name": "Hat Straw", "attachments": [{ "slot": "Hips/Torso/Head/Hat", "mesh": "meshes/people/StrawHat" }] } ] }
struct SkeletonData : Asset {
    std::vector<Skin> skins;
};

/// Lets a figure change its looks. Animations move its parts, and skins say what the parts are.
class Skeleton : public Component {
public:
    static constexpr const char* defaultName = "default";

    /// "default", which is as it was authored, then those of its data in their order.
    std::vector<std::string> skinNames() const;
    /// False when there is none of that name.
    bool SetSkin(std::string_view name);
    /// Slots that it doesn't know are as authored.
    void SetSkin(const Skin& skin);
    const Skin* FindSkin(std::string_view name) const;
    const std::string& skinName() const { return _skinName; }

    /// Paints all its parts with one material.
    void SetMaterial(Material* material);

    /// The part; none when there is none.
    SceneObject* FindSlot(std::string_view slot) const;

private:
    friend struct Description<Skeleton>;

    const std::vector<Skin>& skins() const;
    void Check(FieldReader& reader) const;
    void Show(const Skin::Attachment& attachment);

    Ref<SkeletonData> _data;
    Skin _default{defaultName, {}}; // what was in the slots that some skin has changed
    std::string _skinName = defaultName;
    Ref<Material> _material;
};
