#pragma once

#include "ai/minds/MindContracts.h"
#include "engine/object/Component.h"

/// Whom a bird can harass.
class IBirdDistractable {
public:
    virtual ~IBirdDistractable() = default;
    virtual void SetDistracted(bool distracted) = 0;
    /// What the bird circles meanwhile; may be none.
    virtual SceneObject* birdTarget() const = 0;
    virtual float distractTime() const = 0; // seconds
};

/// Where a bird harasses a guard.
class ParkGuardBirdTarget : public Component, public IBirdDistractable {
public:
    bool distracted() const { return _distracted; }
    void SetDistracted(bool distracted) override { _distracted = distracted; }
    SceneObject* birdTarget() const override { return _birdTarget; }
    float distractTime() const override { return _distractTime; }

private:
    friend struct Description<ParkGuardBirdTarget>;

    Ref<SceneObject> _birdTarget;
    float _distractTime = 6;
    bool _distracted = false;
};
