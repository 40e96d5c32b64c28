#include "ui/panels/UIRoot.h"

#include "core/lifetime/LoadManager.h"
#include "core/messages/UIRootMessages.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "input/InputMessages.h"
#include "input/NewControls.h"
#include "input/navigation/InputDeviceDetector.h"
#include "ui/panels/PreloaderRootPanel.h"

#include <stdexcept>

ENUM_NAMES(UIControllerSetupType, {UIControllerSetupType::Nothing, "Nothing"},
           {UIControllerSetupType::DontDestroyOnLoad, "DontDestroyOnLoad"},
           {UIControllerSetupType::EnableInputAfterHidingAllPanels, "EnableInputAfterHidingAllPanels"},
           {UIControllerSetupType::Everything, "Everything"})

COMPONENT(UIRoot)
    .field("setup", &UIRoot::_setup)
    .field("startPanel", &UIRoot::_startPanel)
    .field("inputActionRefCancel", &UIRoot::_inputActionRefCancel);

void UIRoot::Initialise()
{
    if (std::exchange(_isInitialised, true))
        return;
    InitialisePanels();
    if (!_inputActionRefCancel.empty()) {
        if (InputAction* cancel = NewControls::Definition().FindAction(_inputActionRefCancel))
            cancel->performed.Add(this, [this](const ActionEvent&) { CancelCurrentModalOrPanel(); });
        else
            Log::Content(object().path(), "there is no action \"" + _inputActionRefCancel + "\"");
    }
    Messenger::AddPersistentListener<NInputDeviceChanged, &UIRoot::OnInputDeviceChanged>(this);
    Messenger::AddPersistentListener<LoadMessages::NPreloaderReady, &UIRoot::OnPreloaderReady>(this);
    Start(InvokeReady());
    if (FindPanel(Type::Of<PreloaderRootPanel>()))
        LoadManager::SetPreloaderReady(true);
}

void UIRoot::InitialisePanels()
{
    for (RootPanel* each : object().GetAllInChildren<RootPanel>(true))
        AddPanel(*each);
}

void UIRoot::AddPanel(RootPanel& panel)
{
    auto isSameClass = [&](const Ref<RootPanel>& other) { return other && &other->type() == &panel.type(); };
    if (std::any_of(_panels.begin(), _panels.end(), isSameClass))
        return;
    panel.onShowStartCallback.Add(this, &UIRoot::OnShowPanelStart);
    panel.onShowCompleteCallback.Add(this, &UIRoot::OnShowPanelComplete);
    panel.onHideStartCallback.Add(this, &UIRoot::OnHidePanelStart);
    panel.onHideCompleteCallback.Add(this, &UIRoot::OnHidePanelComplete);
    panel.Initialise();
    _panels.push_back(&panel);
}

Routine UIRoot::InvokeReady()
{
    co_await Seconds{0.1f};
    Messenger::Dispatch(NUIControllerInitialised{});
}

Canvas* UIRoot::canvas() const
{
    return Get<Canvas>();
}

// ---- Panels by class ----

RootPanel* UIRoot::FindPanel(const Type& type) const
{
    for (const Ref<RootPanel>& each : _panels)
        if (each && &each->type() == &type)
            return each;
    for (const Ref<RootPanel>& each : _panels)
        if (each && each->type().Is(type))
            return each;
    return nullptr;
}

RootPanel& UIRoot::GetPanelByType(const Type& type) const
{
    if (RootPanel* panel = FindPanel(type))
        return *panel;
    throw std::runtime_error("Trying to locate '" + type.name + "', but it doesn't exist!");
}

void UIRoot::ShowStartPanel(bool isAnimating)
{
    if (!_startPanel)
        throw std::runtime_error("No 'Start Panel' has been defined in this UI controller.");
    if (isAnimating)
        _startPanel->Show();
    else
        _startPanel->ShowForced();
}

void UIRoot::HideAll(float delay)
{
    ClearPanelHistory(); // nothing is to come back
    for (const Ref<RootPanel>& each : std::vector(_panels))
        if (each)
            each->Hide(delay);
}

void UIRoot::HideAllByType(PanelType panelType, float delay)
{
    if (panelType == PanelType::Normal)
        ClearPanelHistory(); // nothing is to come back
    for (const Ref<RootPanel>& each : std::vector(_panels))
        if (each && each->panelType() == panelType)
            each->Hide(delay);
}

void UIRoot::TryHideCurrentPanel(float delay)
{
    if (_currentPanel)
        _currentPanel->Hide(delay);
}

// ---- History ----

bool UIRoot::IsPanelInHistory(const Type& type) const
{
    return std::any_of(_panelHistory.begin(), _panelHistory.end(),
                       [&](const Ref<RootPanel>& each) { return each && &each->type() == &type; });
}

void UIRoot::TryAddingPanelToHistory(RootPanel& panel)
{
    if (panel.panelType() == PanelType::Normal &&
        (_panelHistory.empty() || _panelHistory.back().get() != &panel))
        _panelHistory.push_back(&panel);
}

bool UIRoot::TryRemovingPanelInHistory(const RootPanel& panel)
{
    if (_panelHistory.empty() || _panelHistory.back().get() != &panel)
        return false;
    _panelHistory.pop_back();
    return true;
}

// ---- The way of the panels ----

static void ToggleAcceptingInput(bool isAccepting)
{
    Messenger::Dispatch(CInputToggleAcceptingInput{.isAcceptingInput = isAccepting});
}

void UIRoot::OnShowPanelStart(RootPanel& panel)
{
    bool isNormal = panel.panelType() == PanelType::Normal;
    bool covers = isNormal || dynamic_cast<PreloaderRootPanel*>(&panel);
    if (covers && _currentPanel && _currentPanel != &panel) {
        if (EventSystem* events = EventSystem::current())
            events->Select(nullptr);
        _currentPanel->Hide();
    }

    if (panel.panelType() == PanelType::Modal) {
        Ref<RootPanel> before = std::exchange(_currentModal, &panel);
        if (_currentPanel)
            _currentPanel->ToggleButtons(false);
        if (before && before != &panel)
            before->Hide();
    }

    if (isNormal && _currentPanel != &panel) {
        _currentPanel = &panel;
        if (panel.Has(PanelSetupType::ClearPanelHistory))
            ClearPanelHistory();
        TryAddingPanelToHistory(panel);
        History earlier = _panelHistory;
        earlier.pop_back();
        for (const Ref<RootPanel>& each : earlier)
            if (each && each != &panel && each->isShowing())
                each->Hide();
    }

    if (panel.Has(PanelSetupType::DisableTouch))
        ToggleAcceptingInput(false);
}

void UIRoot::OnShowPanelComplete(RootPanel& panel)
{
    if (&panel == topPanel())
        Activate(panel);
}

void UIRoot::OnHidePanelStart(RootPanel& panel)
{
    if (&panel == _currentModal)
        _currentModal = nullptr;
    if (panel.panelType() != PanelType::Normal)
        return;
    bool wasLast = TryRemovingPanelInHistory(panel);
    std::erase_if(_panelHistory, [](const Ref<RootPanel>& each) { return !each; });
    if (_panelHistory.empty()) {
        _currentPanel = nullptr;
        if (_setup == UIControllerSetupType::EnableInputAfterHidingAllPanels)
            ToggleAcceptingInput(true);
    } else if (wasLast) {
        _currentPanel = _panelHistory.back();
        if (!_currentPanel->isShowing())
            _currentPanel->Show();
    }
}

void UIRoot::OnHidePanelComplete(RootPanel&)
{
    if (RootPanel* panel = topPanel(); panel && panel->isShowing() && !panel->isAnimating())
        Activate(*panel);
}

/// Not behind the loading screen: that does it when it has gone.
void UIRoot::Activate(RootPanel& panel)
{
    RootPanel* preloader = FindPanel(Type::Of<PreloaderRootPanel>());
    if (preloader && preloader->isSeen())
        return;
    panel.ToggleButtons(true);
    panel.SetCurrentSelectedObject(InputDeviceDetector::currentType(), InputDeviceDetector::prevType());
}

// ---- From outside ----

RootPanel* UIRoot::topPanel() const
{
    return _currentModal ? _currentModal : _currentPanel;
}

void UIRoot::CancelCurrentModalOrPanel()
{
    if (RootPanel* panel = topPanel())
        panel->TryTriggerCancelAction();
}

void UIRoot::OnInputDeviceChanged(NInputDeviceChanged& message)
{
    if (RootPanel* panel = topPanel())
        panel->SetCurrentSelectedObject(message.controlType, message.prevControlType);
    else if (EventSystem* events = EventSystem::current();
             events && message.controlType == ControllerType::Mouse)
        events->Select(nullptr);
}

void UIRoot::OnPreloaderReady()
{
    HideAllByType(PanelType::Normal);
}
