/*
 * Turns the coverage of a glyph into a picture of distances to its outline and packs it into
 * texture pages. Add works out squared distances at the finer resolution, for outside and inside
 * apart, then averages them down to one byte for each atlas pixel. MakeRoom finds the spot in the
 * run's newest page but doesn't take it; Add moves the position on once the pixels are written.
 */
#include "engine/text/GlyphAtlas.h"

#include "engine/render/Texture.h"
#include "engine/run/PerRun.h"

#include <cmath>
#include <limits>
#include <vector>

static constexpr int pageSize = 1024;
// Means that no outline is known here. It is finite because SpreadLine subtracts heights, and
// infinity minus infinity is no number.
static constexpr float far = 1e10f;

/// Pages are filled in rows, each as high as its highest glyph.
struct GlyphPages {
    // Held by pointer, so a texture that a Place refers to stays put when the vector grows.
    std::vector<std::unique_ptr<Texture>> textures;
    int x = 0, y = 0;
    int rowHeight = 0;

    void MakeRoom(int width, int height)
    {
        // The row is broken first, as the new y decides whether the page still has room. At x
        // 1000, a width of 40 would reach 1040 and goes to a new row.
        if (x + width > pageSize) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if (textures.empty() || y + height > pageSize) {
            textures.push_back(std::make_unique<Texture>(pageSize, pageSize, Texture::Format::Distance));
            x = y = rowHeight = 0;
        }
    }
};

static PerRun<GlyphPages> pages;

/// Squared distances along one line of pixels: the lowest of the parabolas that stand on each pixel's value.
static void SpreadLine(float* values, int count, int step)
{
    static thread_local std::vector<float> heights, borders;
    static thread_local std::vector<int> feet;
    heights.resize(count);
    feet.resize(count);
    borders.resize(count + 1);

    // Copied, since the last loop overwrites the values while it still needs the old ones.
    for (int i = 0; i < count; ++i)
        heights[i] = values[i * step];
    constexpr float infinity = std::numeric_limits<float>::infinity();
    int last = 0;
    feet[0] = 0;
    borders[0] = -infinity;
    borders[1] = infinity;
    for (int i = 1; i < count; ++i) {
        auto meeting = [&](int foot) {
            // Solves (x - i)² + heights[i] = (x - foot)² + heights[foot] for x. Equal heights at 0
            // and 4 meet at 16 / 8 = 2.
            return (heights[i] - heights[foot] + float(i * i - foot * foot)) / float(2 * (i - foot));
        };
        float border = meeting(feet[last]);
        // If the new parabola undercuts the last one before that one's own stretch begins, the
        // last is lowest nowhere and is dropped. The first border is minus infinity, so the loop
        // ends at the first foot at the latest.
        while (border <= borders[last])
            border = meeting(feet[--last]);
        feet[++last] = i;
        borders[last] = border;
        borders[last + 1] = infinity;
    }
    for (int i = 0, lowest = 0; i < count; ++i) {
        // Borders rise from left to right, so the search goes on from where the last pixel left
        // it. The final infinity ends it.
        while (borders[lowest + 1] < float(i))
            ++lowest;
        float away = float(i - feet[lowest]);
        values[i * step] = away * away + heights[feet[lowest]];
    }
}

static void SpreadAll(std::vector<float>& squares, int width, int height)
{
    // Columns first, then rows over their results. Squares add up across the axes: 4 down and 3
    // across make 16 + 9 = 25.
    for (int x = 0; x < width; ++x)
        SpreadLine(&squares[x], height, width);
    for (int y = 0; y < height; ++y)
        SpreadLine(&squares[size_t(y) * width], width, 1);
}

GlyphAtlas::Place GlyphAtlas::Add(const Shape& shape, int growth)
{
    // In pixels of the atlas, with a margin for the distances outside.
    int width = std::min((shape.width + fineness - 1) / fineness + 2 * spread, pageSize);
    // Rounded up: a shape 51 high needs 26 pixels and 16 of margin, so 42. What exceeds a page is
    // cut off.
    int height = std::min((shape.height + fineness - 1) / fineness + 2 * spread, pageSize);
    int fineWidth = width * fineness, fineHeight = height * fineness;
    constexpr int margin = spread * fineness;

    // Distances from outside and from inside; pixels that the outline crosses tell how near it is.
    std::vector<float> outside(size_t(fineWidth) * fineHeight, far), inside(outside.size(), 0);
    for (int y = 0; y < std::min(shape.height, fineHeight - margin); ++y)
        for (int x = 0; x < std::min(shape.width, fineWidth - margin); ++x) {
            // The shape begins with its highest row, the picture with its lowest.
            uint8_t covered = shape.coverage[(shape.height - 1 - y) * shape.stride + x];
            if (covered == 0)
                continue;
            size_t at = size_t(y + margin) * fineWidth + x + margin;
            // Half coverage counts as lying on the outline. A pixel covered to a quarter is about
            // 0.25 outside, so it gets about 0.0625 in `outside` and 0 in `inside`.
            float beyond = 0.5f - covered / 255.0f;
            outside[at] = covered == 255 ? 0 : beyond > 0 ? beyond * beyond : 0;
            inside[at] = covered == 255 ? far : beyond < 0 ? beyond * beyond : 0;
        }
    SpreadAll(outside, fineWidth, fineHeight);
    SpreadAll(inside, fineWidth, fineHeight);

    std::vector<uint8_t> rows(size_t(width) * height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            float sum = 0; // of signed distances, positive inside
            for (int part = 0; part < fineness * fineness; ++part) {
                size_t at =
                    size_t(y * fineness + part / fineness) * fineWidth + x * fineness + part % fineness;
                sum += std::sqrt(inside[at]) - std::sqrt(outside[at]);
            }
            // Divided by fineness twice for the mean and once more to get from fine pixels to
            // those of the atlas.
            float distance = (sum / (fineness * fineness * fineness) + float(growth)) / spread;
            // The outline lies at 128; 4 pixels inside give 128 + 0.5 * 127 = 191.5, stored as
            // 192. The half for rounding is added after the clamp, so 255 doesn't overflow.
            rows[size_t(y) * width + x] = uint8_t(Math::Clamp(128 + distance * 127, 0, 255) + 0.5f);
        }

    pages->MakeRoom(width, height);
    Texture& page = *pages->textures.back();
    page.SetPixels(pages->x, pages->y, width, height, rows.data());
    constexpr float share = 1.0f / pageSize;
    Place place{&page,
                {pages->x * share, pages->y * share, width * share, height * share},
                Vector2(-margin),
                Vector2(fineWidth, fineHeight)};
    pages->x += width;
    pages->rowHeight = std::max(pages->rowHeight, height);
    return place;
}
