#include "ui/panels/RootPanel.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/GraphicRaycaster.h"
#include "engine/input/InputDevice.h"
#include "engine/object/Describe.h"
#include "input/navigation/CustomSelectable.h"
#include "input/navigation/InputDeviceDetector.h"
#include "ui/buttons/StandardButton.h"

#include <climits>

ENUM_NAMES(PanelType, {PanelType::Normal, "Normal"}, {PanelType::Permanent, "Permanent"},
           {PanelType::Modal, "Modal"})
ENUM_NAMES(PanelSetupType, {PanelSetupType::Nothing, "Nothing"},
           {PanelSetupType::DefaultCanvasAnimation, "DefaultCanvasAnimation"},
           {PanelSetupType::ControllerCancelHide, "ControllerCancelHide"},
           {PanelSetupType::DisableTouch, "DisableTouch"},
           {PanelSetupType::ClearPanelHistory, "ClearPanelHistory"},
           {PanelSetupType::Everything, "Everything"})

COMPONENT(RootPanel)
    .field("panelType", &RootPanel::_panelType)
    .field("setup", &RootPanel::_setup)
    .field("alwaysTryMouseSelect", &RootPanel::_alwaysTryMouseSelect)
    .field("initialSelectable", &RootPanel::_initialSelectable)
    .field("backgroundPanel", &RootPanel::_backgroundPanel)
    .field("tweenCollections", &RootPanel::_tweenCollections)
    .call("Show", &RootPanel::Show)
    .call("Hide", &RootPanel::Hide);

void RootPanel::Initialise()
{
    if (std::exchange(_isInitialised, true))
        return;
    _arePartsKnown = false;
    object().SetActive(true);
    _showingValue = -1;
    ToggleCanvases(false);
    canvasGroup().SetKeepingSelection(_panelType == PanelType::Modal); // what it covers may be usable
    for (PanelTweenCollection& each : _tweenCollections)
        each.Initialise();
    TriggerTweenCollections(PanelTweenStates::Hide, false);
    if (Has(PanelSetupType::DefaultCanvasAnimation))
        canvasGroup().SetAlpha(0);
    if (StandardButton* background = backgroundButton())
        background->onClickDirect.Add(this, &RootPanel::OnClickClose);
}

void RootPanel::OnStart()
{
    if (isShowing()) {
        OnShowStart();
        OnShowComplete();
    } else {
        _isEnabled = true;
        ToggleButtons(false);
    }
}

// ---- Showing ----

void RootPanel::Show(float delay)
{
    if (isShowing()) {
        OnShowStart();
        OnShowComplete();
        return;
    }
    _showingValue = 0.01f;
    KillTweens();
    ShowTween(delay);
}

void RootPanel::ShowTween(float delay, float duration)
{
    TriggerTweenCollections(PanelTweenStates::Show, true, delay);
    Animate(_tweenShow, delay, duration, 1);
    _tweenShow->OnStart(this, &RootPanel::OnShowStart).OnComplete(this, &RootPanel::OnShowComplete);
}

void RootPanel::ShowForced()
{
    _showingValue = 1;
    KillTweens();
    if (Has(PanelSetupType::DefaultCanvasAnimation))
        canvasGroup().SetAlpha(1);
    TriggerTweenCollections(PanelTweenStates::Show, false);
    if (_backgroundPanel)
        _backgroundPanel->ShowForced();
    OnShowStart();
    OnShowComplete();
    ToggleButtons(true);
}

void RootPanel::OnShowStart()
{
    ToggleCanvases(true);
    if (_backgroundPanel)
        _backgroundPanel->Show();
    onShowStartCallback(*this);
    onShowStartOnceCallback.RaiseOnce(*this);
    if (_panelType == PanelType::Modal)
        object().SetSiblingIndex(INT_MAX);
}

void RootPanel::OnShowComplete()
{
    if (_panelType == PanelType::Permanent)
        ToggleButtons(true);
    onShowCompleteCallback(*this);
    onShowCompleteOnceCallback.RaiseOnce(*this);
}

// ---- Hiding ----

void RootPanel::Hide(float delay)
{
    if (isHiding()) {
        OnHideStart();
        OnHideComplete();
        return;
    }
    ToggleButtons(false);
    _showingValue = -0.01f;
    KillTweens();
    HideTween(delay);
}

void RootPanel::HideTween(float delay, float duration)
{
    TriggerTweenCollections(PanelTweenStates::Hide, true, delay);
    Animate(_tweenHide, delay, duration, -1);
    _tweenHide->OnStart(this, &RootPanel::OnHideStart).OnComplete(this, &RootPanel::OnHideComplete);
}

void RootPanel::HideForced()
{
    _showingValue = -1;
    ToggleButtons(false);
    KillTweens();
    if (Has(PanelSetupType::DefaultCanvasAnimation)) {
        canvasGroup().SetAlpha(0);
        canvasGroup().SetInteractable(false);
    }
    TriggerTweenCollections(PanelTweenStates::Hide, false);
    if (_backgroundPanel)
        _backgroundPanel->HideForced();
    OnHideStart();
    OnHideComplete();
}

void RootPanel::OnHideStart()
{
    onHideStartCallback(*this);
}

void RootPanel::OnHideComplete()
{
    ToggleCanvases(false);
    onHideCompleteCallback(*this);
    onHideCompleteOnceCallback.RaiseOnce(*this);
}

void RootPanel::OnClickClose(StandardButton&)
{
    Hide();
}

bool RootPanel::TryTriggerCancelAction()
{
    if (!_isEnabled || !isShowing() || !Has(PanelSetupType::ControllerCancelHide))
        return false;
    Hide();
    return true;
}

// ---- What moves with it ----

void RootPanel::Animate(TweenSlot& slot, float delay, float duration, float goal)
{
    if (Has(PanelSetupType::DefaultCanvasAnimation)) {
        Tween::KillAll(&canvasGroup());
        Tween::Fade(canvasGroup(), goal > 0 ? 1 : 0, duration).SetDelay(delay).SetRealTime();
    }
    slot = Tween::Value(this, &RootPanel::_showingValue, goal, duration).SetDelay(delay).SetRealTime();
}

void RootPanel::KillTweens()
{
    Tween::KillAll(transform());
    _tweenShow.Kill();
    _tweenHide.Kill();
    for (PanelTweenCollection& each : _tweenCollections)
        each.KillTweens();
    if (Has(PanelSetupType::DefaultCanvasAnimation))
        Tween::KillAll(&canvasGroup());
}

void RootPanel::TriggerTweenCollections(PanelTweenStates state, bool isAnimating, float delay)
{
    for (PanelTweenCollection& each : _tweenCollections)
        each.TriggerTweens(state, isAnimating, delay);
}

void RootPanel::ToggleCanvases(bool isEnabled)
{
    for (const Ref<Canvas>& each : parts().canvases)
        if (each)
            each->SetEnabled(isEnabled);
    for (const Ref<GraphicRaycaster>& each : parts().raycasters)
        if (each)
            each->SetEnabled(isEnabled);
    canvasGroup().SetInteractable(isEnabled);
}

// ---- Its parts ----

template <class T>
static std::vector<Ref<T>> AllBelow(const SceneObject& object)
{
    std::vector<T*> found = object.GetAllInChildren<T>(true);
    return {found.begin(), found.end()};
}

const RootPanel::Parts& RootPanel::parts()
{
    if (std::exchange(_arePartsKnown, true))
        return _parts;
    _parts = {AllBelow<Canvas>(object()), AllBelow<GraphicRaycaster>(object())};
    for (Selectable* each : object().GetAllInChildren<Selectable>(true))
        if (auto* button = each->Get<StandardButton>())
            _parts.buttons.insert(_parts.buttons.begin(), button);
        else
            _parts.selectables.push_back(each);
    return _parts;
}

const std::vector<Ref<StandardButton>>& RootPanel::buttons()
{
    return parts().buttons;
}

StandardButton* RootPanel::backgroundButton() const
{
    return Get<StandardButton>();
}

CanvasGroup& RootPanel::canvasGroup()
{
    auto* group = Get<CanvasGroup>();
    return group ? *group : object().Add<CanvasGroup>();
}

// ---- Controls ----

void RootPanel::ToggleButtons(bool isEnabled)
{
    if (isEnabled == std::exchange(_isEnabled, isEnabled))
        return;
    EventSystem* events = EventSystem::current();
    if (!isEnabled && events && events->selected() && events->selected()->IsBelow(object()))
        events->Select(nullptr);
    for (const Ref<Selectable>& each : parts().selectables)
        if (each)
            each->SetInteractable(isEnabled);
    for (const Ref<StandardButton>& each : parts().buttons)
        if (each) {
            each->Initialise();
            each->SetInteractable(isEnabled);
        }
    if (isEnabled && InputDeviceDetector::currentType() == ControllerType::Mouse)
        HighlightHovered();
}

void RootPanel::ToggleBackgroundButtonEnabled(bool isEnabled)
{
    StandardButton* background = backgroundButton();
    if (!background)
        return;
    background->SetInteractable(isEnabled);
    EventSystem* events = EventSystem::current();
    if (!isEnabled && events && events->selected() == &background->object())
        events->Select(nullptr);
}

void RootPanel::SetInitialSelectable(Selectable* selectable)
{
    _initialSelectable = selectable;
}

void RootPanel::SetCurrentSelectedObject(ControllerType controlType, ControllerType prevControlType)
{
    EventSystem* events = EventSystem::current();
    if (!events || !_isEnabled || _showingValue != 1)
        return;
    if (controlType == ControllerType::Mouse) {
        events->Select(nullptr);
        HighlightHovered();
        return;
    }
    for (const Ref<StandardButton>& each : parts().buttons)
        if (each)
            each->SetMouseHover(false); // only the selection is lit now
    if (prevControlType != ControllerType::Mouse && events->selected())
        return;
    Selectable* chosen = _alwaysTryMouseSelect ? FindElementAtMousePosition<Selectable>() : nullptr;
    if (!chosen || !chosen->isUsable())
        chosen = _initialSelectable;
    if (StandardButton* background = backgroundButton(); background && !_initialSelectable)
        chosen = &background->selectable();
    if (chosen)
        chosen->Select();
}

/// Of the mouse or the first finger, whichever moved last.
static Vector2 PointerPosition()
{
    InputDevice* pointer = InputDevices::Current("Pointer");
    return pointer ? pointer->Find("position")->value() : Vector2(0);
}

void RootPanel::HighlightHovered()
{
    // What is covered has to stay dark: the pointer never came to it, and so will never leave it.
    auto* hovered = FindElementAtMousePosition<StandardButton>();
    std::vector<RaycastHit> hits = EventSystem::HitTest(PointerPosition());
    if (hovered && !hits.empty() && hits.front().object->IsBelow(hovered->object()))
        hovered->SetMouseHover(true);
}

template <class T>
T* RootPanel::FindElementAtMousePosition()
{
    if (!EventSystem::current() || (parts().selectables.empty() && parts().buttons.empty()))
        return nullptr;
    std::vector<RaycastHit> hits;
    for (const Ref<GraphicRaycaster>& each : parts().raycasters)
        if (each)
            each->Raycast(PointerPosition(), hits);
    for (const RaycastHit& hit : hits)
        if (T* found = hit.object->Get<T>())
            return found;
    return nullptr;
}
