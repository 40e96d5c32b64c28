#include "player/StaminaController.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/save/Owed.h"
#include "core/save/PersistentDataManager.h"
#include "core/save/SaveData.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "progress/achievements/AchievementManager.h"
#include "scripting/ElementReferences.h"
#include "scripting/ProgressProviderAsset.h"

COMPONENT(StaminaController)
    .needs("mover", &StaminaController::_mover)
    .field("maxStaminaLevels", &StaminaController::_maxStaminaLevels)
    .field("staminaBarScaleLevels", &StaminaController::_staminaBarScaleLevels)
    .field("regenSpeed", &StaminaController::_regenSpeed)
    .field("timeoutMovementSpeedModifier", &StaminaController::_timeoutMovementSpeedModifier)
    .field("timeoutTime", &StaminaController::_timeoutTime)
    .field("staminaTrackerAsset", &StaminaController::_staminaTrackerAsset)
    .field("staminaScaleReference", &StaminaController::_staminaScaleReference)
    .field("staminaBgGrowScaleRef", &StaminaController::_staminaBgGrowScaleRef)
    .field("staminaToggleBgGrowRef", &StaminaController::_staminaToggleBgGrowRef);

void StaminaController::OnCreate()
{
    if (_maxStaminaLevels.empty())
        _maxStaminaLevels = {5};
    _stamina = maximum(); // the screen is there before the level is ready
    TellProgress(progress());
    Messenger::AddPersistentListener<NLevelReady, &StaminaController::Init>(this);
    Messenger::AddPersistentListener<NPopupShowing, &StaminaController::OnPopupShowing>(this);
    Messenger::AddPersistentListener<CPlayerLoadPosition, &StaminaController::Load>(this);
    Messenger::AddPersistentListener<CLevelSave, &StaminaController::Save>(this);
}

void StaminaController::Init()
{
    if (_mover && !_mover->HasSpeedModifier(this))
        _mover->AddSpeedModifier(this);
    if (_staminaToggleBgGrowRef) // the screen outlives a hero who left while his bar grew
        _staminaToggleBgGrowRef->SetValue(false, false, true);
    SetLevel(_level, true, false);
    GiveWhatIsOwed();
}

/// The card after a meal tells that he has more breath now.
void StaminaController::OnPopupShowing(NPopupShowing& message)
{
    if (message.isInstruction)
        GiveWhatIsOwed();
}

void StaminaController::GiveWhatIsOwed()
{
    for (const std::string& meal : Owed::All(Owed::breath))
        if (Owed::Settle(Owed::breath, meal))
            IncreaseLevelByOne(true);
}

void StaminaController::Save()
{
    JSONSaveData(PersistentDataManager::playerData()).SetInt("staminaLevel", _level);
}

void StaminaController::Load()
{
    int saved = ImmutableJSONSaveData(PersistentDataManager::playerData()).GetInt("staminaLevel");
    _level = std::clamp(saved, 0, int(_maxStaminaLevels.size()) - 1);
    _stamina = maximum();
    if (_staminaScaleReference && size_t(_level) < _staminaBarScaleLevels.size())
        _staminaScaleReference->SetValue(_staminaBarScaleLevels[size_t(_level)], false, true, false);
}

// ---- Levels ----

void StaminaController::SetLevel(int level, bool fillStamina, bool animate)
{
    float previous = progress();
    _level = std::clamp(level, 0, int(_maxStaminaLevels.size()) - 1);
    if (fillStamina)
        _stamina = maximum();
    TellProgress(previous);
    if (_level + 1 == int(_maxStaminaLevels.size()))
        AchievementManager::SetValue(AchievementNames::GetFullStamina, 1);
    if (animate)
        _waitTweenStaminaRoutine.Start(this, ShowGrowth());
}

Routine StaminaController::ShowGrowth()
{
    bool isShown = _staminaTrackerAsset && _staminaToggleBgGrowRef;
    if (isShown) {
        _staminaTrackerAsset->SetValue(0.99f); // a full bar may be hidden
        _staminaToggleBgGrowRef->SetValue(true, true, false);
    }
    co_await EndOfFrame{};
    co_await PhysicsStep{};
    if (_staminaScaleReference && _staminaBgGrowScaleRef && size_t(_level) < _staminaBarScaleLevels.size()) {
        Vector3 scale = _staminaBarScaleLevels[size_t(_level)];
        _staminaScaleReference->SetValue(scale, true, false, false);
        _staminaBgGrowScaleRef->SetValue(scale, false, false, false);
    }
    co_await Seconds{2};
    if (isShown) {
        _staminaTrackerAsset->SetValue(1);
        _staminaToggleBgGrowRef->SetValue(false, true, false);
    }
}

// ---- Sprinting and resting ----

void StaminaController::OnUpdate()
{
    if (!_mover || GameManager::ShuldBePaused(true))
        return;
    Vector3 position = _mover->position();
    bool hasMoved = !Math::Same(position, _lastPosition);
    _lastPosition = position;
    if (isExhausted()) {
        _timeoutTimer = Math::MoveTowards(_timeoutTimer, 0, Time::delta());
        if (!isExhausted())
            _onModifierChanged();
        return;
    }
    float previous = progress();
    if (hasMoved && _mover->isSprinting())
        Drain();
    else if (_stamina < maximum())
        _stamina = Math::MoveTowards(_stamina, maximum(), _regenSpeed * Time::delta());
    else
        return;
    TellProgress(previous);
}

void StaminaController::Drain()
{
    _stamina = std::max(_stamina - Time::delta(), 0.0f);
    if (_stamina > 0)
        return;
    _timeoutTimer = _timeoutTime;
    _mover->SetSprinting(false); // or he would spend each breath at once, and never come to rest
    _onModifierChanged();
}

void StaminaController::TellProgress(float previous)
{
    if (_staminaTrackerAsset)
        _staminaTrackerAsset->SetValue(progress());
    _onProgressChanged(progress(), progress() - previous);
}
