#pragma once

/// One frame of the program, `realDelta` seconds after the last. The order of everything stands in its .cpp.
void PlayFrame(float realDelta);
