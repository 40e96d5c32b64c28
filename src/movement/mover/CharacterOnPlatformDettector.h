#pragma once

#include "core/contracts/Contracts.h"
#include "core/lifetime/RegistryComponent.h"

/// On a moving platform: triggers what designers want to happen when somebody comes, goes or jumps there.
class CharacterOnPlatformDettector : public RegistryComponent<CharacterOnPlatformDettector> {
public:
    void CharacterEnteredPlatform() { TriggerAll(_enterEffects); }
    void CharacterLeftPlatform() { TriggerAll(_leaveEffects); }
    void CharacterLandedOnPlatform() { TriggerAll(_landedEffects); }
    void CharacterJumpedOffPlatform() { TriggerAll(_jumpedOffEffects); }

private:
    friend struct Description<CharacterOnPlatformDettector>;

    std::vector<Ref<ITriggerEffect>> _enterEffects, _leaveEffects, _landedEffects, _jumpedOffEffects;
};
