#pragma once

#include "engine/event/Listening.h"
#include "engine/object/Component.h"
#include "engine/run/RoutineSlot.h"
#include "input/navigation/ControllerType.h"
#include "input/prompts/PromptPaths.h"
#include "text/localisation/LocalisedText.h"

class Image;
class RectTransform;

/// Shows which control to press, as it looks on the device in hand.
class ControllerDisplayChooser : public Component {
public:
    ControllerPath controllerPath() const { return _controlPath; }
    KeyMousePath keyMousePath() const { return _keyMousePath; }
    MobilePath GetMobilePath() const { return _mobilePath; }
    // The control's name, for screens that write it beside the icon.
    const LocalisedText& controllerLoc() const { return _controllerLoc; }
    const LocalisedText& keyMouseLoc() const { return _keyMouseLoc; }

    /// The template of the icon that suits now.
    SceneObject* ctrlPrefab();

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<ControllerDisplayChooser>;

    /// Unplugged: the gamepad's icon stays.
    bool KeepIcon(ControllerType kind) const { return kind == ControllerType::None && _hasSeenGamepad; }
    void GetIcon();
    void Show(const SceneObject* icon);
    Routine WaitPositionIcon();

    Ref<RectTransform> _iconHolder;
    ControllerPath _controlPath = ControllerPath::none;
    KeyMousePath _keyMousePath = KeyMousePath::none;
    MobilePath _mobilePath = MobilePath::none; // pins the touch icon
    Ref<SceneObject> _mobileIcon;              // a template, in place of the usual icon for touch
    LocalisedText _controllerLoc;
    LocalisedText _keyMouseLoc;
    bool _allowRebinding = true;
    bool _useDefaultPCIcon = false;
    Ref<SceneObject> _defaultPCIcon; // in place of icons for everything but gamepads
    bool _showBg = true;             // behind other icons than that one
    Ref<Image> _defaultBg;

    Ref<SceneObject> _ctrlPrefab;
    Ref<SceneObject> _clone;
    RoutineSlot _waitRoutine;
    bool _hasSeenGamepad = false;
    Listening _whileEnabled;
};
