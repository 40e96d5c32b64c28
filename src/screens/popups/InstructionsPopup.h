#pragma once

#include "screens/popups/BasePopup.h"

class InputLocalisedTextMapping;
class InstructionSet;
struct NavigationInfo;
struct NControllerUpdate;
enum class ControllerType : int;

/// Shows how something is done, with the controls of the device in hand.
class InstructionsPopup : public BasePopup {
public:
    /// The instruction's number.
    bool OnOpen(const std::vector<std::string>& fields) override;
    bool UpdateContent() override;
    bool isInstruction() const override { return true; }

protected:
    void OnShowStart() override;
    void OnHideStart() override;
    void OnHideComplete() override;

private:
    friend struct Description<InstructionsPopup>;

    void OnControllerUpdate(NControllerUpdate& message);

    Ref<SceneObject> _templateHolder; // of the control's picture
    Ref<InstructionSet> _instructionSet;
    Ref<InputLocalisedTextMapping> _inputNameMapping;

    const NavigationInfo* _instruction = nullptr; // one of the set
    ControllerType _curControllerType{};
    Listening _whileShown;
};
