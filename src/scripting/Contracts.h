#pragma once

#include "scripting/contracts/Contracts.h"
