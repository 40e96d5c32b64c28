#pragma once

#include "engine/assets/Asset.h"
#include "engine/text/SpriteSheet.h"
#include "input/prompts/PromptPaths.h"

#include <array>

class SceneObject;

/// Something for each control of a kind. Designers name the entries like the controls.
template <class Path, class Icon>
class IconTable {
public:
    /// None for a control without one.
    Icon* Get(Path path) const { return size_t(path) < _icons.size() ? _icons[size_t(path)].get() : nullptr; }
    void Set(Path path, Icon* icon) { _icons[size_t(path)] = icon; }

private:
    std::array<Ref<Icon>, std::size(EnumNames<Path>::all)> _icons;

public:
    static constexpr auto describe = [](auto& type) {
        for (const auto& [path, name] : EnumNames<Path>::all)
            if (path != Path::none && std::string_view(name) != "arrowKeys")
                type.field(name, &IconTable::_icons, size_t(path));
    };
};

/// The templates that prompts on screens are made of.
template <class Path>
struct PromptIcons : IconTable<Path, SceneObject> {
    SceneObject* GetIconPrefab(Path path) const { return this->Get(path); }
};

/// The pictures that stand inside texts.
template <class Path>
struct TextIcons : IconTable<Path, Sprite> {
    Ref<SpriteSheet> spriteAsset;
    Ref<SpriteSheet> spriteAsset2; // for what the first lacks

    /// The index on its sheet; -1 when there is none.
    int GetIconId(Path path) const
    {
        std::string sheet;
        return GetIconId(path, sheet);
    }
    /// Also how a text names that sheet: `<sprite` + sheet + ` index=3>`.
    int GetIconId(Path path, std::string& sheet) const;
};

using GamepadIcons = PromptIcons<ControllerPath>;
using KeyboardMouseIcons = PromptIcons<KeyMousePath>;
using GamepadTextIcons = TextIcons<ControllerPath>;
using KeyboardMouseTextIcons = TextIcons<KeyMousePath>;
using mobileTextIcons = TextIcons<MobilePath>;

/// The pictures of all buttons and keys. A control needs a template of its own only where its prompt is more
/// than the picture that stands in texts.
class ControllerIconMapSettings : public Asset {
public:
    ~ControllerIconMapSettings() override;

    const GamepadIcons& xbox() const { return _xbox; }
    const GamepadIcons& ps4() const { return _ps4; }
    const GamepadIcons& nintendoSwitch() const { return _nintendoSwitch; }
    const KeyboardMouseIcons& pc() const { return _pc; }

    const GamepadTextIcons& xboxText() const { return _xboxText; }
    const GamepadTextIcons& psText() const { return _psText; }
    const GamepadTextIcons& nintendoSwitchText() const { return _nintendoSwitchText; }
    const KeyboardMouseTextIcons& pcText() const { return _keyboardMouseTextIcons; }
    const mobileTextIcons& mobileText() const { return _mobileText; }

    void OnLoaded() override;

private:
    friend struct Description<ControllerIconMapSettings>;

    template <class Path>
    void MakeTemplates(PromptIcons<Path>& prompts, const TextIcons<Path>& pictures);

    GamepadIcons _xbox, _ps4, _nintendoSwitch;
    KeyboardMouseIcons _pc;
    GamepadTextIcons _xboxText, _psText, _nintendoSwitchText;
    KeyboardMouseTextIcons _keyboardMouseTextIcons;
    mobileTextIcons _mobileText;

    Ref<SceneObject> _pictureTemplate; // with an image, for controls that have only a picture
    Ref<SceneObject> _made;            // the templates made of it
};
