#pragma once

/// Reports what is misspelled in the sound banks: it would stay silent, or ignore its slider.
void CheckSoundBanks();
