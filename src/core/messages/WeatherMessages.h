#pragma once

#include "core/bus/Messenger.h"

/// It thunders; the flash came before.
struct NLightning : IMessage {};
