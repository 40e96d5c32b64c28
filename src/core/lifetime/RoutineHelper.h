#pragma once

#include "engine/object/SceneObject.h"

#include <functional>

/// Runs routines and delayed calls for code that has no scene object of its own, over all scene loads.
class RoutineHelper : public Component {
public:
    /// Made at first use.
    static RoutineHelper& instance();

    /// Calls back once, after game time or real time. The only call here that other threads may make, once
    /// the game runs; theirs start one a frame.
    static void WaitForSeconds(float seconds, std::function<void()> callback,
                               bool isTimeScaleIndependent = false);

    /// Calls back in the fourth frame from now.
    void CallNextFrame(std::function<void()> action);

    void OnStart() override;
    void OnUpdate() override;
};
