#pragma once

#include "engine/render/Light.h"

/// A lamp on painted things whose strength the game changes.
class PainterlyLightSource : public Light {
public:
    PainterlyLightSource() { kind = Kind::Lamp; }

    float GetIntensity() const { return intensity; }
    void SetLightIntensity(float value) { intensity = value; }
};
