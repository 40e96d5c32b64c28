#pragma once

#include "scripting/contracts/Requirements.h"
