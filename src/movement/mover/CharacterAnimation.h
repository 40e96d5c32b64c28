#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

#include <string_view>
#include <vector>

class Animator;

/// How a character looks while it moves: what every mover drives.
class CharacterAnimation : public Component {
public:
    /// `speed` is a share of the walking speed. No direction leaves the facing as it is.
    virtual void SetMoveSpeedAndDirection(float speed, Vector3 forward, bool forceSpeed) = 0;
    virtual void SetState(std::string_view name, bool state) = 0;
    virtual void SetFloat(std::string_view parameterName, float value) = 0;
    virtual void SetTrigger(std::string_view name) = 0;
    virtual void SetInteger(std::string_view name, int value) = 0;
    virtual void DropItem() = 0;
    virtual void PickUpItem() = 0;
    virtual void SetMaterialBlockFloat(std::string_view parameterName, float value) = 0;
    virtual void SetMaterialBlockColor(std::string_view parameterName, Color color) = 0;

    void SetVisible(bool visible);

protected:
    friend struct Description<CharacterAnimation>;

    std::vector<Ref<Animator>> _anim; // some may be missing
};
