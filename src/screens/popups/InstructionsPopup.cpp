#include "screens/popups/InstructionsPopup.h"

#include "core/messages/ScreenMessages.h"
#include "engine/object/Describe.h"
#include "engine/text/Strings.h"
#include "input/navigation/ControllerType.h"
#include "input/prompts/ControllerDisplayChooser.h"
#include "input/prompts/IconHolder.h"
#include "input/prompts/InputLocalisedTextMapping.h"
#include "input/prompts/InstructionSet.h"
#include "progress/achievements/GameServicesManager.h"

#include <charconv>

COMPONENT(InstructionsPopup)
    .base<BasePopup>()
    .needs("templateHolder", &InstructionsPopup::_templateHolder)
    .needs("instructionSet", &InstructionsPopup::_instructionSet)
    .needs("inputNameMapping", &InstructionsPopup::_inputNameMapping);

bool InstructionsPopup::OnOpen(const std::vector<std::string>& fields)
{
    int id = -1;
    std::from_chars(fields[0].data(), fields[0].data() + fields[0].size(), id);
    _instruction = _instructionSet->Find(id);
    return _instruction;
}

bool InstructionsPopup::UpdateContent()
{
    if (!_instruction)
        return false;
    const SceneObject* picture = FillIconHolder(*_templateHolder, _instruction->inputTemplate);
    if (picture)
        GameServicesManager::SendAnalyticsEvent("Instruction_Event_" +
                                                Replaced(_instruction->inputTemplate->name(), " ", "_"));
    // On a keyboard the text names the key, and not the finger's button.
    bool isTouch = Messenger::Ask<QConsoleType>().controllerType == ControllerType::Touch;
    auto* control = picture && isTouch ? picture->Get<ControllerDisplayChooser>() : nullptr;
    MobilePath finger = control ? control->GetMobilePath() : MobilePath::none;
    SetTitle(_instruction->title.text());
    SetDescription(_inputNameMapping->GetReplacedText(_instruction->description.text(), finger));
    return true;
}

// ---- Another device in hand ----

void InstructionsPopup::OnShowStart()
{
    BasePopup::OnShowStart();
    _whileShown.End();
    _whileShown.To<NControllerUpdate, &InstructionsPopup::OnControllerUpdate>(this);
}

void InstructionsPopup::OnControllerUpdate(NControllerUpdate& message)
{
    if (message.controllerType == ControllerType::None || message.controllerType == _curControllerType)
        return;
    _curControllerType = message.controllerType;
    UpdateContent();
}

void InstructionsPopup::OnHideStart()
{
    BasePopup::OnHideStart();
    _whileShown.End();
}

void InstructionsPopup::OnHideComplete()
{
    BasePopup::OnHideComplete();
    FillIconHolder(*_templateHolder, nullptr);
}
