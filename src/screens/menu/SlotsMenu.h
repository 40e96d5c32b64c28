#pragma once

#include "engine/object/Component.h"
#include "engine/object/Ref.h"
#include "text/localisation/LocalisedText.h"

#include <string>
#include <vector>

class Label;
class MainMenuPanel;
class StandardButton;

/// One entry of the list of saved games.
class Slot : public Component {
public:
    StandardButton& button() const;
    int index() const { return _index; }
    /// A game can go on from it.
    bool hasSaveData() const { return _hasSaveData; }
    /// There is something that a new game would replace, if only a save that can't be read.
    bool isTaken() const { return _isTaken; }

    /// Reads the save and shows what it is.
    void SetIndex(int index, bool hideIfNoData);

    void OnCreate() override;

private:
    friend struct Description<Slot>;

    void ShowTexts();
    void OnLocalisationChange();

    Ref<Label> _txtTitle;
    Ref<Label> _txtDate;
    LocalisedText _newGameText{"PANEL_SAVE_SLOT_NEW_GAME"};
    LocalisedText _savePrefixText{"PANEL_SAVE_SLOT_SAVED_PREFIX"};

    std::string _date; // when it was saved
    bool _hasSaveData = false;
    bool _isTaken = false;
    int _index = 0;
};

/// The list in which the player chooses a game to go on with, or a place for a new one.
class SlotsMenu : public Component {
public:
    bool isNewGameMenu = false;

    void SetUpSlots();
    void SetFirstSelectable();

    bool hasAnySaveData() const { return firstSlotWithData() >= 0; }
    int firstSlotWithData() const; // -1 when there is none
    bool HasSlotData(int index) const;
    /// Some slot holds something that a new game would replace.
    bool isAnyTaken() const;

private:
    friend struct Description<SlotsMenu>;

    void OnClickSlot(StandardButton& button);
    void OnSelectSlot(StandardButton& button, bool isSelected);
    void AskToOverwrite(int index);

    std::vector<Ref<Slot>> _saveSlots;
    Ref<MainMenuPanel> _mainMenu;

    bool _isAlreadySetUp = false;
    Ref<StandardButton> _prevSelect;
};
