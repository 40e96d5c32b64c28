/*
 * Holds the tables that lead from a control path to its icon, for prompts as objects and for icons
 * within text. On loading, it copies a picture template for paths that have a text sprite but no
 * prompt object, so the two sets need not both be filled by hand. `GetIconId` finds a sprite's
 * index in its sheet for use in text.
 */
#include "input/prompts/ControllerIconMapSettings.h"

#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/object/SceneObject.h"
#include "engine/run/Log.h"

RECORD(GamepadIcons).with(GamepadIcons::describe);
RECORD(KeyboardMouseIcons).with(KeyboardMouseIcons::describe);
RECORD(GamepadTextIcons)
    .field("spriteAsset", &GamepadTextIcons::spriteAsset)
    .with(GamepadTextIcons::describe);
RECORD(KeyboardMouseTextIcons)
    .field("spriteAsset", &KeyboardMouseTextIcons::spriteAsset)
    .field("spriteAsset2", &KeyboardMouseTextIcons::spriteAsset2)
    .with(KeyboardMouseTextIcons::describe);
RECORD(mobileTextIcons).field("spriteAsset", &mobileTextIcons::spriteAsset).with(mobileTextIcons::describe);

ASSET(ControllerIconMapSettings)
    .field("xbox", &ControllerIconMapSettings::_xbox)
    .field("ps4", &ControllerIconMapSettings::_ps4)
    .field("nintendoSwitch", &ControllerIconMapSettings::_nintendoSwitch)
    .field("pc", &ControllerIconMapSettings::_pc)
    .field("xboxText", &ControllerIconMapSettings::_xboxText)
    .field("psText", &ControllerIconMapSettings::_psText)
    .field("nintendoSwitchText", &ControllerIconMapSettings::_nintendoSwitchText)
    .field("keyboardMouseTextIcons", &ControllerIconMapSettings::_keyboardMouseTextIcons)
    .field("mobileText", &ControllerIconMapSettings::_mobileText)
    .field("pictureTemplate", &ControllerIconMapSettings::_pictureTemplate);

template <class Path>
int TextIcons<Path>::GetIconId(Path path, std::string& sheet) const
{
    auto indexOn = [&](const SpriteSheet* asset) {
        // Writes the sheet's name for the caller as an attribute value: a sheet called Pad gives
        // ="Pad", and no sheet gives an empty text.
        sheet = asset ? "=\"" + asset->name() + "\"" : "";
        Sprite* sprite = this->Get(path);
        if (std::is_same_v<Path, MobilePath> && sprite)
            Log::Info("sprite name: " + sprite->name());
        return asset && sprite ? asset->IndexOf(sprite->name()) : -1;
    };
    int index = indexOn(spriteAsset);
    // The second sheet is tried only if the first has no match and the path has a sprite. If both
    // fail, the result is -1 and `sheet` names the second.
    return index < 0 && spriteAsset2 && this->Get(path) ? indexOn(spriteAsset2) : index;
}

// The body of `GetIconId` is in this source file, so other files can link only against the path
// types instantiated here.
template struct TextIcons<ControllerPath>;
template struct TextIcons<KeyMousePath>;
template struct TextIcons<MobilePath>;

ControllerIconMapSettings::~ControllerIconMapSettings()
{
    // The copies were made under this holder, which belongs to the settings.
    DestroyNow(_made);
}

void ControllerIconMapSettings::OnLoaded()
{
    // Without a template nothing is made, and the tables keep just what was set in them.
    if (!_pictureTemplate)
        return;
    // Has to exist before the calls below, which place their copies under it.
    _made = &SceneObject::CreateAsleep("Prompts");
    MakeTemplates(_xbox, _xboxText);
    MakeTemplates(_ps4, _psText);
    MakeTemplates(_nintendoSwitch, _nintendoSwitchText);
    MakeTemplates(_pc, _keyboardMouseTextIcons);
}

template <class Path>
void ControllerIconMapSettings::MakeTemplates(PromptIcons<Path>& prompts, const TextIcons<Path>& pictures)
{
    for (const auto& [path, name] : EnumNames<Path>::all) {
        Sprite* picture = pictures.Get(path);
        // A prompt object that is already set wins over a generated one, and a path without a
        // picture stays empty.
        if (!picture || prompts.Get(path))
            continue;
        SceneObject& made = _pictureTemplate->CopyAsleep(_made);
        made.SetName(name);
        if (auto* image = made.GetInChildren<Image>(true))
            image->SetSprite(picture);
        // Registered even when the copy has no `Image` to take the picture.
        prompts.Set(path, &made);
    }
}
