#pragma once

#include "engine/object/EnumNames.h"

/// What a mover shows its makers of its thoughts.
enum class DebugFlags : int {
    None = 0,
    Movement = 1,      // where it is told to go
    jump = 2,          // where it could jump to
    NavMesh = 4,       // the path that it follows
    Draw = 8,          // each step, bent to the ground
    DrawMovement = 16, // edges that turn it aside, and how far it got
    LogMovement = 32,
    pathJump = 64, // where its path leads over a gap
    Everything = -1,
};
ENUM_NAMES(DebugFlags, {DebugFlags::None, "None"}, {DebugFlags::Movement, "Movement"},
           {DebugFlags::jump, "jump"}, {DebugFlags::NavMesh, "NavMesh"}, {DebugFlags::Draw, "Draw"},
           {DebugFlags::DrawMovement, "DrawMovement"}, {DebugFlags::LogMovement, "LogMovement"},
           {DebugFlags::pathJump, "pathJump"}, {DebugFlags::Everything, "Everything"})

namespace DebugFlagsExtention {
inline bool Contains(DebugFlags flags, DebugFlags flag)
{
    return int(flags) & int(flag);
}
} // namespace DebugFlagsExtention
