#pragma once

#include "scripting/contracts/ComponentSetTrigger.h"
