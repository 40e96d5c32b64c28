/*
 * Changes the look of a figure by giving the MeshRenderers of its parts another mesh, colour and
 * materials. Before a skin changes a slot for the first time, SetSkin saves what the slot shows in
 * `_default`. It then goes through all saved slots and shows either what the new skin has for them
 * or what was saved, so skins replace each other instead of adding up.
 */
#include "engine/animation/Skeleton.h"

#include "engine/object/Describe.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

#include <algorithm>

RECORD(Skin::Attachment)
    .field("slot", &Skin::Attachment::slot)
    .field("mesh", &Skin::Attachment::mesh)
    .field("color", &Skin::Attachment::color)
    .field("materials", &Skin::Attachment::materials);

RECORD(Skin).field("name", &Skin::name).field("attachments", &Skin::attachments);
ASSET(SkeletonData).field("skins", &SkeletonData::skins);
COMPONENT(Skeleton).field("data", &Skeleton::_data).check(&Skeleton::Check);

// The pointer leads into `attachments` and may be invalid after the next Add.
const Skin::Attachment* Skin::Find(std::string_view slot) const
{
    auto found = std::find_if(attachments.begin(), attachments.end(),
                              [&](const Attachment& each) { return each.slot == slot; });
    return found == attachments.end() ? nullptr : &*found;
}

void Skin::Add(Attachment attachment)
{
    // Replacing in place keeps one attachment for each slot, which Find relies on.
    if (const Attachment* there = Find(attachment.slot))
        attachments[there - attachments.data()] = std::move(attachment);
    else
        attachments.push_back(std::move(attachment));
}

void Skin::Add(const Skin& other)
{
    for (const Attachment& each : other.attachments)
        Add(each);
}

const std::vector<Skin>& Skeleton::skins() const
{
    // The caller gets a reference, so the empty list has to outlive the call.
    static const std::vector<Skin> none;
    return _data ? _data->skins : none;
}

void Skeleton::Check(FieldReader& reader) const
{
    // Show passes over such slots without a word, so this is where they are told.
    for (const Skin& skin : skins())
        for (const Skin::Attachment& each : skin.attachments)
            if (!FindSlot(each.slot) || !FindSlot(each.slot)->Get<MeshRenderer>())
                reader.Problem(_data->address() + " has something for \"" + each.slot +
                               "\", where no MeshRenderer is");
}

SceneObject* Skeleton::FindSlot(std::string_view slot) const
{
    return object().Find(slot);
}

std::vector<std::string> Skeleton::skinNames() const
{
    std::vector<std::string> names{defaultName};
    for (const Skin& skin : skins())
        names.push_back(skin.name);
    return names;
}

const Skin* Skeleton::FindSkin(std::string_view name) const
{
    // Comes before the data's skins, so one of the same name there can't be reached by it.
    if (name == defaultName)
        return &_default;
    for (const Skin& skin : skins())
        if (skin.name == name)
            return &skin;
    return nullptr;
}

bool Skeleton::SetSkin(std::string_view name)
{
    const Skin* skin = FindSkin(name);
    if (skin)
        SetSkin(*skin);
    return skin;
}

void Skeleton::SetSkin(const Skin& skin)
{
    // A slot that is already saved is left alone; saving it again would keep an earlier skin's
    // look as the default.
    for (const Skin::Attachment& each : skin.attachments)
        if (const SceneObject* slot = _default.Find(each.slot) ? nullptr : FindSlot(each.slot))
            if (const auto* part = slot->Get<MeshRenderer>())
                _default.Add(Skin::Attachment{each.slot, part->mesh, part->color, part->materials});

    std::string name = skin.name;
    // If one skin changed a hat and the next has only a coat, both slots are saved by now: the hat
    // gets its saved look back and the coat shows the new one.
    for (const Skin::Attachment& rest : std::vector(_default.attachments)) {
        const Skin::Attachment* changed = skin.Find(rest.slot);
        Show(changed ? *changed : rest);
    }
    _skinName = std::move(name);
}

void Skeleton::Show(const Skin::Attachment& attachment)
{
    SceneObject* slot = FindSlot(attachment.slot);
    auto* part = slot ? slot->Get<MeshRenderer>() : nullptr;
    if (!part)
        return;
    part->mesh = attachment.mesh;
    part->color = attachment.color;
    part->materials = attachment.materials;
    // A material from SetMaterial outlasts a change of skin and takes the place of the
    // attachment's own materials.
    if (_material && part->mesh)
        part->materials = {_material};
}

void Skeleton::SetMaterial(Material* material)
{
    // Kept for Show, since the loop below reaches only what the parts show now.
    _material = material;
    for (MeshRenderer* part : object().GetAllInChildren<MeshRenderer>(true))
        part->materials = {material};
}
