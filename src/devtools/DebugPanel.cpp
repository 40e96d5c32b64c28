/*
 * A panel with one button for each save state in an asset; a press loads that state. It waits for
 * the notice that the UI controller is ready, joins it and then listens for the debug action,
 * which shows or hides it. Player input goes off when showing begins and comes back when hiding is
 * complete.
 */
#include "devtools/DebugPanel.h"

#include "core/messages/UIRootMessages.h"
#include "core/save/SaveManager.h"
#include "devtools/IntegratedSaveStates.h"
#include "engine/object/Describe.h"
#include "input/InputManager.h"
#include "input/navigation/CustomSelectable.h"
#include "input/navigation/InputDeviceDetector.h"
#include "levels/screens/UIController.h"
#include "screens/menu/MainMenuPanel.h"
#include "ui/buttons/LabelledButtons.h"

#include <cctype>

COMPONENT(DebugPanel)
    .base<RootPanel>()
    .field("integratedSaveStatesAsset", &DebugPanel::_integratedSaveStatesAsset)
    .needs("buttonHolder", &DebugPanel::_buttonHolder)
    .needs("buttonTemplate", &DebugPanel::_buttonTemplate);

void DebugPanel::OnCreate()
{
    Messenger::AddPersistentListener<NUIControllerInitialised, &DebugPanel::Join>(this);
}

void DebugPanel::Join()
{
    // Once the panel is initialised, a repeated notice must not add it or its input handler a
    // second time.
    if (isInitialised() || !UIController::hasInstance())
        return;
    UIController::instance()->AddPanel(*this);
    InputManager::instance()->input()->UI.DebugMenu.performed.Add(this, &DebugPanel::OpenDebugPanel);
}

void DebugPanel::Initialise()
{
    if (isInitialised())
        return;
    InitializeIntegratedSavestates(); // first: the panel looks its buttons up once
    RootPanel::Initialise();
}

// ---- The states ----

void DebugPanel::InitializeIntegratedSavestates()
{
    // Without the asset the panel still works, but has no state buttons.
    if (!_integratedSaveStatesAsset)
        return;
    if (!_instantiatedButtons)
        _instantiatedButtons.emplace(_buttonHolder->object(), *_buttonTemplate, 0);
    // Takes back the buttons of an earlier call, so the list isn't doubled and the count below
    // starts from zero.
    _instantiatedButtons->Reset();
    for (const auto& state : _integratedSaveStatesAsset->saveFiles()) {
        if (!state)
            continue;
        SaveStateButton& button = _instantiatedButtons->Spawn();
        // Counts spawned buttons and not list places, so the first state that isn't empty gets the
        // selection even when empty ones stand before it.
        if (_instantiatedButtons->actives().size() == 1)
            SetInitialSelectable(&button.selectable());
        button.object().SetSiblingIndex(INT_MAX); // in the order of the list, also the next time
        button.SetText(ProcessText(state->name()));
        button.SetOnClick({this, [this, state] { Load(state->text); }});
    }
}

// Puts a space before each capital that follows a letter, digit or underscore, then raises the
// first letter: "caveTwoNPC" becomes "Cave Two N P C". A name with spaces gets no second ones.
std::string DebugPanel::ProcessText(const std::string& name)
{
    auto isWordLetter = [](char letter) {
        // The cast matters, as isalnum is undefined for negative char values.
        return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_';
    };
    std::string text;
    for (char each : name) {
        if (each >= 'A' && each <= 'Z' && !text.empty() && isWordLetter(text.back()))
            text += ' ';
        text += each;
    }
    if (!text.empty())
        text[0] = char(std::toupper(static_cast<unsigned char>(text[0])));
    return text;
}

void DebugPanel::Load(const std::string& state)
{
    // This panel and an open main menu are told to hide before the load begins.
    Hide();
    if (auto* menu = UIController::Find<MainMenuPanel>(); menu && menu->isShowing())
        menu->Hide();
    SaveManager::LoadFromText(state);
}

// ---- Coming and going ----

void DebugPanel::OpenDebugPanel(const ActionEvent&)
{
    if (isShowing())
        UIController::instance()->Hide<DebugPanel>();
    else
        UIController::instance()->Show<DebugPanel>();
}

void DebugPanel::Show(float delay)
{
    // Input stays off until OnHideComplete(), so the hero doesn't react while the panel is up.
    InputManager::DisablePlayerInput();
    RootPanel::Show(delay);
}

void DebugPanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    SetCurrentSelectedObject(InputDeviceDetector::currentType(), InputDeviceDetector::prevType());
    UIController::EnableMap();
}

void DebugPanel::OnHideComplete()
{
    RootPanel::OnHideComplete();
    InputManager::EnablePlayerInput();
    RootPanel* current = UIController::instance()->currentPanel();
    // Gives the selection back to the panel that is current now, unless it is a permanent one.
    if (current && current->panelType() != PanelType::Permanent)
        current->SetCurrentSelectedObject(InputDeviceDetector::currentType(),
                                          InputDeviceDetector::prevType());
}
