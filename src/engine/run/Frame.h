#pragma once

/// One frame of the program, `realDelta` seconds after the last.
void PlayFrame(float realDelta);
