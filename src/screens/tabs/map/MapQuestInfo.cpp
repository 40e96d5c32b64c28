/*
 * Fills, places and fades the note beside a quest marker, and remembers which quest and task the
 * player follows. The message from a marker opens it, which also asks for the arrow in the level
 * and switches the map's pointer off; Hide brings the pointer back and returns the selection to
 * the marker. What is followed outlasts the hiding and ends when that task changes its status or a
 * save is loaded. The fades share one canvas group, so each one first stops the one before.
 */
#include "screens/tabs/map/MapQuestInfo.h"

#include "core/messages/StoryMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "progress/quests/QuestSettings.h"
#include "screens/tabs/MainTabs.h"
#include "screens/tabs/QuestPanel.h"
#include "screens/tabs/map/MapController.h"
#include "screens/tabs/map/MapPanel.h"
#include "screens/tabs/map/MapQuestMarker.h"
#include "ui/buttons/StandardButton.h"
#include "ui/widgets/SelectableNotifying.h"

COMPONENT(MapQuestInfo)
    .needs("icon", &MapQuestInfo::_icon)
    .needs("title", &MapQuestInfo::_title)
    .needs("description", &MapQuestInfo::_description)
    .needs("btnShowInLog", &MapQuestInfo::_btnShowInLog)
    .needs("btnClose", &MapQuestInfo::_btnClose)
    .needs("underlineShowInLog", &MapQuestInfo::_underlineShowInLog)
    .needs("mainQuestsSettings", &MapQuestInfo::_mainQuestsSettings)
    .needs("mainQuestSprite", &MapQuestInfo::_mainQuestSprite)
    .needs("sideQuestSprite", &MapQuestInfo::_sideQuestSprite)
    .needs("canvasGroup", &MapQuestInfo::_canvasGroup)
    .needs("mapController", &MapQuestInfo::_mapController)
    .needs("mapPanel", &MapQuestInfo::_mapPanel);

static constexpr float fade = 0.4f;

bool MapQuestInfo::isShowing() const
{
    // When the fade in begins, the object is already active with an alpha of 0, which does not
    // count as showing yet.
    return object().activeInHierarchy() && _canvasGroup->alpha() > 0;
}

void MapQuestInfo::AddListeners()
{
    // Adding them twice would run each handler twice for one click or message.
    if (std::exchange(_isListenersAdded, true))
        return;
    _btnShowInLog->onClickDirect.Add(this, &MapQuestInfo::OnClickShowInLog);
    _btnClose->onClickDirect.Add(this, [this](StandardButton&) { Hide(); });
    // A button without this component still works, but gets no underline and leaves the tabs
    // alone.
    if (auto* selectable = _btnShowInLog->Get<SelectableNotifying>()) {
        selectable->onSelected.Add(this, [this](Transform&) { ToggleShowInLog(true); });
        selectable->onDeselected.Add(this, [this](Transform&) { ToggleShowInLog(false); });
    }
    _underlineShowInLog->SetActive(false);
    Messenger::AddPersistentListener<COpenMapQuestInfo, &MapQuestInfo::OnOpenMapQuestInfo>(this);
    Messenger::AddPersistentListener<NQuestTaskStatusChanged, &MapQuestInfo::OnQuestTaskChanged>(this);
    PersistentDataManager::onLoad().Add(this, &MapQuestInfo::Forget); // another game
}

void MapQuestInfo::OnDisable()
{
    Tween::KillAll(_canvasGroup.get());
}

// ---- Opening and closing ----

void MapQuestInfo::OnOpenMapQuestInfo(COpenMapQuestInfo& message)
{
    if (message.questId.empty())
        return;
    _currentQuestId = message.questId;
    _currentMarker = message.marker;
    const QuestMasterSettings* all = QuestMasterSettings::instance();
    if (const QuestSettings* quest = all ? all->TryGetQuest(message.questId) : nullptr)
        Show(*quest, message);
    Messenger::Dispatch(CTriggerQuestDirection{
        .show = true, .worldPos = _mapController->GetQuestWorldPos(message.marker->name())});
    _mapController->TogglePointer(false);
}

/// Beside a marker at the edge it moves inwards.
Vector2 MapQuestInfo::KeptOnMap(Vector2 position) const
{
    // Each bound is where an edge of the note meets the same edge of the map. With a map from -500
    // to 500 and a note from -100 to 100, x stays within -400 and 400, so a marker at 480 puts the
    // note at 400. The note must not be larger than the map, or the bounds would cross.
    Rect own = RectTransform::Of(object()).rect(), map = RectTransform::Of(*object().parent()).rect();
    return glm::clamp(position, Vector2(map.x - own.x, map.y - own.y),
                      Vector2(map.xMax() - own.xMax(), map.yMax() - own.yMax()));
}

void MapQuestInfo::Show(const QuestSettings& quest, const COpenMapQuestInfo& message)
{
    _currentQuestTaskId = message.questTaskId;
    if (const QuestTaskData* task = quest.TryGetTask(message.questTaskId))
        _title->SetText(quest.GetTaskNameText(*task));
    _description->SetText(quest.GetDescriptionText());
    _icon->SetSprite(GetIcon(quest));
    transform().SetLocalPosition(Vector3(KeptOnMap(message.markerPosition), 0));

    // If the last Hide is still fading, its end would switch the reopened note off again.
    Tween::KillAll(_canvasGroup.get());
    _canvasGroup->SetAlpha(0);
    object().SetActive(true);
    // Real time keeps the fade going while the game's time stands still. The button is selected
    // only at the end, which by way of ToggleShowInLog also underlines it and limits the tabs.
    Tween::Fade(*_canvasGroup, 1, fade).SetRealTime().OnComplete(this, [this] {
        _btnShowInLog->selectable().Select();
    });
}

Sprite* MapQuestInfo::GetIcon(const QuestSettings& quest) const
{
    // A quest that the main quest settings do not have counts as a side quest.
    return _mainQuestsSettings->Has(quest) ? _mainQuestSprite : _sideQuestSprite;
}

void MapQuestInfo::Hide()
{
    Tween::KillAll(_canvasGroup.get());
    // The object stays active until the fade ends, and MapPanel::CanCloseWithCancel relies on that
    // state. Only then does the marker get the selection, so that a gamepad goes on from where it
    // was.
    Tween::Fade(*_canvasGroup, 0, fade).SetRealTime().OnComplete(this, [this] {
        object().SetActive(false);
        if (_currentMarker && _currentMarker->selectable())
            _currentMarker->selectable()->Select();
    });
    // The pointer is back at once, without waiting for the fade.
    _mapController->TogglePointer(true);
}

// ---- The quest that the player follows ----

void MapQuestInfo::OnQuestTaskChanged(NQuestTaskStatusChanged& message)
{
    // Other tasks of the same quest leave the arrow alone. For the followed one any change ends
    // it, whatever the new status is.
    if (!message.quest || message.quest->guid() != _currentQuestId || message.taskGuid != _currentQuestTaskId)
        return;
    Messenger::Dispatch(CTriggerQuestDirection{.show = false});
    Forget();
}

void MapQuestInfo::Forget()
{
    // Only the ids go. The marker is kept, since a later Hide still gives it the selection.
    _currentQuestId.clear();
    _currentQuestTaskId.clear();
}

// ---- On to the quest log ----

void MapQuestInfo::ToggleShowInLog(bool isSelected)
{
    _underlineShowInLog->SetActive(isSelected);
    MainTabs* tabs = _mapPanel->mainTabs();
    if (!tabs)
        return;
    // The limit has to be lifted on deselecting, or the other tabs would stay locked.
    if (isSelected)
        tabs->SetOnlyOneInteractable(*_mapPanel);
    else
        tabs->ResetInteractable();
}

void MapQuestInfo::OnClickShowInLog(StandardButton&)
{
    auto* log = UIController::Find<QuestPanel>();
    // After Forget there is no quest to show, so the click does nothing.
    if (_currentQuestId.empty() || !log || !_mapPanel->mainTabs())
        return;
    // The log is told its quest before it opens.
    log->PreSetQuestInfo(_currentQuestId);
    _mapPanel->mainTabs()->OpenQuests();
}
