#pragma once

#include "core/bus/Messenger.h"

// What the player does in menus and dialogue, whatever the device. `InputManager` sends these.

struct NUiInputClickPerformed : IMessage {};
struct NUiInputCancelPerformed : IMessage {};
/// Any button of any device went down.
struct NUiInputAnyPerformed : IMessage {};

// Canceled is sent when the control was held for less than two seconds, performed when it was held so long.
struct NUiInputCancelHoldStarted : IMessage {};
struct NUiInputCancelHoldCanceled : IMessage {};
struct NUiInputCancelHoldPerformed : IMessage {};
struct NUiInputSubmitHoldStarted : IMessage {};
struct NUiInputSubmitHoldCanceled : IMessage {};
struct NUiInputSubmitHoldPerformed : IMessage {};

/// A panel takes the world's touches away, or gives them back.
struct CInputToggleAcceptingInput : IMessage {
    bool isAcceptingInput = false;
};
