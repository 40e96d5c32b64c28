#pragma once

#include "engine/animation/Animator.h"

/// All that one animator does at a moment, to go on from there later.
struct AnimatorStateSaveLoad {
    struct AnimatorStateData {
        int StateHash = 0; // of the first layer
        float NormalizedTime = 0;
        std::vector<std::string> StateBoolNames;
        std::vector<bool> StateBoolValues;
        std::vector<std::string> StateFloatNames;
        std::vector<float> StateFloatValues;
        std::vector<std::string> StateIntegerNames;
        std::vector<int> StateIntegerValues;
    };

    static AnimatorStateData SaveAnimatorState(const Animator& animator);
    static std::string SaveAnimatorStateJSON(const Animator& animator);
    static void LoadAnimatorState(const AnimatorStateData& data, Animator& animator);
    static void LoadAnimatorStateJSON(const std::string& json, Animator& animator);
};

namespace AnimatorEx {
/// A parameter, and what it is set to.
struct AnimParam {
    AnimatorController::Parameter::Kind type{};
    std::string paramName;
    float data = 0; // an animator keeps any of them so
};

/// Goes on with the same values, in the states of the same names.
void SwitchAnimatorController(Animator& animator, AnimatorController* controller);
} // namespace AnimatorEx
