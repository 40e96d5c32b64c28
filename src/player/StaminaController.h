#pragma once

#include "core/contracts/Contracts.h"
#include "engine/run/RoutineSlot.h"
#include "movement/mover/MoverContracts.h"

#include <vector>

class CharacterMoverNavmesh;
class ProgressProviderAsset;
class ScaleElementReference;
class ToggleElementReference;
struct NPopupShowing;

/// How long the hero can sprint. Whoever spends all of it is slow for a while. Its level grows with the story.
class StaminaController : public Component, public IChangingMovementSpeedModifier, public IProgressProvider {
public:
    float progress() const override { return _stamina / maximum(); }
    Event<float, float>& OnProgressChanged() override { return _onProgressChanged; }

    int level() const { return _level; }
    void SetLevel(int level, bool fillStamina, bool animate);
    void IncreaseLevelByOne(bool fillStamina) { SetLevel(_level + 1, fillStamina, true); }

    // While exhausted it weighs on the mover.
    float speedModifier() const override { return isExhausted() ? _timeoutMovementSpeedModifier : 1; }
    bool blockSprint() const override { return isExhausted(); }
    Event<>& OnModifierChanged() override { return _onModifierChanged; }

    void OnCreate() override;
    void OnUpdate() override;

private:
    friend struct Description<StaminaController>;

    void Init(); // when the level is ready
    void OnPopupShowing(NPopupShowing& message);
    void GiveWhatIsOwed();
    void Save();
    void Load();

    bool isExhausted() const { return _timeoutTimer > 0; }
    float maximum() const { return _maxStaminaLevels[size_t(_level)]; }
    void Drain();
    void TellProgress(float previous);
    Routine ShowGrowth();

    Ref<CharacterMoverNavmesh> _mover;
    std::vector<float> _maxStaminaLevels{5}; // seconds of sprinting, for each level
    std::vector<Vector3> _staminaBarScaleLevels;
    float _regenSpeed = 1; // a second
    float _timeoutMovementSpeedModifier = 0.5f;
    float _timeoutTime = 2; // seconds of exhaustion

    Ref<ProgressProviderAsset> _staminaTrackerAsset; // for those who show it
    Ref<ScaleElementReference> _staminaScaleReference;
    Ref<ScaleElementReference> _staminaBgGrowScaleRef;
    Ref<ToggleElementReference> _staminaToggleBgGrowRef;

    int _level = 0;
    float _stamina = 1;
    float _timeoutTimer = 0;
    Vector3 _lastPosition{0};
    Event<> _onModifierChanged;
    Event<float, float> _onProgressChanged;
    RoutineSlot _waitTweenStaminaRoutine;
};
