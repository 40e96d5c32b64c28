#pragma once

#include "core/bus/Messenger.h"

class SceneObject;
class Transform;

// What characters tell.

/// A moment that an animation marks, such as "JUMP_LIFTOFF". The filter is its target.
struct NAnimationEvent : IMessage {
    SceneObject* target = nullptr;
    std::string eventName;
    Transform* source = nullptr; // where it happened
};
