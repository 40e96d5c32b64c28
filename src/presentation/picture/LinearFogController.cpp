/*
 * Packs the fog settings into a row of eight pixels and hands it to the shaders through global
 * values, with keywords for the switch and the blend mode. `Encoded` turns the fields into pixels,
 * `UpdateTexture` writes them and keeps a copy in `_written`, and `OnLateUpdate` writes again only
 * when the two differ. `ApplyFromPreset` goes the other way and reads such a row back into the
 * fields. Keywords and texture are global, so the last controller to write them decides.
 */
#include "presentation/picture/LinearFogController.h"

#include "engine/object/Describe.h"
#include "engine/render/ShaderValues.h"
#include "engine/render/Texture.h"

#include <cmath>

COMPONENT(LinearFogController)
    .field("fogTexture", &LinearFogController::_fogTexture)
    .field("fogEnabled", &LinearFogController::_fogEnabled)
    .field("fogBlendMode", &LinearFogController::_fogBlendMode)
    .field("maxDistance", &LinearFogController::_maxDistance)
    .field("startDistance", &LinearFogController::_startDistance)
    .field("fogPower", &LinearFogController::_fogPower)
    .field("startColor", &LinearFogController::_startColor)
    .field("p1Color", &LinearFogController::_p1Color)
    .field("p1ColorPosition", &LinearFogController::_p1ColorPosition)
    .field("p2Color", &LinearFogController::_p2Color)
    .field("p2ColorPosition", &LinearFogController::_p2ColorPosition)
    .field("endColor", &LinearFogController::_endColor)
    .field("fogPresets", &LinearFogController::_fogPresets)
    .call("ApplyFromPreset", &LinearFogController::ApplyFromPreset);

// The scale of an encoded number. Writing and reading must use the same one, or the value comes
// back stretched.
static constexpr float POWER_RANGE = 20;
static constexpr float DISTANCE_RANGE = 1024;

static constexpr std::pair<FogBlendMode, const char*> keywords[] = {
    {FogBlendMode::Overwrite, "GLOAMFOGBLENDMODE_OVERWRITE"},
    {FogBlendMode::Screen, "GLOAMFOGBLENDMODE_SCREEN"},
    {FogBlendMode::Multiply, "GLOAMFOGBLENDMODE_MULTIPLY"},
    {FogBlendMode::Overlay, "GLOAMFOGBLENDMODE_OVERLAY"},
};

void LinearFogController::OnEnable()
{
    UpdateBlendMode();
    UpdateFogState();
    // Written without comparing to `_written`, since the global texture may have been set by
    // another while this was disabled.
    UpdateTexture();
}

void LinearFogController::OnDisable()
{
    ShaderValues::global().SetKeyword("GLOAMFOG_ON", false);
}

void LinearFogController::OnLateUpdate()
{
    UpdateFogState();
    // Catches fields that changed without a call, by an animation for instance.
    if (Encoded() != _written)
        UpdateTexture();
}

void LinearFogController::UpdateBlendMode()
{
    // Goes through the whole table, so that the keyword of the former mode is switched off as
    // well.
    for (auto [mode, keyword] : keywords)
        ShaderValues::global().SetKeyword(keyword, mode == _fogBlendMode);
}

void LinearFogController::UpdateFogState()
{
    ShaderValues::global().SetKeyword("GLOAMFOG_ON", _fogEnabled);
}

void LinearFogController::UpdateTexture()
{
    if (!_fogTexture) {
        _ownTexture = std::make_unique<Texture>(8, 1);
        // `_fogTexture` only points at it; `_ownTexture` keeps it alive.
        _fogTexture = _ownTexture.get();
    }
    ShaderValues::global().SetTexture("_FogTexture", UpdateFogTexture(_fogTexture));
    _written = Encoded();
}

Texture* LinearFogController::UpdateFogTexture(Texture* texture) const
{
    if (!texture)
        return nullptr;
    // Neighbouring pixels are unrelated values, so sampling must not mix them.
    texture->SetSampling(Texture::Filter::Sharp, Texture::Wrap::Clamp);
    texture->SetHoldsNumbers();
    Settings colors = Encoded();
    for (size_t x = 0; x < colors.size(); ++x)
        texture->SetPixel(int(x), 0, colors[x]);
    return texture;
}

LinearFogController::Settings LinearFogController::Encoded() const
{
    // The order is the format: `ApplyFromPreset` reads the same indices. Positions go from percent
    // to a share, 25 to 0.25, between the fixed ends 0 and 1.
    return {_startColor,
            _p1Color,
            _p2Color,
            _endColor,
            {0, _p1ColorPosition * 0.01f, _p2ColorPosition * 0.01f, 1},
            EncodeValueRGBA(_fogPower, POWER_RANGE),
            EncodeValueRGBA(_maxDistance, DISTANCE_RANGE),
            EncodeValueRGBA(_startDistance, DISTANCE_RANGE)};
}

void LinearFogController::ApplyFromPreset(Ref<Texture> preset)
{
    // A preset narrower than the eight pixels changes nothing.
    if (!preset || preset->width() < int(_written.size()))
        return;
    auto at = [&](int x) { return preset->Pixel(x, 0); };
    _startColor = at(0);
    _p1Color = at(1);
    _p2Color = at(2);
    _endColor = at(3);
    _p1ColorPosition = at(4).g * 100;
    _p2ColorPosition = at(4).b * 100;
    _fogPower = DecodeValueRGBA(at(5), POWER_RANGE);
    _maxDistance = DecodeValueRGBA(at(6), DISTANCE_RANGE);
    _startDistance = DecodeValueRGBA(at(7), DISTANCE_RANGE);
    UpdateTexture();

    constexpr std::pair<const char*, FogBlendMode> byName[] = {{"Multiply", FogBlendMode::Multiply},
                                                               {"Overwrite", FogBlendMode::Overwrite},
                                                               {"Screen", FogBlendMode::Screen},
                                                               {"Overlay", FogBlendMode::Overlay}};
    // The first word found in the name wins, with case minded; without one the present mode stays.
    for (auto [word, mode] : byName)
        if (preset->name().find(word) != std::string::npos) {
            _fogBlendMode = mode;
            break;
        }
    UpdateBlendMode();
}

Color LinearFogController::EncodeValueRGBA(float value, float range)
{
    float quarter = range / 4, full = std::floor(value / quarter);
    // Written as a negation so that NaN is turned away too. It also keeps `full` a valid index
    // below.
    if (!(full >= 0 && full <= 4))
        return {0, 0, 0, 0};
    // The fifth slot takes the remainder when `value` equals `range` and four channels are full
    // already.
    float channels[5] = {};
    std::fill_n(channels, int(full), 1.0f);
    // With 7 of 20 a quarter is 5, so red is full and green gets 2 / 5: {1, 0.4, 0, 0}. Decoding
    // gives 5 * 1.4 = 7.
    channels[int(full)] = (value - full * quarter) / quarter;
    return {channels[0], channels[1], channels[2], channels[3]};
}

float LinearFogController::DecodeValueRGBA(Color color, float range)
{
    return range / 4 * (color.r + color.g + color.b + color.a);
}
