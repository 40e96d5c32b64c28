#pragma once

#include "engine/assets/AuthoredNames.h"

using AnimationParameter = Name<"animation parameter", IsAuthoredAt<"AnimatorController.parameters.name">>;
using AnimationState = Name<"animation state", IsAuthoredAt<"AnimatorController.layers.states.name">>;
/// A moment in a clip that others hear of.
using AnimationMark =
    Name<"call in any animation", IsAuthoredAt<"AnimationClip.events.call", "AnimationClip.events.with",
                                               "AnimatorController.layers.states.behaviours.eventName">>;
