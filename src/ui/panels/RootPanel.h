#pragma once

#include "engine/event/Event.h"
#include "engine/tween/TweenSlot.h"
#include "ui/tweens/TweenCollections.h"

class Canvas;
class CanvasGroup;
class GraphicRaycaster;
class Selectable;
class StandardButton;
enum class ControllerType : int;

enum class PanelType {
    Normal,    // one is current, and hiding it leads back to the one before
    Permanent, // beside the others
    Modal      // one at a time, on top
};

enum class PanelSetupType {
    Nothing = 0,
    DefaultCanvasAnimation = 2, // fades
    ControllerCancelHide = 4,   // the cancel action hides it
    DisableTouch = 8,           // showing it takes touches away from the world
    ClearPanelHistory = 16,     // nothing to go back to
    Everything = -1
};

/// The base of every screen, popup and bar. Showing and hiding take 0.3 s of real time; the panel tells of
/// their start and end, and the UI root that found it does the rest. Its canvases, raycasters and controls
/// are looked up once: later ones are not switched with it.
class RootPanel : public Component {
public:
    // Raised with every show and hide, also when nothing changes by it. Those with "Once" are emptied first.
    Event<RootPanel&> onShowStartCallback;
    Event<RootPanel&> onShowStartOnceCallback;
    Event<RootPanel&> onShowCompleteCallback;
    Event<RootPanel&> onShowCompleteOnceCallback;
    Event<RootPanel&> onHideStartCallback;
    Event<RootPanel&> onHideCompleteCallback;
    Event<RootPanel&> onHideCompleteOnceCallback;

    PanelType panelType() const { return _panelType; }
    bool isShowing() const { return _showingValue > 0; } // from the call on
    bool isHiding() const { return _showingValue < 0; }
    bool isAnimating() const { return _showingValue != -1 && _showingValue != 1; }
    bool isSeen() const { return isShowing() || isAnimating(); } // if only on its way out
    bool Has(PanelSetupType setup) const { return int(_setup) & int(setup); }

    // What it means for the others while it is shown.
    /// The HUD stays away.
    virtual bool coversHud() const { return false; }
    /// It has the player to itself: no menu opens, and those that are open close.
    virtual bool blocksMenus() const { return false; }
    /// It is such a menu.
    virtual bool makesWayForCutscenes() const { return false; }

    /// Brings it into the hidden state, once. The UI root does it.
    virtual void Initialise();

    virtual void Show(float delay = 0);
    virtual void Hide(float delay = 0);
    // At once, without animation.
    virtual void ShowForced();
    virtual void HideForced();

    /// Whether its controls can be used.
    virtual void ToggleButtons(bool isEnabled);
    void ToggleBackgroundButtonEnabled(bool isEnabled);
    /// Hides when the panel allows that; answers whether it did.
    virtual bool TryTriggerCancelAction();

    /// What gamepads and keyboards begin with.
    void SetInitialSelectable(Selectable* selectable);
    /// Selects what suits the device, once the panel is fully shown.
    void SetCurrentSelectedObject(ControllerType controlType, ControllerType prevControlType);

    CanvasGroup& canvasGroup();
    const std::vector<Ref<StandardButton>>& buttons(); // the last in the hierarchy comes first

    void OnStart() override;

protected:
    static constexpr float showDuration = 0.3f;

    virtual void ShowTween(float delay, float duration = showDuration);
    virtual void HideTween(float delay, float duration = showDuration);

    // Overriders call these first.
    virtual void OnShowStart();
    virtual void OnShowComplete();
    virtual void OnHideStart();
    virtual void OnHideComplete();
    virtual void OnClickClose(StandardButton& button);

    bool isInitialised() const { return _isInitialised; }
    /// The button on the panel's own object; clicking it closes the panel. May be none.
    StandardButton* backgroundButton() const;

    PanelType _panelType = PanelType::Normal;
    Ref<Selectable> _initialSelectable;

private:
    friend struct Description<RootPanel>;

    void Animate(TweenSlot& slot, float delay, float duration, float goal);
    void KillTweens();
    void ToggleCanvases(bool isEnabled);
    void TriggerTweenCollections(PanelTweenStates state, bool isAnimating, float delay = 0);
    template <class T>
    T* FindElementAtMousePosition();
    void HighlightHovered();

    PanelSetupType _setup =
        PanelSetupType(int(PanelSetupType::DefaultCanvasAnimation) | int(PanelSetupType::DisableTouch));
    bool _alwaysTryMouseSelect = false; // prefers the control under the pointer
    Ref<RootPanel> _backgroundPanel;    // shown with this one
    std::vector<PanelTweenCollection> _tweenCollections;

    bool _isInitialised = false;
    bool _isEnabled = false;
    float _showingValue = 0; // from -1, hidden, to 1, shown
    TweenSlot _tweenShow;
    TweenSlot _tweenHide;

    struct Parts {
        std::vector<Ref<Canvas>> canvases;
        std::vector<Ref<GraphicRaycaster>> raycasters;
        std::vector<Ref<Selectable>> selectables; // those without a button
        std::vector<Ref<StandardButton>> buttons;
    };
    const Parts& parts();

    Parts _parts;
    bool _arePartsKnown = false;
};
