#pragma once

#include "engine/event/Listening.h"
#include "engine/run/RoutineSlot.h"
#include "screens/tabs/TabBasePanel.h"

class BtnFlourishToggler;
class InputRemapper;
class Mask;
class ScrollView;
class SettingRow;
class StandardToggleButton;
class TextCarousel;
struct ActionEvent;

/// The player's settings in four tabs. Whatever is changed holds at once; the file is written when the screen
/// hides or the player leaves the game.
class SettingsPanel : public TabBasePanel {
public:
    static bool ShouldShowGraphicsSettings();

    void Initialise() override;
    void NavigateTabs(bool goLeft) override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

    // For switches that a scene may add.
    void OnClickSkipMusicGame(const StandardToggleButton& button);
    void OnClickColorBlind(const StandardToggleButton& button);

protected:
    void OnShowStart() override;
    void OnShowComplete() override;
    void OnHideStart() override;
    void OnClickClose(StandardButton& button) override;

private:
    friend struct Description<SettingsPanel>;

    using Rows = std::vector<Ref<SceneObject>>;
    struct Tab {
        const char* name; // that of its button's object contains it
        Ref<StandardButton> SettingsPanel::*button;
        Rows SettingsPanel::*group;
    };
    static const Tab tabs[];
    enum class ArrowSide { None, Left, Right };

    void Listen();
    std::vector<SettingRow*> rows() const; // but for those with a few options
    void ListenToRows();
    void ListenToTabs();
    void LoadValues();

    // ---- Tabs ----

    void Open(const Tab& tab);
    void PrepScrollGroup(const Tab& tab);
    void OnControllerUpdate();
    bool IsOffered(const SceneObject& row) const;
    void SetBtnSelected(StandardButton& button);
    void Focus(StandardButton& tab);
    void LeadToTab(const StandardButton& open);
    std::vector<const Tab*> ShownTabs() const; // from left to right
    void ToggleFlourishes(const StandardButton& button);
    void OnSetMenuBtnSelected(StandardButton& button, bool isSelected);
    void OnHoverTab(StandardButton& button, bool isHovering);
    void OnTabFocused(Transform& tab);
    Routine ScrollToTop();
    Routine RebuildLayout();

    // ---- Carousels ----

    std::vector<TextCarousel*> carousels() const;
    void ListenToCarousels();
    void FillLanguages();
    void FillGraphics();
    void HandleCarouselHighlight(TextCarousel& carousel, StandardButton& arrow, ArrowSide side);
    void ResetCurrentCarousel(TextCarousel& carousel);
    void OnLanguageShown(int option);
    void WriteLanguage();
    void OnSubmit(const ActionEvent& event);

    Ref<StandardButton> _btnMisc;
    Ref<StandardButton> _btnAudio;
    Ref<StandardButton> _btnGraphics;
    Ref<StandardButton> _btnAccessibility;
    std::vector<Ref<BtnFlourishToggler>> _groupSidebar; // those of the tabs
    Rows _groupMisc;
    Rows _groupAudio;
    Rows _groupGraphics;
    Rows _groupAccessibility;
    Rows _undergroupInput; // never shown

    Ref<TextCarousel> _language;
    Ref<TextCarousel> _inputFrameRate;
    Ref<TextCarousel> _inputGraphics;

    Ref<Mask> _rectMask;
    Ref<ScrollView> _scrollRect;
    Ref<InputRemapper> _inputRemapper;

    std::vector<int> _languages; // the index of each language that is offered
    Ref<StandardButton> _selectedBtn;
    Ref<TextCarousel> _currentCarousel; // whose arrows the player is at, with keys or a gamepad
    ArrowSide _lastCarouselSide = ArrowSide::None;
    bool _isCloseTriggered = false;
    Listening _whileShown;
    Listening _toCarousels; // from the first show on
    RoutineSlot _scrollRoutine;
    RoutineSlot _layoutRoutine;
};
