/*
 * Turns what the interface reports on the message bus into one-shot sounds. OnCreate subscribes
 * once to each kind of message; the handlers choose a field of UISoundSettings by panel type, item
 * title or button name, and hand it to Play as a pointer to member. Play reads the path from the
 * settings asset, and drops it when it is empty or has just been played in the same frame. The
 * last path and its frame are the state kept between messages.
 */
#include "screens/sounds/UISoundManager.h"

#include "audio/SoundHandler.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/messages/TuneMessages.h"
#include "engine/audio/Audio.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"
#include "input/InputMessages.h"
#include "levels/LevelManager.h"
#include "levels/screens/UIController.h"
#include "progress/inventory/ItemId.h"
#include "screens/menu/MainMenuPanel.h"
#include "screens/popups/BasePopup.h"

// Describes each sound under its own member name, so a name added to UI_SOUNDS needs no edit here.
#define UI_SOUND(name) .field(#name, &UISoundSettings::name)
ASSET(UISoundSettings) UI_SOUNDS(UI_SOUND);
#undef UI_SOUND

// A path that leads to no sound is only logged, with the asset's address and the field, and
// loading goes on. Empty paths are skipped, since they mean silence.
void UISoundSettings::OnLoaded()
{
    auto check = [&](const char* field, const std::string& path) {
        if (!path.empty() && !Audio::Find(SoundHandler::WithScheme(path)))
            Log::Content(address() + ", " + field, "there is no sound \"" + path + "\"");
    };
#define UI_SOUND(name) check(#name, name);
    UI_SOUNDS(UI_SOUND)
#undef UI_SOUND
}

COMPONENT(UISoundManager)
    .field("settings", &UISoundManager::_settings)
    .field("locHarmonica", &UISoundManager::_locHarmonica)
    .field("locFlute", &UISoundManager::_locFlute)
    .field("locDrum", &UISoundManager::_locDrum);

using Sounds = UISoundSettings;

/// Screens that open and close with a sound of their own; without one, silently.
static constexpr struct ScreenSounds {
    // Looked up by name at run time, so renaming the panel's class means changing it here too.
    const char* type;
    // Names a field, not a path, as the table is built before there is an asset to read. Null
    // means that the screen is known but makes no sound.
    std::string Sounds::*open;
    std::string Sounds::*close;
} screenSounds[] = {
    {"InventoryPanel", &Sounds::inventoryOpen, &Sounds::inventoryClose},
    {"QuestPanel", &Sounds::inventoryOpen, &Sounds::inventoryClose},
    {"PausePanel", &Sounds::inventoryOpen, &Sounds::inventoryClose},
    {"MapPanel", &Sounds::mapOpen, &Sounds::mapClose},
    {"DialoguePanel", nullptr, nullptr},
    {"CriticalDialoguePanel", nullptr, nullptr},
};

static bool Is(const RootPanel& panel, const char* typeName)
{
    const Type* type = Type::Named(typeName);
    return type && panel.type().Is(*type);
}

// Null, for no panel or an unlisted one, differs from an entry whose sounds are null: OnClosePanel
// treats the two differently.
static const ScreenSounds* FindSounds(const RootPanel* panel)
{
    for (const ScreenSounds& each : screenSounds)
        if (panel && Is(*panel, each.type))
            return &each;
    return nullptr;
}

template <class Message, auto method>
void UISoundManager::Hear()
{
    Messenger::AddPersistentListener<Message, method>(this);
}

void UISoundManager::OnCreate()
{
    using Self = UISoundManager;
    Hear<NButtonSelected, &Self::PlayAlways<&Sounds::settingsMoveSelection>>();
    Hear<NButtonHover, &Self::PlayAlways<&Sounds::buttonHover>>();
    Hear<NStartGame, &Self::PlayAlways<&Sounds::pressToStart>>();
    Hear<NMainTabSelected, &Self::OnMainTabSelected>();
    Hear<NMainTabClicked, &Self::PlayAlways<&Sounds::selectMenuTab>>();
    Hear<NSubTabSelected, &Self::PlayAlways<&Sounds::navigateMainMenus>>();
    Hear<NPlayerChangedSelectedTune, &Self::PlayAlways<&Sounds::instrumentSwap>>();
    Hear<NButtonClicked, &Self::PlayAlways<&Sounds::buttonClicked>>();
    Hear<NOpenPanel, &Self::OnOpenPanel>();
    Hear<NClosePanel, &Self::OnClosePanel>();
    Hear<NPopupShowing, &Self::OnPopupShowing>();
    Hear<NPopupClosing, &Self::PlayAlways<&Sounds::popupClose>>();
    Hear<NInventoryItemUpdate, &Self::OnInventoryItemUpdate>();
    Hear<NMainMenuBtnClicked, &Self::OnMainMenuBtnClicked>();
    Hear<NMainMenuBtnSelected, &Self::PlayAlways<&Sounds::mainmenuMoveSelection>>();
    Hear<NUiInputCancelPerformed, &Self::OnCancel>();
    Hear<NTextCarouselBtn, &Self::OnTextCarouselBtn>();
    Hear<NCheckBoxToggle, &Self::OnCheckBoxToggle>();
    Hear<NSettingsNavigate, &Self::PlayAlways<&Sounds::selectMenuTab>>();
    Hear<NLocalScalySelected, &Self::PlayInSettings>();
    Hear<NSliderSelectySelected, &Self::PlayInSettings>();
}

/// What happens once is often told in two ways; it is heard once.
void UISoundManager::Play(SoundOf sound)
{
    // Without settings the path is empty and the next check returns. The two branches differ in
    // type, so the result is a temporary string, which the reference keeps alive to the end of the
    // method.
    const std::string& path = _settings ? (*_settings).*sound : "";
    // Both path and frame must match: different sounds in one frame are all heard, and the same
    // one is heard again a frame later. Reports A, A, B within frame 50 play A and B.
    if (path.empty() || (path == _lastPath && _lastFrame == Time::frame()))
        return;
    _lastPath = path;
    _lastFrame = Time::frame();
    SoundHandler::PlaySoundOneShotDirect(path);
}

// The messages bound to this are heard only while the settings are showing; without a controller
// there is no panel and thus no sound.
void UISoundManager::PlayInSettings()
{
    RootPanel* panel = UIController::hasInstance() ? UIController::instance()->settingsPanel() : nullptr;
    if (panel && panel->isShowing())
        Play(&Sounds::settingsMoveSelection);
}

void UISoundManager::OnMainTabSelected(NMainTabSelected& message)
{
    // MainTabs sets the flag when its panel starts to show and clears it once the player has left
    // the bar, so it is the return to the tabs that sounds.
    if (!message.isTopNavigating)
        Play(&Sounds::navigateMainMenus);
}

void UISoundManager::OnOpenPanel(NOpenPanel& message)
{
    const ScreenSounds* sounds = FindSounds(message.panel);
    if (sounds && sounds->open)
        Play(sounds->open);
}

void UISoundManager::OnClosePanel(NClosePanel& message)
{
    const ScreenSounds* sounds = FindSounds(message.panel);
    // An unlisted panel closes with the general sound, while a listed one without a close sound,
    // such as DialoguePanel, stays silent.
    if (!sounds)
        Play(&Sounds::back);
    else if (sounds->close)
        Play(sounds->close);
}

void UISoundManager::OnInventoryItemUpdate(NInventoryItemUpdate& message)
{
    if (!LevelManager::isReady() || !message.itemId)
        return;
    // Instruments are told apart by title, so the three titles set on this component must match
    // those of the items. Other items make no sound here.
    const LocalisedText& title = message.itemId->inventoryData().title;
    if (title == _locHarmonica)
        Play(&Sounds::inventoryInstrumentGetHarmonica);
    else if (title == _locFlute)
        Play(&Sounds::inventoryInstrumentGetFlute);
    else if (title == _locDrum)
        Play(&Sounds::inventoryInstrumentGetDrum);
}

void UISoundManager::OnPopupShowing(NPopupShowing& message)
{
    if (Is(*message.popup, "QuestCompletePopup"))
        Play(&Sounds::questComplete);
    else if (Is(*message.popup, "QuestPopup"))
        Play(&Sounds::questNew);
    else if (Is(*message.popup, "ReceiveItemPopup"))
        Play(&Sounds::itemReceive);
}

void UISoundManager::OnMainMenuBtnClicked(NMainMenuBtnClicked& message)
{
    switch (message.name) {
    case MainBtnNames::Continue:
    case MainBtnNames::NewGame:
        return Play(&Sounds::continueNewGame);
    case MainBtnNames::Load:
        return Play(&Sounds::load);
    case MainBtnNames::Settings:
        return Play(&Sounds::settings);
    case MainBtnNames::Quit:
        return Play(&Sounds::quit);
    }
}

/// Screens that close with a sound of their own need no other.
void UISoundManager::OnCancel()
{
    if (!UIController::hasInstance())
        return;
    const UIController& screens = *UIController::instance();
    const auto* menu = UIController::Find<MainMenuPanel>();
    // Cancelling during play, with neither the main menu nor another menu open, is not heard.
    if (!(menu && menu->isShowing()) && !screens.isMenuStillOpen())
        return;
    const RootPanel* current = screens.currentPanel();
    // The first four have close sounds in screenSounds. BlackBarsPanel has no entry there, so it
    // is this list that keeps it silent on cancel.
    for (const char* silent : {"InventoryPanel", "QuestPanel", "MapPanel", "PausePanel", "BlackBarsPanel"})
        if (current && Is(*current, silent))
            return;
    // If the panel closes in the same frame and OnClosePanel asks for this sound too, Play lets
    // only one through.
    if (!UIController::isInCriticalDialogue())
        Play(&Sounds::back);
}

void UISoundManager::OnTextCarouselBtn(NTextCarouselBtn& message)
{
    Play(message.isLeftClicked ? &Sounds::arrowLeft : &Sounds::arrowRight);
}

void UISoundManager::OnCheckBoxToggle(NCheckBoxToggle& message)
{
    Play(message.isToggled ? &Sounds::boxCheck : &Sounds::boxUncheck);
}
