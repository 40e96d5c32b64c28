/*
 * Chooses the map that fits the level and places the player marker, and moves the pointer that
 * flies to quest markers. OnLevelReady() sets the active map, the override position and the
 * reference places, which the later calls build on. Markers are placed by carrying world positions
 * over to the map through places of the same name in both. The pointer either rests
 * half-transparent on the followed quest or flies to a marker and bounces there;
 * KillPointerTween() brings it to a neutral state between these.
 */
#include "screens/tabs/map/MapController.h"

#include "core/levels/LevelSettings.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/utils/ColourExtender.h"
#include "core/utils/FindHero.h"
#include "core/utils/VectorExtender.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/physics/Physics.h"
#include "levels/LevelManager.h"
#include "levels/doors/LevelLoader.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "screens/tabs/MainTabs.h"
#include "screens/tabs/map/MapPanel.h"
#include "screens/tabs/map/MapPlaces.h"
#include "screens/tabs/map/MapQuestInfo.h"
#include "screens/tabs/map/MapQuestMarker.h"
#include "screens/tabs/map/MapUI.h"
#include "ui/widgets/SelectableNotifying.h"

COMPONENT(MapController)
    .needs("playerMarker", &MapController::_playerMarker)
    .field("mapObjects", &MapController::_mapObjects)
    .needs("pointer", &MapController::_pointer)
    .needs("mapPanel", &MapController::_mapPanel);

// Being below 1, this also tells PointerGoTo() that the pointer is only resting and may start
// anew.
static constexpr float followedAlpha = 0.6f;

void MapController::OnCreate()
{
    // Taken before anything moves the pointer, since ResetPointerStartPoint() returns it here.
    _oriPointerPos = _pointer->transform().localPosition();
    TogglePointer(false);
    Messenger::AddPersistentListener<NMainTabSelected, &MapController::OnMainTabSelected>(this);
}

void MapController::OnStart()
{
    Messenger::AddListener<NLevelReady, &MapController::OnLevelReady>(this);
    Messenger::AddListener<NQuestmarkerSelect, &MapController::OnQuestmarkerSelect>(this);
}

void MapController::OnDisable()
{
    KillPointerTween();
    _markerToSelect = nullptr;
    hasInteractedWithMap = false;
}

Transform& MapController::playerMarker() const
{
    return _playerMarker->transform();
}

// ---- The map of the level ----

void MapController::OnLevelReady()
{
    const LevelSettings* level =
        LevelManager::isReady() ? LevelManager::instance()->currentLevelSettings() : nullptr;
    if (!level)
        return;
    SetMap(level->mapType());
    _overrideMapPosition = level->overrideMapPosition();
    std::vector<MapReferenceLocation*> places = Scenes::GetAll<MapReferenceLocation>();
    _activeLocations.assign(places.begin(), places.end());
    _mapPanel->mapQuestInfo()->PointTheWay();
}

void MapController::SetMap(const std::string& mapType)
{
    if (_activeMap) {
        // The right map is already showing, so it is left alone.
        if (_activeMap->name() == mapType)
            return;
        _activeMap->object().SetActive(false);
    }
    _activeMap = nullptr;
    // The first match wins and empty entries are skipped. Without a match no map is active, which
    // the other methods have to allow for.
    for (const Ref<MapUI>& map : _mapObjects)
        if (map && map->name() == mapType && !_activeMap)
            _activeMap = map;
    if (_activeMap)
        _activeMap->object().SetActive(true);
}

void MapController::UpdateMapUI()
{
    if (!_activeMap)
        return;
    _activeMap->UpdateQuestMarkers();
    // A level with an override has one fixed place on the map. Only without one does the marker
    // follow the hero, and an unknown place leaves it where it was.
    if (_overrideMapPosition.empty()) {
        UpdateMarker(playerMarker(), HeroPosition());
    } else if (std::optional<Vector3> place = _activeMap->TryGetLocation(_overrideMapPosition)) {
        playerMarker().SetPosition(*place);
    }
}

/// It stays where it is when the map lacks one of the places around it.
void MapController::UpdateMarker(Transform& marker, Vector3 worldPosition)
{
    using Vector2Extensions::ToVector2XZ;
    // Places that are gone are removed before the points are gathered, because share.point serves
    // as an index into both lists.
    std::erase_if(_activeLocations, [](const auto& location) { return !location; });
    std::vector<Vector2> points;
    for (const Ref<MapReferenceLocation>& location : _activeLocations)
        points.push_back(ToVector2XZ(location->transform().position()));

    std::vector<MapPlaces::Share> shares = MapPlaces::Around(ToVector2XZ(worldPosition), points);
    // The weighted mean of the map places. Shares of 0.25 at x 100 and 0.75 at x 200 give 175. It
    // is summed up apart from the marker, so that leaving early does not move it halfway.
    Vector3 position{0};
    for (const MapPlaces::Share& share : shares) {
        std::optional<Vector3> place = _activeMap->TryGetLocation(_activeLocations[share.point]->name());
        if (!place)
            return;
        position += *place * share.weight;
    }
    // Without shares the sum is still zero, which is no real place.
    if (!shares.empty())
        marker.SetPosition(position);
}

// ---- Quests ----

MapQuestMarker* MapController::GetMarkerByQuestId(const std::string& questId, const std::string& questTaskId)
{
    return questId.empty() || !_activeMap ? nullptr : _activeMap->GetMarkerByQuestId(questId, questTaskId);
}

static const QuestReferenceLocation* FindQuestLocation(const std::string& name)
{
    for (const QuestReferenceLocation* location : Scenes::GetAll<QuestReferenceLocation>())
        if (location->name() == name)
            return location;
    return nullptr;
}

std::optional<Vector3> MapController::GetQuestWorldPos(const MapQuestMarker& marker) const
{
    // The task's id is tried first, then the marker's own name. If the level has neither place,
    // the way out of the level stands in for it.
    const QuestReferenceLocation* location = FindQuestLocation(marker.questTask().questTaskId);
    if (!location)
        location = FindQuestLocation(marker.name());
    if (!location)
        return WayOut();
    Vector3 position = location->transform().position();
    // Drops the place to the ground. From a height of 5 the ray starts at 1005 and reaches down to
    // -995. If it meets no ground, the height becomes 0.
    Ray down{position + Vector3(0, 1000, 0), Vector3(0, -1, 0)};
    std::optional<Hit> ground = Physics::RayCast(down, 2000, {Layers::Mask("Ground")});
    position.y = ground ? ground->point.y : 0;
    return position;
}

/// The door onto the map, else the first one. Whoever is out there needs none.
std::optional<Vector3> MapController::WayOut() const
{
    if (_overrideMapPosition.empty())
        return {};
    std::vector<LevelLoader*> doors = Scenes::GetAll<LevelLoader>();
    auto leadsOnMap = [](const LevelLoader* each) {
        return each->targetLevel() && each->targetLevel()->overrideMapPosition().empty();
    };
    auto door = std::find_if(doors.begin(), doors.end(), leadsOnMap);
    // Falls back to the first door; the same test again then catches a level without doors.
    if (door == doors.end())
        door = doors.begin();
    if (door == doors.end())
        return {};
    return (*door)->transform().position();
}

void MapController::OnQuestmarkerSelect(NQuestmarkerSelect& message)
{
    // Stops the pointer on deselection too, so it does not fly on to a marker that was left.
    KillPointerTween();
    hasInteractedWithMap = true;
    MainTabs* tabs = _mapPanel->mainTabs();
    if (!message.isSelected) {
        if (tabs)
            tabs->ResetInteractable();
        return;
    }
    _mapPanel->HideTutorial(false);
    if (tabs)
        tabs->SetOnlyOneInteractable(*_mapPanel);
    // While the quest info is showing, the pointer stays where it is.
    if (!_mapPanel->mapQuestInfo()->isShowing())
        PointerGoTo(message.markerPosition);
}

// ---- The pointer ----

void MapController::TogglePointer(bool show)
{
    _pointer->object().SetActive(show);
}

void MapController::SetPointerAlpha(float alpha)
{
    ColourExtender::SetAlpha(*_pointer, alpha);
}

void MapController::KillPointerTween()
{
    _pointerMoveTween.Kill();
    _pointerBounceTween.Kill();
    // A killed tween can leave the pointer enlarged or mirrored. Callers that want another scale
    // or alpha must set it after this call.
    _pointer->transform().SetLocalScale(Vector3(1));
    SetPointerAlpha(1);
}

void MapController::ResetPointerStartPoint(bool forceReset)
{
    // Unless forced, a followed quest keeps its pointer.
    if (!forceReset && !_mapPanel->mapQuestInfo()->currentQuestId().empty())
        return;
    KillPointerTween();
    _pointer->transform().SetLocalPosition(_oriPointerPos);
    TogglePointer(false);
}

void MapController::SetPointerStartPos()
{
    const MapQuestInfo& followed = *_mapPanel->mapQuestInfo();
    if (followed.currentQuestId().empty())
        return;
    if (MapQuestMarker* marker =
            GetMarkerByQuestId(followed.currentQuestId(), followed.currentQuestTaskId())) {
        _pointer->transform().SetPosition(marker->transform().position());
        TogglePointer(true);
    }
    // Set last, so that the resting pointer is fainter than one in flight.
    SetPointerAlpha(followedAlpha);
}

void MapController::CheckPointerToggle()
{
    const MapQuestInfo& followed = *_mapPanel->mapQuestInfo();
    if (followed.currentQuestId().empty() || followed.currentQuestTaskId().empty())
        return;
    // A finished task no longer holds the pointer, hence the forced reset; otherwise it goes back
    // to the marker.
    if (QuestSaveDataManager::GetQuestTaskStatus(followed.currentQuestId(), followed.currentQuestTaskId()) ==
        QuestTaskStatus::Completed)
        ResetPointerStartPoint(true);
    else
        SetPointerStartPos();
}

void MapController::SetPointerGoToPoint(const std::string& questId, bool selectMarker)
{
    MapQuestMarker* marker = GetMarkerByQuestId(questId, "");
    if (!marker)
        return;
    if (selectMarker)
        _markerToSelect = marker;
    PointerGoTo(marker->transform().position());
}

void MapController::PointerGoTo(Vector2 position)
{
    Transform& pointer = _pointer->transform();
    Vector2 way = position - Vector2(pointer.position());
    // A hidden or fully opaque pointer that is already at the goal needs no flight. A visible one
    // at 0.6 goes on even without any distance, and so becomes opaque and bounces.
    bool isSettled = !_pointer->object().activeInHierarchy() || _pointer->color().a == 1;
    if (glm::dot(way, way) < 1e-10f && isSettled)
        return;
    KillPointerTween();
    // Must follow KillPointerTween(), which sets the scale back to 1.
    pointer.SetLocalScale({way.x > 0 ? -1 : 1, 1, 1}); // it looks where it flies
    TogglePointer(true);
    _pointerMoveTween = Tween::Move(pointer, Vector3(position, 0), 0.2f)
                            .SetEase(Ease::OutCirc)
                            .SetRealTime()
                            .OnComplete(this, &MapController::Bounce);
}

void MapController::Bounce()
{
    Transform& pointer = _pointer->transform();
    // Multiplying x keeps the mirroring: -1 grows to -1.2, not to 1.2. The six loops alternate, so
    // the last one ends at the starting size.
    Vector3 larger(pointer.localScale().x * 1.2f, 1.2f, 1.2f);
    _pointerBounceTween = Tween::Scale(pointer, larger, 0.3f).SetLoops(6, true).SetRealTime();
    // The exchange empties the field, so that a later bounce does not select the same marker
    // again.
    if (Ref<MapQuestMarker> marker = std::exchange(_markerToSelect, nullptr); marker && marker->selectable())
        marker->selectable()->Select();
}
