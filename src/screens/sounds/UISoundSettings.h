/*
 * Lists the interface's sounds once, as a macro that applies another macro to each name, and
 * declares an asset with one path for each.
 */
#pragma once

#include "engine/assets/Asset.h"

#include <string>

// clang-format off
#define UI_SOUNDS(SOUND) \
    SOUND(mapClose) SOUND(mapOpen) SOUND(inventoryClose) SOUND(inventoryOpen) \
    SOUND(inventoryInstrumentGetHarmonica) SOUND(inventoryInstrumentGetFlute) SOUND(inventoryInstrumentGetDrum) \
    SOUND(instrumentSwap) SOUND(itemReceive) SOUND(popupClose) SOUND(questComplete) SOUND(questNew) SOUND(back) \
    SOUND(navigateMainMenus) SOUND(selectMenuTab) SOUND(arrowLeft) SOUND(arrowRight) SOUND(boxCheck) \
    SOUND(boxUncheck) SOUND(dropdownOpen) SOUND(dropdownClose) SOUND(settingsMoveSelection) SOUND(scrollbarMove) \
    SOUND(continueNewGame) SOUND(load) SOUND(mainmenuMoveSelection) SOUND(pressToStart) SOUND(quit) SOUND(settings) \
    SOUND(buttonHover) SOUND(buttonSelected) SOUND(buttonClicked) SOUND(buttonClickDenied) \
    SOUND(buttonIntroStartGame)
// clang-format on

/// Which sounds the interface makes: paths such as "/UI/Menus/Back". An empty one is silent.
class UISoundSettings : public Asset {
public:
// Expands to std::string mapClose; std::string mapOpen; and so on. The same list yields the
// described fields and the path checks in UISoundManager.cpp.
#define UI_SOUND(name) std::string name;
    UI_SOUNDS(UI_SOUND)
#undef UI_SOUND

    void OnLoaded() override;
};
