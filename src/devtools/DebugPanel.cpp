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
    if (!_integratedSaveStatesAsset)
        return;
    const auto& files = _integratedSaveStatesAsset->saveFiles();
    for (size_t i = 0; i < files.size(); ++i) {
        if (i == _instantiatedButtons.size()) {
            SceneObject& made = Clone(_buttonTemplate->object(), &_buttonHolder->object());
            _instantiatedButtons.push_back(made.Get<SaveStateButton>());
        }
        SaveStateButton& button = *_instantiatedButtons[i];
        if (i == 0)
            SetInitialSelectable(&button.selectable());
        if (!files[i])
            continue;
        button.SetText(ProcessText(files[i]->name()));
        button.SetOnClick({this, [this, state = files[i]] { Load(state->text); }});
        button.object().SetActive(true);
    }
    for (size_t i = files.size(); i < _instantiatedButtons.size(); ++i)
        _instantiatedButtons[i]->object().SetActive(false);
}

std::string DebugPanel::ProcessText(const std::string& name)
{
    auto isWordLetter = [](char letter) {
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
    if (current && current->panelType() != PanelType::Permanent)
        current->SetCurrentSelectedObject(InputDeviceDetector::currentType(),
                                          InputDeviceDetector::prevType());
}
