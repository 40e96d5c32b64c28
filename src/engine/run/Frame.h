#pragma once

/// One frame of the program, `realDelta` seconds after the last. The order of everything stands in its .cpp.
void PlayFrame(float realDelta);

/// Tells after each phase of every frame how long it took; none stops that.
void MeasurePhases(void (*hear)(const char* phase, float seconds));
