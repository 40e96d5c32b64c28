/*
 * Declares the component that ties interface messages to fields of UISoundSettings, with every
 * handler ending in Play.
 */
#pragma once

#include "engine/object/Component.h"
#include "screens/sounds/UISoundSettings.h"
#include "text/localisation/LocalisedText.h"

struct NCheckBoxToggle;
struct NClosePanel;
struct NInventoryItemUpdate;
struct NMainMenuBtnClicked;
struct NMainTabSelected;
struct NOpenPanel;
struct NPopupShowing;
struct NTextCarouselBtn;

/// Lets the interface be heard: screens and controls tell on the bus what happened, and it answers with sounds.
class UISoundManager : public Component {
public:
    void OnCreate() override;

private:
    friend struct Description<UISoundManager>;
    using SoundOf = std::string UISoundSettings::*;

    // Defined in the .cpp file, so it can be used only there.
    template <class Message, auto method>
    void Hear();
    void Play(SoundOf sound);
    // Taking the sound as a template argument gives each one a method without parameters, which
    // Hear can bind directly to a message.
    template <SoundOf sound>
    void PlayAlways()
    {
        Play(sound);
    }
    void PlayInSettings();

    void OnMainTabSelected(NMainTabSelected& message);
    void OnOpenPanel(NOpenPanel& message);
    void OnClosePanel(NClosePanel& message);
    void OnInventoryItemUpdate(NInventoryItemUpdate& message);
    void OnMainMenuBtnClicked(NMainMenuBtnClicked& message);
    void OnPopupShowing(NPopupShowing& message);
    void OnCancel();
    void OnTextCarouselBtn(NTextCarouselBtn& message);
    void OnCheckBoxToggle(NCheckBoxToggle& message);

    // While this is unset, Play makes no sound.
    Ref<UISoundSettings> _settings;
    LocalisedText _locHarmonica; // the titles by which instruments are known
    LocalisedText _locFlute;
    LocalisedText _locDrum;

    // Starts empty, and Play never gets as far as comparing an empty path, so the first sound
    // can't pass for a repeat.
    std::string _lastPath;
    int64_t _lastFrame = -1;
};
