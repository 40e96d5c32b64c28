#pragma once

#include "engine/assets/AuthoredNames.h"
#include "engine/object/SceneObject.h"

/// A trigger volume that ends the game when an object with a certain tag comes in, once.
class EndGameTrigger : public Component {
public:
    void OnTriggerEnter(Collider& other) override;

private:
    friend struct Description<EndGameTrigger>;

    TagName _collisionTag; // without one it never fires
    bool _isTriggered = false;
};
