#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/run/Random.h"

// What artists put on things. Nobody asks for these components, so they have no header.

/// Always shows its face to whoever looks.
struct Billboard : Component {
    void OnUpdate() override
    {
        if (const Camera* camera = Camera::main())
            transform().SetRotation(
                Math::LookRotation(camera->transform().position() - transform().position(), -Math::up));
    }
};

COMPONENT(Billboard);

/// Lets the shaders know for each part of a mesh where the whole stands, so that the wind bends a tree as one.
struct SaveObjectPositionToUV : Component {
    void OnCreate() override
    {
        auto* renderer = Get<MeshRenderer>();
        if (!renderer || !renderer->mesh || uvChannel < Mesh::firstUvs || uvChannel > Mesh::lastUvs)
            return;
        const Mesh& shared = *renderer->mesh;
        _mesh = std::make_unique<Mesh>(shared.vertices(), shared.indices());
        Vector3 place = transform().position();
        _mesh->SetUvs(uvChannel, std::vector<Vector2>(shared.vertices().size(), {place.x, place.z}));
        renderer->mesh = _mesh.get();
    }

    int uvChannel = 2;
    std::unique_ptr<Mesh> _mesh;
};

COMPONENT(SaveObjectPositionToUV).field("uvChannel", &SaveObjectPositionToUV::uvChannel);

/// Keeps how a navigation mesh is to be cleaned by a tool. The surface of that is switched off in the game.
struct NavMeshCleaner : Component {
    void OnCreate() override
    {
        if (surface)
            surface->SetEnabled(false);
    }

    std::vector<Vector3> walkablePoint; // places from which all that is walkable can be reached
    float height = 1;
    float offset = 0;
    int midLayerCount = 3;
    LayerMask editorRaycastLayers;
    LayerMask colliderLayer;
    Ref<NavigationSurface> surface;
};

COMPONENT(NavMeshCleaner)
    .field("walkablePoint", &NavMeshCleaner::walkablePoint)
    .field("height", &NavMeshCleaner::height)
    .field("offset", &NavMeshCleaner::offset)
    .field("midLayerCount", &NavMeshCleaner::midLayerCount)
    .field("editorRaycastLayers", &NavMeshCleaner::editorRaycastLayers)
    .field("colliderLayer", &NavMeshCleaner::colliderLayer)
    .field("surface", &NavMeshCleaner::surface);

/// Gives the pictures below it other faces and other paint by chance.
struct RandomizeSpritesAndMaterials : Component {
    void Randomize()
    {
        if (sprites.empty() || materials.empty())
            return;
        for (SceneObject* child : object().children()) {
            Change(*child);
            if (recursive)
                for (SceneObject* grandchild : child->children())
                    Change(*grandchild);
        }
    }

    void Change(SceneObject& shown)
    {
        if (auto* renderer = shown.Get<SpriteRenderer>()) {
            renderer->sprite = Random::Pick(sprites);
            renderer->materials = {Random::Pick(materials)};
        }
    }

    std::vector<Ref<Sprite>> sprites;
    std::vector<Ref<Material>> materials;
    bool recursive = false; // also the children's children
};

COMPONENT(RandomizeSpritesAndMaterials)
    .field("sprites", &RandomizeSpritesAndMaterials::sprites)
    .field("materials", &RandomizeSpritesAndMaterials::materials)
    .field("recursive", &RandomizeSpritesAndMaterials::recursive)
    .call("Randomize", &RandomizeSpritesAndMaterials::Randomize);
