/*
 * Reads and checks level settings, and answers which scenes a level has, which to load first and
 * under which identifier each is saved. A level is either a fixed set of scenes or a grid of
 * chunks around a start chunk. Scenes that are loaded are matched by path, while lookups by text
 * use the plain scene name. The grid functions convert between world positions and cells, both
 * counted from the start chunk.
 */
#include "core/levels/LevelSettings.h"

#include "core/lifetime/DescribeSceneReference.h"
#include "engine/object/Scene.h"

#include <algorithm>
#include <cctype>

ASSET(LevelSettings)
    .field("overridePlayerTemplate", &LevelSettings::_overridePlayerTemplate)
    .field("isDarkLevel", &LevelSettings::_isDarkLevel)
    .field("mapType", &LevelSettings::_mapType)
    .field("overrideMapPosition", &LevelSettings::_overrideMapPosition)
    .field("waterLine", &LevelSettings::_waterLine)
    .field("ignoreFromBuild", &LevelSettings::_ignoreFromBuild)
    .field("lowDefRenderScale", &LevelSettings::_lowDefRenderScale);

RECORD(SingleLevelSettings::SceneGroup)
    .field("name", &SingleLevelSettings::SceneGroup::name)
    .field("scenes", &SingleLevelSettings::SceneGroup::scenes);

ASSET(SingleLevelSettings)
    .base<LevelSettings>()
    .field("scene", &SingleLevelSettings::_scene)
    .field("additionalScenes", &SingleLevelSettings::_additionalScenes)
    .field("areaGroups", &SingleLevelSettings::_areaGroups)
    .check(&SingleLevelSettings::Check);

RECORD(LevelChunkData)
    .field("x", &LevelChunkData::x)
    .field("y", &LevelChunkData::y)
    .field("scene", &LevelChunkData::scene);

RECORD(ChunkGroup).field("chunks", &ChunkGroup::chunks);

ASSET(ChunkedLevelSettings)
    .base<LevelSettings>()
    .field("sceneGridSize", &ChunkedLevelSettings::_sceneGridSize)
    .field("sceneWorldChunkSize", &ChunkedLevelSettings::_sceneWorldChunkSize)
    .field("sceneParent", &ChunkedLevelSettings::_sceneParent)
    .field("sceneStart", &ChunkedLevelSettings::_sceneStart)
    .field("levelLoadRectangle", &ChunkedLevelSettings::_levelLoadRectangle)
    .field("levelUnloadRectangle", &ChunkedLevelSettings::_levelUnloadRectangle)
    .field("chunks", &ChunkedLevelSettings::_chunks)
    .field("chunkGroups", &ChunkedLevelSettings::_chunkGroups)
    .check(&ChunkedLevelSettings::Check);

// An empty text is accepted as "no scene"; settings that need one report that in their own Check.
// A name without an address, or a value that isn't text, is reported here.
void Value::Kind<SceneReferenceField>::Read(const Json& json, SceneReferenceField& value, FieldReader& reader)
{
    value.sceneName = json.AsText();
    value.scenePath = Scenes::AddressOf(value.sceneName);
    if (!json.isText() || (value.scenePath.empty() && !value.sceneName.empty()))
        reader.Problem("there is no scene \"" + value.sceneName + "\"");
}

std::string LevelNameOf(const std::string& assetName)
{
    size_t blank = assetName.find(' ');
    // Any first character that isn't a letter counts as a number. "03 Forest" has its blank at 2
    // and gives "Forest"; "Dark Forest" stays whole, and so does "03", which has no blank. The
    // cast is needed because isalpha is undefined for negative values, which a plain char can
    // have.
    bool isNumbered = !assetName.empty() && !std::isalpha(static_cast<unsigned char>(assetName[0]));
    return isNumbered && blank != std::string::npos ? assetName.substr(blank + 1) : assetName;
}

static bool HasScene(const std::vector<SceneReferenceField>& references, const Scene& scene)
{
    return std::any_of(references.begin(), references.end(),
                       [&](const auto& each) { return each.scenePath == scene.path(); });
}

static void AddNamed(std::vector<SceneReferenceField>& all, const std::vector<SceneReferenceField>& more)
{
    // References left empty are dropped, so that no empty name gets into a list of scenes to load.
    std::copy_if(more.begin(), more.end(), std::back_inserter(all),
                 [](const auto& each) { return !each.sceneName.empty(); });
}

// ---- A set of scenes ----

void SingleLevelSettings::Check(FieldReader& reader) const
{
    if (_scene.sceneName.empty())
        reader.Problem("needs a scene");
}

std::vector<SceneReferenceField> SingleLevelSettings::allScenes() const
{
    // The main scene comes first, then the additional ones, then the areas in their order. A scene
    // listed twice appears twice.
    std::vector<SceneReferenceField> all;
    AddNamed(all, {_scene});
    AddNamed(all, _additionalScenes);
    for (const SceneGroup& group : _areaGroups)
        AddNamed(all, group.scenes);
    return all;
}

const SingleLevelSettings::SceneGroup* SingleLevelSettings::TryGetArea(const std::string& sceneName) const
{
    // Only area groups are searched, and the first group that has the name wins.
    auto found = std::find_if(_areaGroups.begin(), _areaGroups.end(), [&](const SceneGroup& group) {
        return std::any_of(group.scenes.begin(), group.scenes.end(),
                           [&](const SceneReferenceField& each) { return each.sceneName == sceneName; });
    });
    return found == _areaGroups.end() ? nullptr : &*found;
}

bool SingleLevelSettings::ContainsScene(const Scene& scene) const
{
    return HasScene(allScenes(), scene);
}

std::optional<std::string> SingleLevelSettings::GetSceneIdentifier(const Scene& scene) const
{
    // Main and additional scenes share one identifier, and they are tested first, so a scene that
    // is also in an area still counts as "Base". These texts are keys for saved state: after a
    // change to them or to a group's name, older saves no longer match.
    if (HasScene({_scene}, scene) || HasScene(_additionalScenes, scene))
        return "Base";
    for (const SceneGroup& group : _areaGroups)
        if (HasScene(group.scenes, scene))
            return "Area_" + group.name;
    return {};
}

std::vector<std::string> SingleLevelSettings::GetMainScenes() const
{
    // The main scene goes in without a filter to keep the first place, since the first one becomes
    // active.
    std::vector<SceneReferenceField> main = {_scene};
    AddNamed(main, _additionalScenes);
    return {main.begin(), main.end()};
}

// The start scene makes no difference here, because every area is loaded whatever it is.
std::vector<std::string> SingleLevelSettings::GetStartScenes(const std::string&) const
{
    std::vector<SceneReferenceField> areas;
    for (const SceneGroup& group : _areaGroups)
        AddNamed(areas, group.scenes);
    return {areas.begin(), areas.end()};
}

// ---- An open world ----

void ChunkedLevelSettings::Check(FieldReader& reader) const
{
    if (_sceneParent.sceneName.empty())
        reader.Problem("needs a sceneParent");
    // The start is looked up among the chunks by scene name, so a scene that exists but belongs to
    // no chunk is reported too.
    if (!chunkDataStart())
        reader.Problem("needs a sceneStart that is the scene of a chunk");
    // CellAt divides by both sizes. Written as a negation, the test also catches values that
    // aren't numbers.
    if (!(_sceneWorldChunkSize.x > 0 && _sceneWorldChunkSize.y > 0))
        reader.Problem("needs a sceneWorldChunkSize above 0");
    for (const LevelChunkData& chunk : _chunks) {
        std::string cell = std::to_string(chunk.x) + " " + std::to_string(chunk.y);
        if (chunk.scene.sceneName.empty())
            reader.Problem("the chunk " + cell + " needs a scene");
        // The lookup gives the first chunk at a cell. Of two chunks at 3 4, the first finds itself
        // and the second finds the first, so the pair is reported once.
        if (GetChunkData(chunk.position()) != &chunk)
            reader.Problem("there are two chunks " + cell);
    }
}

bool ChunkGroup::Contains(glm::ivec2 cell) const
{
    // The cell becomes a vector of floats and is compared exactly, so an entry such as 2.5 never
    // matches.
    return std::find(chunks.begin(), chunks.end(), Vector2(cell)) != chunks.end();
}

bool ChunkedLevelSettings::ContainsScene(const Scene& scene) const
{
    return bool(GetSceneIdentifier(scene));
}

std::optional<std::string> ChunkedLevelSettings::GetSceneIdentifier(const Scene& scene) const
{
    if (HasScene({_sceneParent}, scene))
        return "Parent";
    // The identifier is built from the cell: the chunk at x 3, y -1 gives "Chunk_3_-1". Moving a
    // chunk to another cell therefore changes the key of its saved state.
    for (const LevelChunkData& chunk : _chunks)
        if (HasScene({chunk.scene}, scene))
            return "Chunk_" + std::to_string(chunk.x) + "_" + std::to_string(chunk.y);
    return {};
}

std::vector<std::string> ChunkedLevelSettings::GetMainScenes() const
{
    return {_sceneParent};
}

std::vector<std::string> ChunkedLevelSettings::GetStartScenes(const std::string& levelStartScene) const
{
    const LevelChunkData* start = chunkDataStart();
    // The requested scene wins; the start chunk's scene is used only when none is requested.
    return {levelStartScene.empty() && start ? start->scene.sceneName : levelStartScene};
}

const LevelChunkData* ChunkedLevelSettings::GetChunkData(const std::string& sceneName) const
{
    auto found = std::find_if(_chunks.begin(), _chunks.end(),
                              [&](const auto& each) { return each.scene.sceneName == sceneName; });
    return found == _chunks.end() ? nullptr : &*found;
}

const LevelChunkData* ChunkedLevelSettings::GetChunkData(glm::ivec2 cell) const
{
    auto found = std::find_if(_chunks.begin(), _chunks.end(),
                              [&](const auto& each) { return each.position() == cell; });
    return found == _chunks.end() ? nullptr : &*found;
}

glm::ivec2 ChunkedLevelSettings::StartCell() const
{
    const LevelChunkData* start = chunkDataStart();
    // Without a start chunk the grid is counted from cell 0 0.
    return start ? start->position() : glm::ivec2(0);
}

glm::ivec2 ChunkedLevelSettings::CellAt(float worldX, float worldZ) const
{
    // Rounding puts each chunk's position at the middle of its cell: with a size of 20, the start
    // cell reaches about 10 to each side. With the start at 5 5, world x 45 and z -38 give 2.25
    // and -1.9, rounded to 2 and -2; the sign of z is turned, so the cell is 7 7.
    return StartCell() + glm::ivec2(Math::Round(worldX / _sceneWorldChunkSize.x),
                                    -Math::Round(worldZ / _sceneWorldChunkSize.y));
}

Vector3 ChunkedLevelSettings::PositionOf(glm::ivec2 cell) const
{
    // The reverse of CellAt, giving the middle of the cell at height 0. With a size of 20 and the
    // start at 5 5, cell 7 7 is 2 2 away and stands at x 40, z -40. Both functions must turn the
    // sign of y alike, or chunks would stand where CellAt doesn't find them.
    glm::ivec2 way = cell - StartCell();
    return {float(way.x) * _sceneWorldChunkSize.x, 0, float(-way.y) * _sceneWorldChunkSize.y};
}
