#pragma once

#include "core/bus/Messenger.h"

/// A flash of lightning begins.
struct NLightningBlink : IMessage {};

/// It thunders; the flash came before.
struct NLightning : IMessage {};
