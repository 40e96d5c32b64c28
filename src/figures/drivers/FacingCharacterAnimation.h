#pragma once

#include "figures/BaseCharacterAnimation.h"

#include <span>

/// A character that turns to the viewer or away from him as it suits what it does. Marks of its animations tell what
/// that is. A flat one is shown from the side that fits; a solid one turns its body while it stands.
class FacingCharacterAnimation : public BaseCharacterAnimation {
public:
    void SetMoveSpeedAndDirection(float speed, Vector3 forward, bool forceSpeed) override;

protected:
    /// What becomes of where it is to look.
    struct Facing {
        enum Side {
            Asked,
            Across, // only to the left or right
            Onward, // twice as far along the view
        };

        Side side = Asked;
        bool needsSide = false; // left or right, as it last was, when there is nothing else
        float away = 0;         // from the viewer; towards him when negative
    };

    /// A mark that begins something else.
    struct Mark {
        const char* name;
        int state;
    };

    /// The first ones hold at the start.
    virtual Facing facing(float speed, bool isLookingAway) = 0;
    virtual std::span<const Mark> marks() const = 0;
    /// After a mark that leads to a state, which may be the one that it was in.
    virtual void OnMark(bool /*isNew*/) {}

    void OnAnimationEvent(NAnimationEvent& message) override;
    void StandStill() { SetMoveSpeedAndDirection(0, Math::zero, false); }

    int _overrideState = 0;

private:
    void TurnBody(Vector3 towards);
};
