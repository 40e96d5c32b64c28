#pragma once

/// What the interact button can do.
enum class MobileInteractTypes : int { None, Talk, PickUp, Drop, Sign, Climb, Hold, Jump };
