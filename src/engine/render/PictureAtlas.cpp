/*
 * Packs small drawings into one picture and answers where each of them stands in it. Bake gathers
 * the files, stops early when the last result still holds, and otherwise loads them, lays them out
 * in rows by height and writes the picture, then an index of places. Load and PlaceOf read those
 * two files back. The index ties both halves together: its time, cell size and count tell whether
 * to bake again, and its height turns pixels into shares.
 */
#include "engine/render/PictureAtlas.h"

#include "engine/json/Json.h"
#include "engine/render/Texture.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <unordered_map>

static constexpr int atlasSize = 2048;    // each device can show that
static constexpr int largest = 200 * 200; // pixels of a drawing: larger ones are shown alone
// Each drawing begins in the middle of a cell, and its edges go on to the end of its last one. So it stays clear of its
// neighbours while a cell is a pixel.
static constexpr int cell = 1 << PictureAtlas::smallerOnes, margin = cell / 2;

static const char* const pictureName = "Atlas.png";
static const char* const placesName = "Atlas.json";

/// A drawing on its way into the atlas.
struct Packed {
    std::string address;
    std::unique_ptr<Texture> picture;
    // The corner of its cells, not of the drawing, which begins a margin further in. Arrange sets
    // both.
    int x = 0, y = 0;

    int width() const { return CellsFor(picture->width()); }
    int height() const { return CellsFor(picture->height()); }

private:
    // Adds a margin on both sides and rounds up to whole cells. With cells of 8 and margins of 4,
    // 24 pixels take 32 and 25 take 40.
    static int CellsFor(int pixels) { return (pixels + 2 * margin + cell - 1) / cell * cell; }
};

Files::Path PictureAtlas::folder()
{
    return Files::build() / "pictures";
}

// Leaves out the atlas itself, which lies in the same folder and would otherwise be packed into
// the next one. A folder that can't be opened gives an empty list. Sorting makes the result
// independent of the order in which the disk lists the files.
static std::vector<Files::Path> Drawings()
{
    std::vector<Files::Path> files;
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(PictureAtlas::folder(), error))
        if (entry.path().extension() == ".png" && entry.path().filename() != pictureName)
            files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

/// Whether it was made in this way, after all drawings, and none of them has gone.
static bool IsUpToDate(const std::vector<Files::Path>& files)
{
    std::error_code error;
    auto made = std::filesystem::last_write_time(PictureAtlas::folder() / placesName, error);
    Json places = Json::Parse(Files::Read(PictureAtlas::folder() / placesName).value_or(""));
    // A drawing that was removed leaves no newer time behind, so the count has to show it. The
    // cell is compared because another one would need other margins.
    return !error && places["cell"].AsInt() == cell && size_t(places["drawings"].AsInt()) == files.size() &&
           std::none_of(files.begin(), files.end(), [&](const Files::Path& file) {
               return std::filesystem::last_write_time(file, error) > made;
           });
}

/// In rows. Answers the height of them all.
static int Arrange(std::vector<Packed>& drawings)
{
    int x = 0, y = 0, rowHeight = 0;
    for (Packed& each : drawings) {
        // At x = 2040 a drawing 16 wide would reach 2056, past 2048, so it begins a new row below
        // the highest one of this row.
        if (x + each.width() > atlasSize) {
            x = 0;
            y += std::exchange(rowHeight, 0);
        }
        each.x = x;
        each.y = y;
        x += each.width();
        rowHeight = std::max(rowHeight, each.height());
    }
    return y + rowHeight;
}

/// With its edges drawn out over the rest of its cells.
static void Put(const Packed& drawing, Texture& atlas)
{
    const Texture& picture = *drawing.picture;
    std::vector<uint8_t> row(size_t(drawing.width()) * 4);
    for (int y = 0; y < drawing.height(); ++y) {
        // Rows above and below the drawing repeat its nearest edge. For one 20 high in cells of
        // 32, rows 0 to 4 come from its row 0, and rows 23 to 31 from its row 19.
        int from = std::clamp(y - margin, 0, picture.height() - 1);
        for (int x = 0; x < drawing.width(); ++x) {
            int at = std::clamp(x - margin, 0, picture.width() - 1);
            std::copy_n(&picture.pixels()[(size_t(from) * picture.width() + at) * 4], 4, &row[size_t(x) * 4]);
        }
        atlas.SetPixels(drawing.x, drawing.y + y, drawing.width(), 1, row.data());
    }
}

bool PictureAtlas::Bake(std::string& problem)
{
    std::vector<Files::Path> files = Drawings();
    if (IsUpToDate(files))
        return true;

    std::vector<Packed> drawings;
    // This entry answers the empty address. It is packed like a drawing and takes 16 by 16 pixels
    // with its margins.
    drawings.push_back({"", std::make_unique<Texture>(1, 1)});
    drawings.back().picture->SetPixel(0, 0, {});
    for (const Files::Path& file : files) {
        std::unique_ptr<Texture> picture = Texture::FromPng(Files::Read(file).value_or(""), problem);
        if (!picture) {
            problem = file.string() + " " + problem;
            return false;
        }
        if (picture->width() * picture->height() <= largest)
            drawings.push_back(
                {file.lexically_relative(folder()).replace_extension().string(), std::move(picture)});
    }

    // The highest come first, so rows waste little and the loop below drops the biggest. Equal
    // ones keep the order of their files.
    std::stable_sort(drawings.begin(), drawings.end(),
                     [](const Packed& a, const Packed& b) { return a.height() > b.height(); });
    // Each round lays out what is left from the start again. What is dropped here gets no place in
    // the index, so PlaceOf answers none for it.
    while (Arrange(drawings) > atlasSize)
        drawings.erase(drawings.begin());

    Texture atlas(atlasSize, Arrange(drawings));
    Json places = Json::Object();
    for (const Packed& each : drawings) {
        Put(each, atlas);
        Json place = Json::Array();
        // The margin is left out, so a place covers just the drawing's own pixels.
        for (int number : {each.x + margin, each.y + margin, each.picture->width(), each.picture->height()})
            place.Add(number);
        places.Set(each.address, place);
    }
    Json index = Json::Object();
    index.Set("cell", cell);
    // Counts all files found, also those too large or dropped, since IsUpToDate compares it with
    // the same full list.
    index.Set("drawings", int(files.size()));
    index.Set("height", atlas.height());
    index.Set("places", places);
    // The index is written last, and only after the picture: its time alone says that a bake was
    // finished.
    return Files::Write(folder() / pictureName, atlas.ToPng(), &problem) &&
           Files::Write(folder() / placesName, index.ToText(), &problem);
}

std::unique_ptr<Texture> PictureAtlas::Load()
{
    std::string problem;
    std::optional<std::string> content = Files::Read(folder() / pictureName);
    return content ? Texture::FromPng(*content, problem) : nullptr;
}

std::optional<Rect> PictureAtlas::PlaceOf(const std::string& drawing)
{
    using Places = std::unordered_map<std::string, Rect>;
    static PerRun<std::optional<Places>> places;
    // Read at the first question and then kept. The optional tells "not read yet" from "read, but
    // empty", so a missing index isn't read again each time.
    if (!*places) {
        places->emplace();
        Json index = Json::Parse(Files::Read(folder() / placesName).value_or(""));
        Vector2 size(atlasSize, std::max(1.0f, index["height"].AsFloat()));
        for (const auto& [address, place] : index["places"].members())
            (*places)->emplace(address, Rect{place.At(0).AsFloat() / size.x, place.At(1).AsFloat() / size.y,
                                             place.At(2).AsFloat() / size.x, place.At(3).AsFloat() / size.y});
    }
    auto found = (*places)->find(drawing);
    return found == (*places)->end() ? std::nullopt : std::optional(found->second);
}
