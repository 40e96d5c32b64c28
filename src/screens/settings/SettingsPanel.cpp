/*
 * Runs the settings screen: tabs that each show a group of rows, and carousels for language, frame
 * rate and graphics. OnShowStart fills the controls from SettingsManager and opens the first tab;
 * OnShowComplete then connects the handlers that write changes back, which reach storage through
 * Save on hiding, pausing or quitting. Opening a tab switches rows, navigation and focus together,
 * with `_selectedBtn` as the mark of what is open. With keys or a gamepad a carousel is stepped by
 * moving between its arrows, which `_currentCarousel` and `_lastCarouselSide` keep track of.
 */
#include "screens/settings/SettingsPanel.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/Mask.h"
#include "engine/canvas/controls/ScrollView.h"
#include "engine/canvas/layout/Layout.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "input/InputManager.h"
#include "input/navigation/InputDeviceDetector.h"
#include "platform/Platform.h"
#include "platform/PlatformTypes.h"
#include "screens/menu/MainMenuPanel.h"
#include "screens/remapping/InputRemapper.h"
#include "screens/settings/SettingRow.h"
#include "text/localisation/LocalisationSettings.h"
#include "ui/buttons/BtnFlourishToggler.h"
#include "ui/buttons/StandardToggleButton.h"
#include "ui/fonts/FontManager.h"
#include "ui/widgets/SelectableNotifying.h"
#include "ui/widgets/TextCarousel.h"

COMPONENT(SettingsPanel)
    .base<TabBasePanel>()
    .field("btnMisc", &SettingsPanel::_btnMisc)
    .field("btnAudio", &SettingsPanel::_btnAudio)
    .field("btnGraphics", &SettingsPanel::_btnGraphics)
    .field("btnAccessibility", &SettingsPanel::_btnAccessibility)
    .field("groupSidebar", &SettingsPanel::_groupSidebar)
    .field("groupMisc", &SettingsPanel::_groupMisc)
    .field("groupAudio", &SettingsPanel::_groupAudio)
    .field("groupGraphics", &SettingsPanel::_groupGraphics)
    .field("groupAccessibility", &SettingsPanel::_groupAccessibility)
    .field("undergroupInput", &SettingsPanel::_undergroupInput)
    .field("language", &SettingsPanel::_language)
    .field("inputFrameRate", &SettingsPanel::_inputFrameRate)
    .field("inputGraphics", &SettingsPanel::_inputGraphics)
    .field("rectMask", &SettingsPanel::_rectMask)
    .field("scrollRect", &SettingsPanel::_scrollRect)
    .field("inputRemapper", &SettingsPanel::_inputRemapper);

/// From left to right.
const SettingsPanel::Tab SettingsPanel::tabs[] = {
    {"Misc", &SettingsPanel::_btnMisc, &SettingsPanel::_groupMisc},
    {"Audio", &SettingsPanel::_btnAudio, &SettingsPanel::_groupAudio},
    {"Graphics", &SettingsPanel::_btnGraphics, &SettingsPanel::_groupGraphics},
    {"Accessibility", &SettingsPanel::_btnAccessibility, &SettingsPanel::_groupAccessibility},
};

static bool IsGamepad()
{
    return Messenger::Ask<QConsoleType>().controllerType == ControllerType::Gamepad;
}

// Consoles get no graphics tab. ShownTabs then leaves its button out of navigation.
bool SettingsPanel::ShouldShowGraphicsSettings()
{
    return !Platform::RunsOn(SystemIdentifier::Console);
}

// ---- Showing and hiding ----

void SettingsPanel::Initialise()
{
    if (isInitialised())
        return;
    TabBasePanel::Initialise();
    SettingsManager::Initialise();
    if (_rectMask)
        _rectMask->SetEnabled(true);
}

void SettingsPanel::OnShowStart()
{
    TabBasePanel::OnShowStart();
    // Has to happen before Open, because LeadToTab links only the buttons that are active by then.
    if (_btnGraphics)
        _btnGraphics->object().SetActive(ShouldShowGraphicsSettings());
    ListenToCarousels();
    FillLanguages();
    LoadValues();
    _selectedBtn = nullptr;
    Open(tabs[0]);
}

void SettingsPanel::OnShowComplete()
{
    TabBasePanel::OnShowComplete();
    Listen();
    Messenger::Dispatch(NLastPanelOpen{.panel = this});
    if (_btnMisc) {
        _btnMisc->SetEnabled(true);
        Focus(*_btnMisc);
    }
    _isCloseTriggered = false;
}

void SettingsPanel::OnHideStart()
{
    TabBasePanel::OnHideStart();
    // The handlers change only the values held by SettingsManager, so what the player chose is
    // saved here.
    SettingsManager::Save();
    _whileShown.End();
    if (_inputRemapper)
        _inputRemapper->RemoveListeners();
    // Neither routine should still move or lay out the rows once the panel is going away.
    _scrollRoutine.Stop();
    _layoutRoutine.Stop();
}

// Saves on pausing and on resuming alike, as a suspended app may be ended without a regular quit.
void SettingsPanel::OnApplicationPause(bool)
{
    SettingsManager::Save();
}

void SettingsPanel::OnApplicationQuit()
{
    SettingsManager::Save();
}

void SettingsPanel::OnClickClose(StandardButton&)
{
    // Over the main menu the panel just hides. Elsewhere UIController handles the cancelling, and
    // the flag lets that happen once: the first click exchanges false for true and goes through, a
    // second finds true and does nothing until OnShowComplete clears it.
    auto* mainMenu = UIController::Find<MainMenuPanel>();
    if (mainMenu && mainMenu->isShowing())
        Hide();
    else if (!std::exchange(_isCloseTriggered, true))
        UIController::instance()->OnCancel(false);
}

void SettingsPanel::Listen()
{
    _whileShown.End(); // it may be shown again without having hidden
    ListenToRows();
    ListenToTabs();
    if (_btnClose)
        _whileShown.To(_btnClose->onClickDirect, this, &SettingsPanel::OnClickClose);
    if (InputManager::hasInstance())
        _whileShown.To(InputManager::instance()->input()->UI.Submit.performed, this,
                       &SettingsPanel::OnSubmit);
    _whileShown.To<NControllerUpdate, &SettingsPanel::OnControllerUpdate>(this);
    if (_inputRemapper)
        _inputRemapper->AddListeners();
}

std::vector<SettingRow*> SettingsPanel::rows() const
{
    return object().GetAllInChildren<SettingRow>(true);
}

void SettingsPanel::ListenToRows()
{
    // A changed setting can alter the size of the rows, so the layout is rebuilt at the end of the
    // frame.
    for (SettingRow* row : rows())
        _whileShown.To(row->onChanged, this, [this] { _layoutRoutine.Start(this, RebuildLayout()); });
    if (_language) {
        // A new index only changes the font of the option. The language itself is written on an
        // arrow click, on a step by HandleCarouselHighlight or on submit, so filling the carousel
        // doesn't set it.
        _whileShown.To(_language->onIndexChanged, this, &SettingsPanel::OnLanguageShown);
        for (StandardButton* arrow : {_language->btnArrowLeft(), _language->btnArrowRight()})
            if (arrow)
                _whileShown.To(arrow->onClickDirect, this, [this](StandardButton&) { WriteLanguage(); });
    }
    if (_inputFrameRate)
        _whileShown.To(_inputFrameRate->onIndexChanged, this, [](int index) {
            // A negative index stands for no option and must not be turned into an enum value.
            if (index >= 0)
                SettingsManager::frameRate = SettingsFrameRateEnumHelper::GetEnumFromIndex(index);
        });
    if (_inputGraphics)
        _whileShown.To(_inputGraphics->onIndexChanged, this, [](int index) {
            if (index >= 0)
                SettingsManager::graphics = SettingsGraphicsEnumHelper::GetEnumFromIndex(index);
        });
}

void SettingsPanel::ListenToTabs()
{
    for (const Tab& tab : tabs) {
        StandardButton* button = this->*tab.button;
        if (!button)
            continue;
        // Capturing the tab by reference is fine because `tabs` is static and outlives each
        // connection.
        _whileShown.To(button->onClickDirect, this, [this, &tab](StandardButton&) { Open(tab); });
        _whileShown.To(button->onSetSelected, this, &SettingsPanel::OnSetMenuBtnSelected);
        _whileShown.To(button->onSetHighlighted, this, &SettingsPanel::OnHoverTab);
        if (auto* selectable = button->Get<SelectableNotifying>())
            _whileShown.To(selectable->onSelected, this, &SettingsPanel::OnTabFocused);
    }
}

void SettingsPanel::LoadValues()
{
    // Without loaded settings the controls stay as they are. The carousels are not rows and get
    // their values in FillLanguages and FillGraphics.
    if (!SettingsManager::isInitialised())
        return;
    for (SettingRow* row : rows())
        row->ShowValue();
}

void SettingsPanel::OnClickSkipMusicGame(const StandardToggleButton& button)
{
    SettingsManager::skipMusicGame = button.isOn();
}

void SettingsPanel::OnClickColorBlind(const StandardToggleButton& button)
{
    SettingsManager::useColorBlind = button.isOn();
}

// ---- Tabs ----

void SettingsPanel::Open(const Tab& tab)
{
    FillGraphics(); // in the present language
    // The rows are switched first, since SetBtnSelected goes on to search them for the one below
    // the tab button.
    PrepScrollGroup(tab);
    if (this->*tab.button)
        SetBtnSelected(*(this->*tab.button));
    if (_inputRemapper && this->*tab.button == _btnAccessibility)
        _inputRemapper->SetNavigation(IsGamepad());
}

void SettingsPanel::PrepScrollGroup(const Tab& chosen)
{
    // Goes through the groups of all tabs, so a row belongs in one group only: listed in two, it
    // would follow whichever comes later in `tabs`.
    for (const Tab& tab : tabs)
        for (const Ref<SceneObject>& row : this->*tab.group)
            if (row)
                row->SetActive(&tab == &chosen && IsOffered(*row));
    _scrollRoutine.Start(this, ScrollToTop());
}

/// Keys and buttons that come into play can be replaced at once. They don't go again while the tab is open.
void SettingsPanel::OnControllerUpdate()
{
    // Only ever switches rows on. When a gamepad joins a touch screen, for instance, the rows of
    // the remapper begin to be offered and appear in the open tab.
    for (const Tab& tab : tabs)
        for (const Ref<SceneObject>& row : this->*tab.group)
            if (row && this->*tab.button == _selectedBtn && IsOffered(*row))
                row->SetActive(true);
}

/// Larger and plainer letters are there only in languages that have them, and controls only for who has some.
bool SettingsPanel::IsOffered(const SceneObject& row) const
{
    // Rows without a SettingRow, or with an amount, leave the toggle null and go on to the later
    // checks. Settings are told apart by address, not by name.
    auto* setting = row.Get<SettingRow>();
    const Setting<bool>* toggle = setting ? setting->setting().toggle : nullptr;
    if (toggle == &SettingsManager::useXLText || toggle == &SettingsManager::useDyslexicFont)
        return DyslexicFontSwapper::showDyslexicOption();
    if (_inputRemapper && _inputRemapper->IsIn(row) && InputDeviceDetector::isByTouchAlone())
        return false;
    // Rows of this group stay hidden even if a tab lists them.
    return std::find(_undergroupInput.begin(), _undergroupInput.end(), &row) == _undergroupInput.end();
}

Routine SettingsPanel::ScrollToTop()
{
    // Rows were just switched on and off; by the end of the frame the content has its new height,
    // and 1 is its top.
    co_await EndOfFrame{};
    if (_scrollRect)
        _scrollRect->SetVerticalNormalizedPosition(1);
}

Routine SettingsPanel::RebuildLayout()
{
    co_await EndOfFrame{};
    if (_scrollRect && _scrollRect->content())
        Layout::RebuildNow(*_scrollRect->content());
}

void SettingsPanel::SetBtnSelected(StandardButton& button)
{
    SetInitialSelectable(&button.selectable());
    LeadToTab(button);
    ToggleFlourishes(button);
    // Must be set before Focus. Selecting the button can call OnSetMenuBtnSelected, which returns
    // early only if this button is already the open one; otherwise it would open the tab again
    // from within.
    _selectedBtn = &button;
    Focus(button);
}

/// A mouse lights what it is at, not the open tab.
void SettingsPanel::Focus(StandardButton& tab)
{
    if (Messenger::Ask<QConsoleType>().controllerType == ControllerType::Mouse)
        return;
    tab.SetSelected(true);
    tab.selectable().Select();
}

/// From the rows, directions lead to the open tab only; from there to its neighbours and to its first row.
void SettingsPanel::LeadToTab(const StandardButton& open)
{
    // With graphics hidden the places are Misc 0, Audio 1 and Accessibility 2. If Audio is open,
    // left leads to Misc and right to Accessibility, while those two get mode None and so can't be
    // reached from the rows.
    std::vector<const Tab*> shown = ShownTabs();
    for (int i = 0; i < int(shown.size()); ++i) {
        // Null beyond either end, so the tabs don't wrap around.
        auto buttonAt = [&](int place) {
            return place >= 0 && place < int(shown.size()) ? &(this->*shown[place]->button)->selectable()
                                                           : nullptr;
        };
        Navigation navigation{.mode = Navigation::Mode::None};
        if (this->*shown[i]->button == &open) {
            navigation = {
                .mode = Navigation::Mode::Explicit, .left = buttonAt(i - 1), .right = buttonAt(i + 1)};
            for (const Ref<SceneObject>& row : this->*shown[i]->group)
                for (Selectable* each :
                     row ? row->GetAllInChildren<Selectable>() : std::vector<Selectable*>())
                    if (!navigation.down && each->navigation().mode != Navigation::Mode::None)
                        navigation.down = each;
        }
        buttonAt(i)->SetNavigation(navigation);
    }
}

void SettingsPanel::ToggleFlourishes(const StandardButton& button)
{
    for (const Ref<BtnFlourishToggler>& each : _groupSidebar)
        if (each)
            each->ToggleFlourish(&each->object() == &button.object(), 0.5f, false, true);
}

void SettingsPanel::OnSetMenuBtnSelected(StandardButton& button, bool isSelected)
{
    // Stops the call that comes back when Open focuses the button.
    if (!isSelected || _selectedBtn == &button)
        return;
    // The tab is found by its name within the button's object name, as "Audio" in "BtnAudio".
    // Renaming a button so that it lacks this word would keep selection from opening its tab.
    for (const Tab& tab : tabs)
        if (button.name().find(tab.name) != std::string::npos)
            Open(tab);
    // For gamepads OnTabFocused sends this message, so sending it here too would double it.
    if (!IsGamepad())
        Messenger::Dispatch(NSettingsNavigate{});
}

void SettingsPanel::OnHoverTab(StandardButton& button, bool isHovering)
{
    // With a gamepad, highlighting a tab is as good as choosing it. A pointer only plays the
    // flourish and needs a click to open.
    if (IsGamepad())
        return OnSetMenuBtnSelected(button, isHovering);
    // The open tab keeps its full flourish, which leaving it with the mouse would otherwise take
    // away.
    if (_selectedBtn == &button)
        return;
    if (auto* flourish = button.Get<BtnFlourishToggler>())
        flourish->ToggleFlourish(isHovering, 0.1f, false, false);
    if (isHovering)
        Messenger::Dispatch(NButtonHover{});
}

void SettingsPanel::OnTabFocused(Transform& tab)
{
    if (auto* flourish = tab.object().Get<BtnFlourishToggler>())
        flourish->UnderlineTween();
    if (IsGamepad())
        Messenger::Dispatch(NSettingsNavigate{});
}

std::vector<const SettingsPanel::Tab*> SettingsPanel::ShownTabs() const
{
    std::vector<const Tab*> shown;
    // Keeps the order of `tabs`, which LeadToTab and NavigateTabs take for left to right.
    for (const Tab& tab : tabs)
        if (StandardButton* button = this->*tab.button; button && button->object().activeSelf())
            shown.push_back(&tab);
    return shown;
}

void SettingsPanel::NavigateTabs(bool goLeft)
{
    std::vector<const Tab*> shown = ShownTabs();
    for (int i = 0; i < int(shown.size()); ++i) {
        int next = goLeft ? i - 1 : i + 1;
        // The return matters: Open changes `_selectedBtn`, so going right from Misc the loop would
        // next find Audio selected and run on to the last tab. At either end `next` falls outside
        // the range and nothing happens.
        if (this->*shown[i]->button == _selectedBtn && next >= 0 && next < int(shown.size()))
            return Open(*shown[next]);
    }
}

// ---- Carousels ----

std::vector<TextCarousel*> SettingsPanel::carousels() const
{
    std::vector<TextCarousel*> all = {_language, _inputFrameRate, _inputGraphics};
    std::erase(all, nullptr);
    return all;
}

void SettingsPanel::FillLanguages()
{
    if (!_language)
        return;
    std::vector<std::string> names;
    // Maps options to languages, as only implemented ones are offered. If 0, 2 and 3 are
    // implemented, it holds {0, 2, 3}, and language 2 is option 1.
    _languages.clear();
    const auto& all = LocalisationSettings::languageData();
    for (int language = 0; language < int(all.size()); ++language)
        if (all[language].isImplemented) {
            names.push_back(all[language].displayName);
            _languages.push_back(language);
        }
    int language = SettingsManager::isInitialised() ? SettingsManager::language() : -1;
    // A negative value means that no language is stored, so the one in use is shown instead.
    if (language < 0)
        language = LocalisationSettings::languageIndex();
    auto place = std::find(_languages.begin(), _languages.end(), language);
    _language->AddOptions(std::move(names));
    _language->SetIndex(int(place - _languages.begin()), false, true);
    // Called directly because OnShowStart comes before Listen, so on a first showing nobody hears
    // the index change yet.
    OnLanguageShown(_language->index());
}

void SettingsPanel::FillGraphics()
{
    // Runs each time a tab opens, since the language may have changed in between. Replacing the
    // options calls for setting the stored choice again.
    if (_inputFrameRate) {
        _inputFrameRate->AddOptions(SettingsFrameRateEnumHelper::GetLocalisedData());
        _inputFrameRate->SetIndex(SettingsFrameRateEnumHelper::GetIndexFromEnum(SettingsManager::frameRate),
                                  false, true);
    }
    if (_inputGraphics) {
        _inputGraphics->AddOptions(SettingsGraphicsEnumHelper::GetLocalisedData());
        _inputGraphics->SetIndex(SettingsGraphicsEnumHelper::GetIndexFromEnum(SettingsManager::graphics),
                                 false, true);
    }
}

/// Once each, behind the carousels' own handlers.
void SettingsPanel::ListenToCarousels()
{
    // Kept apart from `_whileShown`, which starts later and is ended separately. Ending the old
    // connections keeps a second showing from stepping twice.
    _toCarousels.End();
    for (TextCarousel* carousel : carousels()) {
        _toCarousels.To(carousel->onWaitNotSelected, this, &SettingsPanel::ResetCurrentCarousel);
        for (ArrowSide side : {ArrowSide::Left, ArrowSide::Right}) {
            StandardButton* arrow =
                side == ArrowSide::Left ? carousel->btnArrowLeft() : carousel->btnArrowRight();
            auto* selectable = arrow ? arrow->Get<SelectableNotifying>() : nullptr;
            if (!selectable)
                continue;
            _toCarousels.To(selectable->onSelected, this, [this, carousel, arrow, side](Transform&) {
                HandleCarouselHighlight(*carousel, *arrow, side);
            });
        }
    }
}

/// Keys and gamepads go from one arrow to the other: each way is a step.
void SettingsPanel::HandleCarouselHighlight(TextCarousel& carousel, StandardButton& arrow, ArrowSide side)
{
    // Pointers click the arrows, and that already steps; counting the focus as well would add
    // another step.
    if (IsPointer(Messenger::Ask<QConsoleType>().controllerType))
        return;
    Tween::KillAll(arrow.transform());
    arrow.transform().SetLocalScale(Vector3(1));

    if (_currentCarousel != &carousel) {
        if (_currentCarousel)
            _currentCarousel->HighlightOption(true);
        // Forgets the side used in the previous carousel. Otherwise coming from a right arrow
        // there to a left arrow here would count as a step.
        _lastCarouselSide = ArrowSide::None;
        _currentCarousel = &carousel;
        carousel.HighlightOption();
    }
    // Arriving on the left arrow only notes the side. Moving on to the right one steps by 1, and
    // back to the left by -1.
    if (_lastCarouselSide != ArrowSide::None && _lastCarouselSide != side) {
        carousel.SetStepValue(side == ArrowSide::Left ? -1 : 1, true);
        // Such a step involves no click on the arrow, so the language has to be written here.
        if (_language == &carousel)
            WriteLanguage();
    }
    _lastCarouselSide = side;
}

void SettingsPanel::ResetCurrentCarousel(TextCarousel& carousel)
{
    // A carousel that was left may report this after another has become current, whose state must
    // not be lost.
    if (_currentCarousel != &carousel)
        return;
    _currentCarousel = nullptr;
    _lastCarouselSide = ArrowSide::None;
    carousel.HighlightOption(true);
}

/// Each language is written in its own letters.
void SettingsPanel::OnLanguageShown(int option)
{
    // Checked because the carousel's index can lie outside the list, for example before any option
    // is chosen.
    if (option >= 0 && option < int(_languages.size()) && _language->txtOption())
        FontManager::UpdateFontToLanguage(*_language->txtOption(), _languages[option]);
}

void SettingsPanel::WriteLanguage()
{
    if (_language->index() >= int(_languages.size()))
        return;
    // The index counts options, so it is translated through `_languages` first.
    SettingsManager::SetLanguage(_languages[_language->index()]);
    FontManager::SetFallbackFonts();
    OnLanguageShown(_language->index());
}

void SettingsPanel::OnSubmit(const ActionEvent&)
{
    // The first test is needed: without a language carousel and with none current, both would be
    // null and compare equal, and WriteLanguage would use a null reference.
    if (_currentCarousel && _currentCarousel == _language)
        WriteLanguage();
}
