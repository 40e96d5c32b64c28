/*
 * Takes the map tab from opening to closing: the controller refreshes the map and places the
 * pointer, and once the tab is fully shown the eye is drawn to a prepared quest or else to the
 * hero. Initialise has to come first, since it connects the note and the persistent messages.
 * Hiding and disabling both end the listeners of the showing and reset the pointer. The gamepad
 * hint follows the device in use until it is put away for good.
 */
#include "screens/tabs/map/MapPanel.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "input/navigation/ControllerType.h"
#include "input/prompts/InputLocalisedTextMapping.h"
#include "input/prompts/PromptPaths.h"
#include "progress/inventory/ItemId.h"
#include "screens/tabs/map/MapController.h"
#include "screens/tabs/map/MapQuestInfo.h"
#include "screens/tabs/map/MapQuestMarker.h"
#include "ui/buttons/StandardButton.h"

COMPONENT(MapPanel)
    .base<TabBasePanel>()
    .field("mapItem", &MapPanel::_mapItem)
    .needs("mapController", &MapPanel::_mapController)
    .needs("mapQuestInfo", &MapPanel::_mapQuestInfo)
    .needs("tutorialPanel", &MapPanel::_tutorialPanel)
    .needs("tutorialDescription", &MapPanel::_tutorialDescription)
    .needs("inputNameMapping", &MapPanel::_inputNameMapping)
    .field("tutorialDescriptionKey", &MapPanel::_tutorialDescriptionKey);

void MapPanel::Initialise()
{
    // A second run would add the persistent listeners again.
    if (isInitialised())
        return;
    TabBasePanel::Initialise();
    _tutorialPanel->object().SetActive(true);
    // The note listens while its object is off, because the message that opens it arrives then.
    _mapQuestInfo->AddListeners();
    _mapQuestInfo->object().SetActive(false);
    Messenger::AddPersistentListener<NInventoryItemUpdate, &MapPanel::OnInventoryItemUpdate>(this);
    Messenger::AddPersistentListener<NLevelUnloading, &MapPanel::OnLevelUnloading>(this);
}

void MapPanel::OnInventoryItemUpdate(NInventoryItemUpdate& message)
{
    // Only a gain counts: a delta of 1 enables the map, a delta of -1 does not.
    if (_mapItem && message.itemId == _mapItem && message.numItemsDelta > 0)
        UIController::EnableMap();
}

void MapPanel::OnLevelUnloading()
{
    _mapController->ResetPointerStartPoint(true);
}

bool MapPanel::IsQuestOnMap(const std::string& questId) const
{
    // With no task given only open ones match, so a quest whose tasks are all closed counts as not
    // on the map.
    return _mapController->GetMarkerByQuestId(questId, "");
}

// ---- Coming and going ----

void MapPanel::OnShowStart()
{
    TabBasePanel::OnShowStart();
    _mapController->UpdateMapUI();
    _mapQuestInfo->object().SetActive(false);
    _mapController->SetPointerStartPos();
    _mapController->CheckPointerToggle();
    if (_shouldShowTutorial)
        ShowTutorial();
}

void MapPanel::OnShowComplete()
{
    TabBasePanel::OnShowComplete();
    Messenger::Dispatch(NLastPanelOpen{.panel = this});
    // From here on the close button takes one click again.
    _isCloseTriggered = false;

    // Read and emptied in one step, so a prepared quest is used for one opening only.
    std::string questId = std::exchange(_currentBounceQuestId, "");
    MapQuestMarker* questMarker = _mapController->GetMarkerByQuestId(questId, "");
    // Without a quest the hero's marker pulses, with one that has an open marker the pointer flies
    // there, and with one that has none nothing moves.
    if (questId.empty() || questMarker) {
        Transform& marker = questMarker ? questMarker->transform() : _mapController->playerMarker();
        Tween::KillAll(marker);
        // A tween stopped midway leaves its scale behind, and the next pulse would start from the
        // wrong size.
        marker.SetLocalScale(Vector3(1));
        if (questMarker)
            _mapController->SetPointerGoToPoint(questId, true);
        else
            Tween::Scale(marker, Vector3(1.3f, 1.3f, 1), 0.2f).SetLoops(2, true).SetRealTime();
    }
    if (btnClose())
        _whileShown.To(btnClose()->onClickDirect, this, &MapPanel::OnClickClose);
}

void MapPanel::OnHideStart()
{
    TabBasePanel::OnHideStart();
    _whileShown.End();
    _mapController->hasInteractedWithMap = false;
    _mapController->ResetPointerStartPoint(false);
    _currentBounceQuestId.clear();
}

void MapPanel::OnDisable()
{
    TabBasePanel::OnDisable();
    _whileShown.End();
    _mapController->hasInteractedWithMap = false;
    // Forced, unlike in OnHideStart, so the pointer lets go even of a quest that the player
    // follows.
    _mapController->ResetPointerStartPoint(true);
}

void MapPanel::OnClickClose(StandardButton&)
{
    // The exchange gives back the old value, so the first click cancels and later ones do nothing
    // until OnShowComplete clears the flag.
    if (!std::exchange(_isCloseTriggered, true))
        UIController::instance()->OnCancel(false);
}

/// With a gamepad only from the tab, before the player has gone to a marker.
bool MapPanel::ClosesByItsAction()
{
    return TabBasePanel::ClosesByItsAction() && !_mapController->hasInteractedWithMap;
}

/// First the note on the map closes.
bool MapPanel::CanCloseWithCancel()
{
    // Hide switches the note's object off only when its fade is over, so the panel stays open
    // until then.
    if (!_mapQuestInfo->object().activeSelf())
        return true;
    _mapQuestInfo->Hide();
    return false;
}

// ---- The hint for gamepads ----

void MapPanel::ShowTutorial()
{
    std::string text = _tutorialDescriptionKey.text();
    _tutorialDescription->SetText(_inputNameMapping->GetReplacedText(text, MobilePath::marker));
    _whileShown.To<NControllerUpdate, &MapPanel::OnControllerUpdate>(this);
    // The listener hears only of later updates, so the present device is asked for once.
    ToggleTutorial(Messenger::Ask<QConsoleType>().controllerType);
}

void MapPanel::OnControllerUpdate(NControllerUpdate& message)
{
    // The listener outlives the hint while the tab is open. The flag keeps a change of device from
    // bringing it back.
    if (_shouldShowTutorial)
        ToggleTutorial(message.controllerType);
}

void MapPanel::ToggleTutorial(ControllerType device)
{
    if (device != ControllerType::Gamepad)
        return HideTutorial(true);
    // A fade still running would pull the alpha down again.
    Tween::KillAll(_tutorialPanel.get());
    _tutorialPanel->SetAlpha(1);
    _tutorialPanel->object().SetActive(true);
}

void MapPanel::HideTutorial(bool hideQuick)
{
    // An alpha other than 1 is taken for a fade under way, which is left to finish.
    if (!_tutorialPanel->object().activeSelf() || _tutorialPanel->alpha() != 1)
        return;
    Tween::KillAll(_tutorialPanel.get());
    if (hideQuick) {
        // The flag stays set, so the hint returns with the next gamepad update or the next
        // opening.
        _tutorialPanel->object().SetActive(false);
        return;
    }
    // Cleared before the fade begins, so a change of device cannot start the hint anew meanwhile.
    _shouldShowTutorial = false;
    Tween::Fade(*_tutorialPanel, 0, 0.3f).SetRealTime().OnComplete(this, [this] {
        _tutorialPanel->object().SetActive(false);
    });
}
