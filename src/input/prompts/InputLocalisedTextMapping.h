#pragma once

#include "engine/assets/Asset.h"
#include "text/localisation/LocalisedText.h"

#include <vector>

class ControllerIconMapSettings;
enum class ControllerPath : int;
enum class ControllerType : int;
enum class KeyMousePath : int;
enum class MobilePath : int;

/// Puts the player's own buttons into texts: "Press <input Jump>" shows the button of the device in hand, or
/// names it where there is no picture.
class InputLocalisedTextMapping : public Asset {
public:
    /// On anything but a gamepad every tag shows `touchPrompt`, if that is any. Fingers else see each input's own
    /// button.
    std::string GetReplacedText(const std::string& text, MobilePath touchPrompt) const;

    /// What the input is called on the device in hand. None for one that isn't listed.
    const LocalisedText* GetInputText(const std::string& input) const;
    /// The key's name in the language in which the game is written.
    std::string GetEnglishInputText(const std::string& input) const;

    // `none` for other devices, and for inputs that aren't listed.
    ControllerPath GetControllerPath(const std::string& input, ControllerType device) const;
    KeyMousePath GetKeyMousePath(const std::string& input, ControllerType device) const;

private:
    friend struct Description<InputLocalisedTextMapping>;

    struct Entry {
        std::string input;
        ControllerPath controlPath{};
        LocalisedText controllerLocXbox;
        LocalisedText controllerLocPlaystation;
        KeyMousePath keyMousePath{};
        LocalisedText keyMouseLoc;
        MobilePath mobilePath{};
    };
    friend struct Description<Entry>;

    const Entry* Find(const std::string& input) const;
    std::string GamepadTag(const std::string& input) const;
    std::string TouchTag(MobilePath prompt) const;

    std::vector<Entry> _texts;
    Ref<ControllerIconMapSettings> _iconMapSettings;
};
