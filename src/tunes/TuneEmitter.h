#pragma once

#include "engine/object/Component.h"
#include "scripting/contracts/Contracts.h"

/// Plays a held tune to the reactors around it.
class TuneEmitter : public Component, public ITuneEmitter {};
