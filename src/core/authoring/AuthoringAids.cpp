#include "core/authoring/TodoListComponent.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/run/PerRun.h"

// What helps makers with a scene and does nothing, or hardly anything, when it is played. Code never asks for these
// components, so they have no header.

RECORD(TodoTask)
    .field("description", &TodoTask::_description)
    .field("department", &TodoTask::department)
    .field("status", &TodoTask::status);

COMPONENT(TodoListComponent).field("tasks", &TodoListComponent::_tasks);

/// Goes as a whole when a tool takes it out.
struct DebugSceneObject : EditorOnlyBehaviour {
    void OnDelete() override { DestroyNow(&object()); }
};
COMPONENT(DebugSceneObject);

/// Is there for makers, and gone as soon as the scene is played.
struct DeactivateInPlayMode : Component {
    void OnCreate() override { object().SetActive(false); }
};
COMPONENT(DeactivateInPlayMode);

struct EditorOnlySceneObject : DeactivateInPlayMode {};
COMPONENT(EditorOnlySceneObject);

/// In which builds the object is.
struct RemoveFromBuild : EditorOnlyBehaviour {
    bool includeInBuild() const { return _includeInMainBuild; }

    bool _includeInMainBuild = false;
    bool _includeInLegacyDemoBuild = false;
    bool _includeInStandBuild = false;
    bool _includeInExtendedDemoBuild = false;
    bool _stripFromSwitch = false;
    bool _mobileOnly = false;
};
COMPONENT(RemoveFromBuild)
    .field("includeInMainBuild", &RemoveFromBuild::_includeInMainBuild)
    .field("includeInLegacyDemoBuild", &RemoveFromBuild::_includeInLegacyDemoBuild)
    .field("includeInStandBuild", &RemoveFromBuild::_includeInStandBuild)
    .field("includeInExtendedDemoBuild", &RemoveFromBuild::_includeInExtendedDemoBuild)
    .field("stripFromSwitch", &RemoveFromBuild::_stripFromSwitch)
    .field("mobileOnly", &RemoveFromBuild::_mobileOnly);

/// What tools leave alone.
struct LockTransPosVX : EditorOnlyBehaviour {
    void OnCreate() override { HideScript(); }
    void HideScript() { isHidden = true; }

    static void SetUseIsUnselectable(bool used) { useIsUnselectable->isOn = used; }
    struct Switch {
        bool isOn = true;
    };
    static inline PerRun<Switch> useIsUnselectable;

    bool isPositionLocked = false;
    bool isRotationLocked = false;
    bool isScaleLocked = false;
    bool isUnselectable = false;
    bool isHidden = false; // from the list of components
};
COMPONENT(LockTransPosVX)
    .field("isPositionLocked", &LockTransPosVX::isPositionLocked)
    .field("isRotationLocked", &LockTransPosVX::isRotationLocked)
    .field("isScaleLocked", &LockTransPosVX::isScaleLocked)
    .field("isUnselectable", &LockTransPosVX::isUnselectable);

struct CopyMesh : EditorOnlyBehaviour {
    Ref<Mesh> _targetMesh;
};
COMPONENT(CopyMesh).field("targetMesh", &CopyMesh::_targetMesh);

struct FieldFlowerRandomizer : EditorOnlyBehaviour {
    std::vector<Ref<Material>> _flowerMaterials;
    std::vector<Ref<SpriteRenderer>> _flowerRenderers;
    std::vector<Ref<SceneObject>> _flowerTransforms;
};
COMPONENT(FieldFlowerRandomizer)
    .field("flowerMaterials", &FieldFlowerRandomizer::_flowerMaterials)
    .field("flowerRenderers", &FieldFlowerRandomizer::_flowerRenderers)
    .field("flowerTransforms", &FieldFlowerRandomizer::_flowerTransforms);

struct PlaceOnGroundEditorScript : EditorOnlyBehaviour {
    LayerMask _groundLayers{0};
};
COMPONENT(PlaceOnGroundEditorScript).field("groundLayers", &PlaceOnGroundEditorScript::_groundLayers);

// ---- Marks ----

struct DecalGizmo : EditorOnlyBehaviour {};
COMPONENT(DecalGizmo);

struct GenericGizmo : EditorOnlyBehaviour {
    std::string _defaultModelPath = "Assets/Resources/Gizmos/Gizmos.fbx";
    Ref<Mesh> _model;
    Ref<Mesh> _selectedMesh;
    float size = 1;
    Vector3 _offset{0};
    bool _solid = false;
    bool _selectedOnly = false;
    Color _color;
};
COMPONENT(GenericGizmo)
    .field("defaultModelPath", &GenericGizmo::_defaultModelPath)
    .field("model", &GenericGizmo::_model)
    .field("selectedMesh", &GenericGizmo::_selectedMesh)
    .field("size", &GenericGizmo::size)
    .field("offset", &GenericGizmo::_offset)
    .field("solid", &GenericGizmo::_solid)
    .field("selectedOnly", &GenericGizmo::_selectedOnly)
    .field("color", &GenericGizmo::_color);

struct QuestMarkerGizmo : EditorOnlyBehaviour {
    float size = 1;
    Ref<Mesh> _gizmoMesh;
};
COMPONENT(QuestMarkerGizmo)
    .field("size", &QuestMarkerGizmo::size)
    .field("gizmoMesh", &QuestMarkerGizmo::_gizmoMesh);

/// The room that an object takes up.
struct BoundsGizmo : EditorOnlyBehaviour {
    void GrabBoundsValues()
    {
        if (auto* renderer = Get<MeshRenderer>()) {
            _centerPoint = renderer->bounds().center;
            _size = renderer->bounds().extents * 2.0f;
        }
    }

    Vector3 _centerPoint{0};
    Vector3 _size{0};
};
COMPONENT(BoundsGizmo)
    .field("centerPoint", &BoundsGizmo::_centerPoint)
    .field("size", &BoundsGizmo::_size)
    .call("GrabBoundsValues", &BoundsGizmo::GrabBoundsValues);

// ---- Figures that stand still ----

/// Joins the parts of a figure, as it stands, into one mesh.
struct BakeIntoStaticMesh : Component {
    void Bake()
    {
        std::vector<Mesh::Part> parts;
        Matrix4 toOwn = glm::inverse(transform().matrix());
        std::vector<MeshRenderer*> renderers = object().GetAllInChildren<MeshRenderer>();
        std::erase_if(renderers, [](const MeshRenderer* each) { return !each->mesh; });
        if (renderers.empty())
            return;
        for (const MeshRenderer* each : renderers)
            parts.push_back({each->mesh, toOwn * each->transform().matrix(), each->color});
        std::vector<Ref<Material>> materials = renderers.front()->materials;
        _mesh = Mesh::Join(parts);
        for (MeshRenderer* each : renderers)
            DestroyNow(each);
        auto& whole = object().Add<MeshRenderer>();
        whole.mesh = _mesh.get();
        materials.resize(std::min<size_t>(materials.size(), 1)); // the mesh is one piece
        whole.materials = materials;
        if (_rigToRemove)
            DestroyNow(_rigToRemove.get());
    }

    Ref<SceneObject> _rigToRemove;
    std::unique_ptr<Mesh> _mesh;
};
COMPONENT(BakeIntoStaticMesh)
    .field("rigToRemove", &BakeIntoStaticMesh::_rigToRemove)
    .call("Bake", &BakeIntoStaticMesh::Bake);
