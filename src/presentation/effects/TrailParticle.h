/*
 * Names the kinds of ground and gives scenes a marker that carries one. The marker sits on a
 * ground's collider as well as on the effect for it, and equal values bring the two together.
 */
#pragma once

#include "engine/object/Component.h"
#include "engine/object/EnumNames.h"

/// What steps stir up on a ground.
enum class TrailParticleType {
    Default = 0,
    FootprintsMud = 4,
    FootprintsSand = 5,
    WaterPuddle = 6,
    Dust = 7,
    DustCave = 8,
};

// A new kind needs its entry here too.
ENUM_NAMES(TrailParticleType, {TrailParticleType::Default, "Default"},
           {TrailParticleType::FootprintsMud, "FootprintsMud"},
           {TrailParticleType::FootprintsSand, "FootprintsSand"},
           {TrailParticleType::WaterPuddle, "WaterPuddle"}, {TrailParticleType::Dust, "Dust"},
           {TrailParticleType::DustCave, "DustCave"})

/// Marks a ground's collider with it.
class TrailParticle : public Component {
public:
    TrailParticleType ParticleType = TrailParticleType::Default;
};
