#pragma once

/// The palette of all shaders for players who are colour-blind.
namespace ColorBlindController {
void SetColorBlindMode(bool val);
/// Takes it from the settings; changes nothing before they are there.
void GetColorContrast();
void Reset();
} // namespace ColorBlindController

/// How far dark and light lie apart, from 0, as painted, to 1.
namespace ColorContrastController {
void AdjustColorContrast(float val);
/// Takes it from the settings; changes nothing before they are there.
void GetColorContrast();
void Reset();
} // namespace ColorContrastController
