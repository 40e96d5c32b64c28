#pragma once

#include "engine/render/Light.h"

/// A lamp on painted things whose strength the game changes. Water shows it, too.
class PainterlyLightSource : public Light {
public:
    PainterlyLightSource() { kind = Kind::Lamp; }

    float GetIntensity() const { return intensity; }
    void SetLightIntensity(float value) { intensity = value; }

    /// Its place, and its strength: larger lamps shine brighter.
    Vector4 GetLight() const;

    static const std::vector<PainterlyLightSource*>& lights();

    // Whether that changed anything. It does both by itself.
    bool AddLight();
    bool RemoveLight();

    void OnEnable() override;
    void OnDisable() override;
};

/// Tells shaders of the lamps nearest to the middle of the screen, the nearest first: `_GlobalLightSources` has their
/// places and strengths, `_GlobalLightScreenPositions` their pixels and distances. Belongs to the camera of a level.
class PainterlyLightSourceManager : public Component {
public:
    void UpdateLightPositions();
    /// As if there were no lamp.
    void ResetShaders();

    void OnCreate() override { ResetShaders(); }
    void OnLateUpdate() override;
    void OnDestroy() override { ResetShaders(); }

private:
    friend struct Description<PainterlyLightSourceManager>;

    struct Seen {
        float distance;
        Vector4 light;
    };

    int _numLights = 8;
    Ref<Camera> _customCamera; // the main one when none
    std::vector<Seen> _sortedLights;
};
