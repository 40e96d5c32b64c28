#pragma once

#include "engine/event/Listening.h"
#include "screens/tabs/TabBasePanel.h"
#include "text/localisation/LocalisedText.h"

class InputLocalisedTextMapping;
class ItemId;
class Label;
class MapController;
class MapQuestInfo;
struct NControllerUpdate;
struct NInventoryItemUpdate;

/// The tab with the map, once the player has one.
class MapPanel : public TabBasePanel {
public:
    MapQuestInfo* mapQuestInfo() const { return _mapQuestInfo; }

    /// Whether it has something to do for the quest.
    bool IsQuestOnMap(const std::string& questId) const;
    /// When the map opens, the pointer flies to the quest.
    void PrepMarkerBounce(const std::string& questId) { _currentBounceQuestId = questId; }

    /// How to choose a marker with a gamepad. It comes back after a quick hide.
    void HideTutorial(bool hideQuick);

    bool ClosesByItsAction() override;
    bool CanCloseWithCancel() override;

    void Initialise() override;
    void OnDisable() override;

protected:
    void OnShowStart() override;
    void OnShowComplete() override;
    void OnHideStart() override;
    void OnClickClose(StandardButton& button) override;

private:
    friend struct Description<MapPanel>;

    void OnInventoryItemUpdate(NInventoryItemUpdate& message);
    void OnLevelUnloading();
    void ShowTutorial();
    void OnControllerUpdate(NControllerUpdate& message);
    void ToggleTutorial(ControllerType device);

    Ref<ItemId> _mapItem; // whoever gets it has this page from then on
    Ref<MapController> _mapController;
    Ref<MapQuestInfo> _mapQuestInfo;
    Ref<CanvasGroup> _tutorialPanel;
    Ref<Label> _tutorialDescription;
    Ref<InputLocalisedTextMapping> _inputNameMapping;
    LocalisedText _tutorialDescriptionKey;

    bool _isCloseTriggered = false;
    std::string _currentBounceQuestId;
    bool _shouldShowTutorial = true; // not yet put away in this run
    Listening _whileShown;
};
