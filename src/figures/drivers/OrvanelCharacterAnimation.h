/*
 * Declares the hero's animation driver, which adds a freeze, a lantern skin and facing states of
 * its own to a character that turns by marks.
 */
#pragma once

#include "figures/drivers/FacingCharacterAnimation.h"

class ITriggerEffect;
struct NParkStatusChanged;

/// The hero.
class OrvanelCharacterAnimation : public FacingCharacterAnimation {
public:
    void SetMoveSpeedAndDirection(float speed, Vector3 forward, bool forceSpeed) override;
    /// He has been caught.
    void StartFreeze();
    void SetLanternSkin(bool enabled);

    void OnStart() override;

protected:
    // The values serve as indices into the table in facing(), so their order matters.
    enum OverrideState { None, EastWest, SouthEastSouthWest, NorthEastNorthWest };

    Facing facing(float speed, bool isLookingAway) override;
    std::span<const Mark> marks() const override;

private:
    friend struct Description<OrvanelCharacterAnimation>;

    void OnParkStatusChanged(NParkStatusChanged& message);

    Ref<ITriggerEffect> _orvanelFreezeParticles;
};
