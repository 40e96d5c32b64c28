#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/tween/TweenSlot.h"

#include <optional>
#include <string>
#include <vector>

class Image;
class MapPanel;
class MapQuestMarker;
class MapReferenceLocation;
class MapUI;
struct NQuestmarkerSelect;

/// Shows the map that belongs to the level, the hero's place on it, and a pointer that flies to what the player chooses.
class MapController : public Component {
public:
    /// A marker was chosen since the map was opened.
    bool hasInteractedWithMap = false;

    /// By the name of its object; none when there is no such map.
    void SetMap(const std::string& mapType);
    void UpdateMapUI();
    Transform& playerMarker() const;

    /// Any open one of the quest when no task is given. May be none.
    MapQuestMarker* GetMarkerByQuestId(const std::string& questId, const std::string& questTaskId);
    /// Where the level has the task of the marker: at the place that is called like the task, else at the one that is
    /// called like the marker, else behind the way out. None when nobody knows.
    std::optional<Vector3> GetQuestWorldPos(const MapQuestMarker& marker) const;

    // ---- The pointer ----

    void SetPointerGoToPoint(const std::string& questId, bool selectMarker);
    void PointerGoTo(Vector2 position);
    /// To the marker of the quest that the player follows.
    void SetPointerStartPos();
    /// The same, unless the task is done: then the pointer rests.
    void CheckPointerToggle();
    /// Lets it rest. It stays with a quest that the player follows unless it is forced.
    void ResetPointerStartPoint(bool forceReset);
    void TogglePointer(bool show);

    void OnCreate() override;
    void OnStart() override;
    void OnDisable() override;

private:
    friend struct Description<MapController>;

    void OnLevelReady();
    std::optional<Vector3> WayOut() const;
    void UpdateMarker(Transform& marker, Vector3 worldPosition);
    void OnQuestmarkerSelect(NQuestmarkerSelect& message);
    void OnMainTabSelected() { ResetPointerStartPoint(false); }
    void Bounce();
    void KillPointerTween();
    void SetPointerAlpha(float alpha);

    Ref<SceneObject> _playerMarker;
    std::vector<Ref<MapUI>> _mapObjects;
    Ref<Image> _pointer;
    Ref<MapPanel> _mapPanel;

    Ref<MapUI> _activeMap;
    std::string _overrideMapPosition; // the place where the hero is shown in this level
    std::vector<Ref<MapReferenceLocation>> _activeLocations;

    Vector3 _oriPointerPos{0}; // on the map
    TweenSlot _pointerMoveTween;
    TweenSlot _pointerBounceTween;
    Ref<MapQuestMarker> _markerToSelect; // once the pointer is there
};
