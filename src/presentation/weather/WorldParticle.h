#pragma once

#include "engine/object/Component.h"
#include "engine/object/EnumNames.h"

#include <map>

class ParticleSystem;

/// What fills the air around the hero.
enum class WorldParticleType {
    None = 0,
    RainLight = 10,
    RainHeavy = 11,
    DandelionsLight = 20,
    DandelionsHeavy = 21,
};

ENUM_NAMES(WorldParticleType, {WorldParticleType::None, "None"}, {WorldParticleType::RainLight, "RainLight"},
           {WorldParticleType::RainHeavy, "RainHeavy"},
           {WorldParticleType::DandelionsLight, "DandelionsLight"},
           {WorldParticleType::DandelionsHeavy, "DandelionsHeavy"})

/// Marks a volume where it is in the air, and each effect that shows it.
class WorldParticle : public Component {
public:
    WorldParticleType ParticleType = WorldParticleType::None;

    /// Whether more of it comes; what is in the air already stays.
    void SetState(bool emits);

private:
    friend struct Description<WorldParticle>;

    std::vector<Ref<ParticleSystem>> _particleSystems;
};

/// Goes with the hero and shows him the effects below it, each while he is in a volume of its type. The first of a type
/// counts.
class OrvanelWorldParticleController : public Component {
public:
    void SetParticle(WorldParticleType type, bool emits);

    void OnStart() override;
    void OnTriggerEnter(Collider& other) override { Count(other, 1); }
    void OnTriggerExit(Collider& other) override { Count(other, -1); }

private:
    void Count(const Collider& other, int change);

    std::map<WorldParticleType, Ref<WorldParticle>> _particleObjectDictionary;
    std::map<WorldParticleType, int> _volumes; // that he is in: they may overlap
};
