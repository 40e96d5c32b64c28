#pragma once

#include "engine/event/Listening.h"
#include "ui/panels/RootPanel.h"

struct NControllerUpdate;

/// Shows what the buttons of the player's controller do.
class ControlsPanel : public RootPanel {
public:
    bool coversHud() const override { return true; }
    bool makesWayForCutscenes() const override { return true; }

protected:
    void OnShowStart() override;
    void OnHideStart() override;

private:
    friend struct Description<ControlsPanel>;

    void OnControllerUpdate(NControllerUpdate& message);
    void ShowPicture();

    // A picture for each kind of controller.
    Ref<SceneObject> _ps5Obj;
    Ref<SceneObject> _ps4Obj;
    Ref<SceneObject> _xboxObj;
    Ref<SceneObject> _switchProObj;
    Ref<SceneObject> _switchDockedObj;
    Ref<SceneObject> _switchDualWieldObj;
    Ref<SceneObject> _switchJoyconLeftObj;
    Ref<SceneObject> _switchJoyconRightObj;
    Ref<SceneObject> _curObj; // the one that is shown

    Listening _whileShown;
};

/// The buttons by which a gamepad leads through the menus. Stays while they do, but is seen only with a
/// gamepad in hand.
class ControllerHintPanel : public RootPanel {
public:
    bool makesWayForCutscenes() const override { return true; }

    void OnStart() override;

private:
    friend struct Description<ControllerHintPanel>;

    void HideWhenShown();
    void ShowWhenHidden();
    void OnControllerUpdate(NControllerUpdate& message);

    Ref<CanvasGroup> _contentCg;
};
