/*
 * Joins the meshes of the renderers below an object when ManualAwake runs. Those that CanJoin lets
 * through are sorted into looks by IsAlike, and Join turns each look of two or more into one mesh
 * on a new child object. The old renderers are switched off, and the component owns the joined
 * meshes.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

#include <algorithm>

/// Draws everything below it in as few pieces as there are looks, such as a row of fences. None of it may move, go or
/// change its colour by itself afterwards.
struct StaticBatching : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        std::vector<std::vector<MeshRenderer*>> looks;
        for (MeshRenderer* each : object().GetAllInChildren<MeshRenderer>()) {
            if (&each->object() == &object() || !CanJoin(*each))
                continue;
            auto alike = std::find_if(looks.begin(), looks.end(),
                                      [&](const auto& look) { return IsAlike(*look.front(), *each); });
            // The insertion may move the vector's storage, so the iterator is taken anew from
            // insert. The new look gets its first renderer right below, which is why look.front()
            // in the search never meets an empty one.
            if (alike == looks.end())
                alike = looks.insert(alike, std::vector<MeshRenderer*>());
            alike->push_back(each);
        }
        for (const std::vector<MeshRenderer*>& look : looks)
            if (look.size() > 1)
                Join(look);
        co_return;
    }

private:
    static bool CanJoin(const MeshRenderer& each)
    {
        const Material* material = each.MaterialAt(0);
        if (!each.enabled() || !each.mesh || each.color.a < 1 || !each.overrides.all().empty() ||
            (material && material->transparent))
            return false;
        for (int channel = Mesh::firstUvs; channel <= Mesh::lastUvs; ++channel)
            if (!each.mesh->uvs(channel).empty())
                return false;
        return true;
    }

    // Colour isn't compared, since Join hands it on with each part: a red and a blue fence of the
    // same material can share a mesh.
    static bool IsAlike(const MeshRenderer& a, const MeshRenderer& b)
    {
        if (a.materials.size() != b.materials.size() || a.castsShadow != b.castsShadow ||
            a.sortingOrder != b.sortingOrder || a.object().layer() != b.object().layer())
            return false;
        for (size_t i = 0; i < std::max<size_t>(a.materials.size(), 1); ++i)
            if (a.MaterialAt(i) != b.MaterialAt(i))
                return false;
        return true;
    }

    void Join(const std::vector<MeshRenderer*>& alike)
    {
        // Parts are placed relative to this object, the parent of the holder. Without rotation or
        // scale, a fence at x = 13 below an object at x = 10 gets its part at x = 3.
        Matrix4 toOwn = glm::inverse(transform().matrix());
        std::vector<Mesh::Part> parts;
        for (MeshRenderer* each : alike) {
            parts.push_back({each->mesh, toOwn * each->transform().matrix(), each->color});
            each->SetEnabled(false);
        }
        _meshes.push_back(Mesh::Join(parts));

        SceneObject& holder = SceneObject::Create("Static Batch", &object());
        holder.SetLayer(alike.front()->object().layer());
        auto& whole = holder.Add<MeshRenderer>();
        whole.mesh = _meshes.back().get();
        whole.materials = alike.front()->materials;
        whole.castsShadow = alike.front()->castsShadow;
        whole.sortingOrder = alike.front()->sortingOrder;
    }

    std::vector<std::unique_ptr<Mesh>> _meshes;
};
COMPONENT(StaticBatching);
