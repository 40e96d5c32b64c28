#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Math.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

class Sprite;

/// A picture. Loaded from a .png, or from an .svg, which the build turns into one of the same address; or
/// made by code, and changed as often as needed: only the changed part goes to the graphics device.
///
/// Rows run from the lowest to the highest; the uv (0, 0) is the picture's lower left corner.
class Texture : public Asset {
public:
    enum class Format : uint8_t {
        Color,    // 4 bytes a pixel: red, green, blue, alpha
        Alpha,    // 1 byte: white with that much alpha
        Distance, // 1 byte: 128 on a shape's outline, more inside, less outside; drawn with sharp edges at
                  // any size
    };
    enum class Filter : uint8_t { Smooth, Sharp };
    enum class Wrap : uint8_t { Clamp, Repeat };

    /// All pixels are 0 at first.
    Texture(int width, int height, Format format = Format::Color);
    ~Texture() override;

    int width() const { return _width; }
    int height() const { return _height; }
    Vector2 size() const { return {_width, _height}; }
    Format format() const { return _format; }
    int bytesPerPixel() const { return _format == Format::Color ? 4 : 1; }

    /// Replaces a rectangle of pixels; `rows` holds width * height of them. What lies outside is left out.
    void SetPixels(int x, int y, int width, int height, const uint8_t* rows);
    void SetPixel(int x, int y, Color color);
    Color Pixel(int x, int y) const; // the nearest one for places outside
    const std::vector<uint8_t>& pixels() const { return _pixels; }

    void SetSampling(Filter filter, Wrap wrap);

    /// Its pixels are numbers for a shader rather than colours: where alpha is low the others stay as they are.
    void SetHoldsNumbers();

    /// Where the same pixels stand in the atlas of all small pictures, as shares of that (see PictureAtlas.h).
    const std::optional<Rect>& inAtlas() const { return _inAtlas; }
    void SetInAtlas(std::optional<Rect> place) { _inAtlas = place; }

    /// All of it as a sprite, with the pivot in the middle.
    Sprite& wholeSprite();

    /// The content of a .png file.
    std::string ToPng() const;
    /// None, with the reason, when the content of a file is no picture.
    static std::unique_ptr<Texture> FromPng(std::string_view content, std::string& problem);

private:
    friend class Gpu; // which shows it

    int _width;
    int _height;
    Format _format;
    Filter _filter = Filter::Smooth;
    Wrap _wrap = Wrap::Clamp;
    bool _holdsNumbers = false;
    std::vector<uint8_t> _pixels;
    std::unique_ptr<Sprite> _whole;
    std::optional<Rect> _inAtlas; // gone with the first change

    // What the graphics device has yet to hear of: rows from `_firstChanged` up to `_endChanged`.
    int _firstChanged = 0;
    int _endChanged = 0;
    bool _isResampled = true;
    mutable uint32_t _onGpu = 0;
};
