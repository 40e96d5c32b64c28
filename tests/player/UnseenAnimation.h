#pragma once

#include "movement/mover/CharacterAnimation.h"

/// Shows nothing. Tests override what they want to know.
struct UnseenAnimation : CharacterAnimation {
    void SetMoveSpeedAndDirection(float, Vector3, bool) override {}
    void SetState(std::string_view, bool) override {}
    void SetFloat(std::string_view, float) override {}
    void SetTrigger(std::string_view) override {}
    void SetInteger(std::string_view, int) override {}
    void DropItem() override {}
    void PickUpItem() override {}
    void SetMaterialBlockFloat(std::string_view, float) override {}
    void SetMaterialBlockColor(std::string_view, Color) override {}
};
