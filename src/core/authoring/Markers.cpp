#include "core/authoring/EditorOnlyBehaviour.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Describe.h"

// Tell makers and their tools something of an object, and do nothing when it is played. Code never asks for these
// components, so they have no header.

// ---- Objects that tools treat in their own way ----

/// Is only seen from afar.
struct VistasTag : EditorOnlyBehaviour {};
COMPONENT(VistasTag);

/// Somebody can help the hero here.
struct HelperSpot : EditorOnlyBehaviour {};
COMPONENT(HelperSpot);

/// Here a card shows what the hero gets.
struct ReceiveItemPopupTrigger : EditorOnlyBehaviour {};
COMPONENT(ReceiveItemPopupTrigger);

/// Is not in pictures without the screens.
struct HideIfUIHidden : EditorOnlyBehaviour {};
COMPONENT(HideIfUIHidden);

/// Counts when navigation meshes are baked.
struct NavMeshGenerationMarker : EditorOnlyBehaviour {};
COMPONENT(NavMeshGenerationMarker);

/// May stand across the border between two pieces of a level.
struct IgnoreChunkBoundryCheck : EditorOnlyBehaviour {};
COMPONENT(IgnoreChunkBoundryCheck);

/// Stays whole where a level is cut into pieces.
struct LevelSplitBlocker : EditorOnlyBehaviour {
    Rect _coveredArea;
    bool _includeSelf = false;
};
COMPONENT(LevelSplitBlocker)
    .field("coveredArea", &LevelSplitBlocker::_coveredArea)
    .field("includeSelf", &LevelSplitBlocker::_includeSelf);

// ---- What tools work with ----

/// Cuts a level into pieces.
struct EditorLevelSplitter : EditorOnlyBehaviour {};
COMPONENT(EditorLevelSplitter);

/// Opens the scenes that stay, beside a level's.
struct LevelPersistentLoader : EditorOnlyBehaviour {};
COMPONENT(LevelPersistentLoader);

struct AnimationControllerTools : EditorOnlyBehaviour {};
COMPONENT(AnimationControllerTools);

struct RandomScaleRangeFramerate : EditorOnlyBehaviour {};
COMPONENT(RandomScaleRangeFramerate);

struct NavMeshRaycastTester : EditorOnlyBehaviour {};
COMPONENT(NavMeshRaycastTester);

/// Takes pictures of the game with a camera of its own.
struct RecordingTools : EditorOnlyBehaviour {
    static bool IsRecordingToolsEnabled() { return false; } // there are none in the game itself

    Ref<SceneObject> recordingCameraPrefab;
};
COMPONENT(RecordingTools).field("recordingCameraPrefab", &RecordingTools::recordingCameraPrefab);

/// Keeps what else a tool needs.
struct InspectorReferences : EditorOnlyBehaviour {};
COMPONENT(InspectorReferences);

struct InspectorPluginReferences : EditorOnlyBehaviour {};
COMPONENT(InspectorPluginReferences);

struct BetterSelectionBase : EditorOnlyBehaviour {};
COMPONENT(BetterSelectionBase);

struct TimescaleCheater : EditorOnlyBehaviour {};
COMPONENT(TimescaleCheater);

struct ResetSteamAchievements : EditorOnlyBehaviour {};
COMPONENT(ResetSteamAchievements);

/// Tries how a level's navigation mesh is baked.
struct EditorLevelNavMeshTester : EditorOnlyBehaviour {
    LayerMask _colliderLayer{0};
    Ref<NavigationSurface> _surface;
    std::vector<Ref<NavMeshGenerationMarker>> _generationMarkers;
};
COMPONENT(EditorLevelNavMeshTester)
    .field("colliderLayer", &EditorLevelNavMeshTester::_colliderLayer)
    .field("surface", &EditorLevelNavMeshTester::_surface)
    .field("generationMarkers", &EditorLevelNavMeshTester::_generationMarkers);

// ---- What stands in scenes and only holds something ----

/// The numbers by which sounds tell surfaces, people and moods apart.
struct AudioParameterEnums : Component {};
COMPONENT(AudioParameterEnums);

/// Objects for each way in which a Nintendo console is held.
struct NintendoInputStyleSelector : Component {
    Ref<SceneObject> _handheld;
    Ref<SceneObject> _dualJoyCons;
    Ref<SceneObject> _singleJoyConLeft;
    Ref<SceneObject> _singleJoyConRight;
    Ref<SceneObject> _pro;
};
COMPONENT(NintendoInputStyleSelector)
    .field("handheld", &NintendoInputStyleSelector::_handheld)
    .field("dualJoyCons", &NintendoInputStyleSelector::_dualJoyCons)
    .field("singleJoyConLeft", &NintendoInputStyleSelector::_singleJoyConLeft)
    .field("singleJoyConRight", &NintendoInputStyleSelector::_singleJoyConRight)
    .field("pro", &NintendoInputStyleSelector::_pro);
