#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/object/EnumNames.h"

#include <array>
#include <memory>
#include <vector>

class Texture;

/// How fog meets the colours behind it.
enum class FogBlendMode { Overwrite = 0, Screen = 1, Multiply = 2, Overlay = 3 };

ENUM_NAMES(FogBlendMode, {FogBlendMode::Overwrite, "Overwrite"}, {FogBlendMode::Screen, "Screen"},
           {FogBlendMode::Multiply, "Multiply"}, {FogBlendMode::Overlay, "Overlay"})

/// Lays fog over a place, in four colours from its start to its end. Their alpha is how much of things they hide. An
/// animation can change it all.
class LinearFogController : public Component {
public:
    void UpdateBlendMode();
    void UpdateFogState();
    void UpdateTexture();

    /// Writes the settings as the shaders read them, one pixel each.
    Texture* UpdateFogTexture(Texture* texture) const;
    /// Takes over settings that were written so. The preset's name can tell the blend mode.
    void ApplyFromPreset(Ref<Texture> preset);

    /// A number from 0 to `range` as a colour whose channels fill one after the other.
    static Color EncodeValueRGBA(float value, float range);
    static float DecodeValueRGBA(Color color, float range);

    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    friend struct Description<LinearFogController>;

    using Settings = std::array<Color, 8>;
    Settings Encoded() const;

    Ref<Texture> _fogTexture; // its own unless set
    bool _fogEnabled = false;
    FogBlendMode _fogBlendMode = FogBlendMode::Overwrite;
    float _maxDistance = 100;
    float _startDistance = 10;
    float _fogPower = 1; // above 1 the fog comes late, below 1 early
    Color _startColor{1, 1, 1, 0};
    Color _p1Color{1, 1, 1, 0.25f};
    float _p1ColorPosition = 25; // in percent of the way
    Color _p2Color{1, 1, 1, 0.5f};
    float _p2ColorPosition = 50;
    Color _endColor{1, 1, 1, 1};
    std::vector<Ref<Texture>> _fogPresets; // for ApplyFromPreset, at hand for makers

    std::unique_ptr<Texture> _ownTexture;
    Settings _written{};
};
