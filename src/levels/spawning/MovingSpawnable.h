#pragma once

#include "core/spawn/Spawnable.h"
#include "engine/object/Layers.h"

/// Belongs to the scene that it has wandered into.
class MovingSpawnable : public Spawnable {
public:
    bool updateChunk = true;

    void OnLateUpdate() override;

private:
    friend struct Description<MovingSpawnable>;

    SceneObject* FindRoot() const;
    void ReturnFromBelow();

    bool _useGroundColliderChunk = false; // else the place decides
    LayerMask _groundLayers;
};
