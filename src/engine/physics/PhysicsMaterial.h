#pragma once

#include "engine/assets/Asset.h"

/// What a collider is made of. Footsteps and the like tell materials apart by name.
class PhysicsMaterial : public Asset {
public:
    float friction = 0.6f;
    float bounciness = 0; // 0 stays where it falls, 1 comes back up
};
