#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

#include <string>

class CanvasGroup;
class Image;
class Label;
class MainQuestsSettings;
class MapController;
class MapPanel;
class MapQuestMarker;
class QuestSettings;
class Sprite;
class StandardButton;
struct COpenMapQuestInfo;
struct NQuestTaskStatusChanged;

/// The note beside a marker of the map: what is to be done there. The player follows the task that he looked at last: an
/// arrow in the game leads there until something becomes of it.
class MapQuestInfo : public Component {
public:
    const std::string& currentQuestId() const { return _currentQuestId; }
    const std::string& currentQuestTaskId() const { return _currentQuestTaskId; }
    bool isShowing() const;

    /// Once.
    void AddListeners();
    void Hide();
    /// The arrow leads to the task that the player follows, also in another level.
    void PointTheWay() const;

    void OnDisable() override;

private:
    friend struct Description<MapQuestInfo>;

    void OnOpenMapQuestInfo(COpenMapQuestInfo& message);
    void Show(const QuestSettings& quest, const COpenMapQuestInfo& message);
    Vector2 KeptOnMap(Vector2 position) const;
    Sprite* GetIcon(const QuestSettings& quest) const;
    void OnQuestTaskChanged(NQuestTaskStatusChanged& message);
    void Forget();
    void OnClickShowInLog(StandardButton&);
    void ToggleShowInLog(bool isSelected);

    Ref<Image> _icon;
    Ref<Label> _title;
    Ref<Label> _description;
    Ref<StandardButton> _btnShowInLog;
    Ref<StandardButton> _btnClose;
    Ref<SceneObject> _underlineShowInLog;
    Ref<MainQuestsSettings> _mainQuestsSettings;
    Ref<Sprite> _mainQuestSprite;
    Ref<Sprite> _sideQuestSprite;
    Ref<CanvasGroup> _canvasGroup;
    Ref<MapController> _mapController;
    Ref<MapPanel> _mapPanel;

    std::string _currentQuestId; // that the player follows
    std::string _currentQuestTaskId;
    bool _isListenersAdded = false;
    Ref<MapQuestMarker> _currentMarker;
};
