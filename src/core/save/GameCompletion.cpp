#include "core/save/GameCompletion.h"

#include "core/save/SaveManager.h"
#include "engine/object/Describe.h"

COMPONENT(CompleteReturnSaveStateGenerator)
    .field("nextEffect", &CompleteReturnSaveStateGenerator::_nextEffect)
    .call("Trigger", &CompleteReturnSaveStateGenerator::Trigger);
COMPONENT(TriggerGameCompleteState).call("Trigger", &TriggerGameCompleteState::Trigger);

void CompleteReturnSaveStateGenerator::Trigger()
{
    SaveManager::CreateTempCompleteSaveState();
    if (_nextEffect)
        _nextEffect->Trigger();
}

void TriggerGameCompleteState::Trigger()
{
    SaveManager::Save();
    SaveManager::SetGameComplete();
    SaveManager::ReplaceSaveFileWithTempCompleteFile();
}
