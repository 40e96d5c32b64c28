/*
 * Keeps a picture's pixels in main memory and notes which rows have changed, so that Gpu::OnGpu
 * can send just those. SetPixels is the way in for single pixels and loaded files alike: it clips,
 * copies and widens the range of changed rows. Files hold their rows from the top and textures
 * from the bottom, so both FromPng and ToPng turn them over.
 */
#include "engine/render/Texture.h"

#include "engine/assets/Assets.h"
#include "engine/render/PictureAtlas.h"
#include "engine/render/Sprite.h"
#include "engine/render/gpu/Gpu.h"

#include <algorithm>
#include <cstring>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

static Object* LoadPng(const Files::Path& file, std::string& problem)
{
    if (std::optional<std::string> content = Files::Read(file))
        return Texture::FromPng(*content, problem).release();
    problem = file.string() + " can't be read";
    return nullptr;
}

/// The build draws each .svg of the content folder.
static Object* LoadSvg(const Files::Path& file, std::string& problem)
{
    std::error_code error;
    // "art/Leaf.svg" in the content folder becomes "art/Leaf", which names both the drawn .png in
    // the atlas folder and the place in the atlas. That place is set after loading, because
    // SetPixels clears it.
    Files::Path drawing = std::filesystem::relative(file, Files::content(), error).replace_extension();
    Object* loaded = LoadPng(PictureAtlas::folder() / (drawing.string() + ".png"), problem);
    if (loaded)
        static_cast<Texture*>(loaded)->SetInAtlas(PictureAtlas::PlaceOf(drawing.string()));
    return loaded;
}

static const Assets::Loader pngLoader(".png", LoadPng);
static const Assets::Loader svgLoader(".svg", LoadSvg);

Texture::~Texture()
{
    Gpu::Forget(*this);
}

// Sizes below 1 become 1. All rows count as changed from the start, so the first upload fills the
// whole device texture.
Texture::Texture(int width, int height, Format format)
    : _width(std::max(1, width)), _height(std::max(1, height)), _format(format),
      _pixels(size_t(_width) * _height * bytesPerPixel()), _endChanged(_height)
{
}

void Texture::SetPixels(int x, int y, int width, int height, const uint8_t* rows)
{
    // With x = -2 and width = 5, left is 0 and right is 3: the copy skips two pixels of each
    // source row but still steps by the full width of 5.
    int left = std::max(x, 0), right = std::min(x + width, _width);
    int low = std::max(y, 0), high = std::min(y + height, _height);
    if (left >= right || low >= high)
        return;
    size_t bytes = bytesPerPixel();
    for (int row = low; row < high; ++row)
        std::memcpy(&_pixels[(size_t(row) * _width + left) * bytes],
                    rows + (size_t(row - y) * width + (left - x)) * bytes, (right - left) * bytes);
    // The atlas still holds the old pixels.
    _inAtlas.reset();
    // An empty range is 0 to 0, so its start must not enter the minimum: rows 10 to 12 would
    // otherwise grow into 0 to 12.
    _firstChanged = _firstChanged < _endChanged ? std::min(_firstChanged, low) : low;
    _endChanged = std::max(_endChanged, high);
}

static uint8_t ToByte(float share)
{
    // Rounds to the nearest: 0.5 gives 127.5 + 0.5, so 128.
    return uint8_t(Math::Clamp01(share) * 255 + 0.5f);
}

void Texture::SetPixel(int x, int y, Color color)
{
    uint8_t bytes[] = {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)};
    // Formats of one byte keep the alpha alone.
    SetPixels(x, y, 1, 1, _format == Format::Color ? bytes : bytes + 3);
}

Color Texture::Pixel(int x, int y) const
{
    x = std::clamp(x, 0, _width - 1);
    y = std::clamp(y, 0, _height - 1);
    const uint8_t* bytes = &_pixels[(size_t(y) * _width + x) * bytesPerPixel()];
    if (_format != Format::Color)
        return {1, 1, 1, bytes[0] / 255.0f};
    return {bytes[0] / 255.0f, bytes[1] / 255.0f, bytes[2] / 255.0f, bytes[3] / 255.0f};
}

void Texture::SetSampling(Filter filter, Wrap wrap)
{
    _filter = filter;
    _wrap = wrap;
    _inAtlas.reset();
    _isResampled = true;
}

void Texture::SetHoldsNumbers()
{
    // Colours are multiplied by alpha on upload and numbers are not, so the first call has all
    // rows sent again.
    if (std::exchange(_holdsNumbers, true))
        return;
    _inAtlas.reset();
    _firstChanged = 0;
    _endChanged = _height;
}

Sprite& Texture::wholeSprite()
{
    if (!_whole)
        _whole = std::make_unique<Sprite>(*this);
    return *_whole;
}

std::string Texture::ToPng() const
{
    std::string content;
    // stb calls this with pieces of the file; `to` is the string below.
    auto append = [](void* to, void* data, int size) {
        static_cast<std::string*>(to)->append(static_cast<char*>(data), size_t(size));
    };
    int rowBytes = _width * bytesPerPixel();
    std::vector<uint8_t> fromTop(_pixels.size());
    for (int row = 0; row < _height; ++row)
        std::memcpy(&fromTop[size_t(_height - 1 - row) * rowBytes], &_pixels[size_t(row) * rowBytes],
                    rowBytes);
    stbi_write_png_to_func(append, &content, _width, _height, bytesPerPixel(), fromTop.data(), rowBytes);
    return content;
}

std::unique_ptr<Texture> Texture::FromPng(std::string_view content, std::string& problem)
{
    int width = 0, height = 0;
    // Asks for four channels whatever the file has, so the result fits Format::Color.
    stbi_uc* fromTop = stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(content.data()),
                                             int(content.size()), &width, &height, nullptr, 4);
    if (!fromTop) {
        problem = std::string("is no sound picture: ") + stbi_failure_reason();
        return nullptr;
    }
    auto texture = std::make_unique<Texture>(width, height);
    for (int row = 0; row < height; ++row)
        texture->SetPixels(0, height - 1 - row, width, 1, fromTop + size_t(row) * width * 4);
    stbi_image_free(fromTop);
    return texture;
}
