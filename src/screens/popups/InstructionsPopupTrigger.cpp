#include "core/messages/DialogueMessages.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "input/prompts/InstructionSet.h"

#include <charconv>

/// Teaches the hero something when he comes here for the first time in a game.
struct InstructionsPopupTrigger : HeroVolume<Saver> {
    void OnHeroEnter() override
    {
        if (std::exchange(_complete, true))
            return;
        char delay[32];
        std::string seconds(delay, std::to_chars(delay, std::end(delay), _popupDelay).ptr);
        Messenger::Dispatch(CTriggerOpenInstructionPopup{
            .optionalValue = std::to_string(idNumber) + "," + seconds, .stopPlayerInput = stopPlayerInput});
    }

    InstructionNumber idNumber;
    float _popupDelay = 0;
    bool stopPlayerInput = true;
    bool _complete = false;
};

COMPONENT(InstructionsPopupTrigger)
    .base<Saver>()
    .field("idNumber", &InstructionsPopupTrigger::idNumber)
    .field("popupDelay", &InstructionsPopupTrigger::_popupDelay)
    .field("stopPlayerInput", &InstructionsPopupTrigger::stopPlayerInput)
    .saved("complete", &InstructionsPopupTrigger::_complete);
