#pragma once

#include <cstdint>

/// The game's two clocks, in seconds. Both stand still within a frame. Game time follows the scale (0 pauses it);
/// real time does not.
namespace Time {
double now();
float delta();
double realNow();
float realDelta();
int64_t frame();

float scale();
void SetScale(float scale);

/// Length of a physics step in game time.
inline constexpr float physicsStep = 0.02f;

/// Begins the next frame, `realDelta` seconds after the last. Long gaps count at most 1/3 s of game time.
void Advance(float realDelta);
} // namespace Time
