#pragma once

#include "core/utils/ObjectPool.h"
#include "ui/panels/RootPanel.h"

#include <optional>
#include <string>

class IntegratedSaveStates;
class SaveStateButton;
struct ActionEvent;

/// Lets makers go on from the states that come with the game. It stands in the scene "Makers".
class DebugPanel : public RootPanel {
public:
    /// A button for each state. Those that are there already serve again.
    void InitializeIntegratedSavestates();
    /// What the button of a state says: "parkGuardsChase" becomes "Park Guards Chase".
    static std::string ProcessText(const std::string& name);

    void OpenDebugPanel(const ActionEvent& context);

    void OnCreate() override;
    void Initialise() override;
    void Show(float delay = 0) override;

protected:
    void OnShowComplete() override;
    void OnHideComplete() override;

private:
    friend struct Description<DebugPanel>;

    void Join();
    void Load(const std::string& state);

    Ref<IntegratedSaveStates> _integratedSaveStatesAsset;
    Ref<RectTransform> _buttonHolder;
    Ref<SaveStateButton> _buttonTemplate;
    std::optional<ObjectPool<SaveStateButton>> _instantiatedButtons;
};
