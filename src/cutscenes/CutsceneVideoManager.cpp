/*
 * Keeps the set of cutscenes seen in this run and turns film links into assets to load. Save and
 * Load carry the set to and from a record as a list of names. For a film, AddressOf makes an
 * address from the file name or the link, and the file's own Load goes through such addresses
 * until one yields a clip.
 */
#include "cutscenes/CutsceneVideoManager.h"

#include "core/save/PersistentDataManager.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/video/VideoClip.h"

#include <set>

using Info = CutsceneVideoManager::CutSceneDownloadInfo;
using Variants = CutsceneVideoManager::CutSceneVariants;

RECORD(CutsceneVideoManager::CutSceneDownloadInfo)
    .field("URL", &Info::URL)
    .field("FileName", &Info::FileName);
RECORD(CutsceneVideoManager::CutSceneVariants)
    .field("enableVideos", &Variants::enableVideos)
    .field("editorPreview", &Variants::editorPreview)
    .field("hd720", &Variants::hd720)
    .field("hd2k", &Variants::hd2k)
    .field("uhd4k", &Variants::uhd4k)
    .field("nintendoSwitch", &Variants::nintendoSwitch)
    .field("steamDeck", &Variants::steamDeck);

static constexpr const char* COMPLETED_KEY = "cutscenesCompleted";

static PerRun<std::set<std::string>> completedCutscenes;

void CutsceneVideoManager::SetCutsceneCompleted(const std::string& name)
{
    completedCutscenes->insert(name);
}

bool CutsceneVideoManager::HasCutsceneCompleted(const std::string& name)
{
    return completedCutscenes->count(name);
}

void CutsceneVideoManager::Save(Json record)
{
    Json names = Json::Array();
    for (const std::string& each : *completedCutscenes)
        names.Add(each);
    record.Set(COMPLETED_KEY, names);
}

// Empties the set first, so that nothing seen in an earlier game stays. An entry that isn't text
// is reported and passed over, and the others still count.
void CutsceneVideoManager::Load(const Json& record)
{
    completedCutscenes->clear();
    for (const Json& each : PersistentDataManager::ListIn(record, COMPLETED_KEY).items())
        if (each.isText())
            SetCutsceneCompleted(each.AsText());
        else
            PersistentDataManager::ReportDamage("a cutscene that was seen has no name");
}

// ---- Films ----

static std::string AddressOf(Info info)
{
    // `info` is a copy, so the name taken from the link is not kept in the caller's record.
    if (info.FileName.empty())
        info.FixURLAndGetName();
    return "CutsceneVideos/" + info.FileName;
}

bool CutsceneVideoManager::IsVideo(const std::string& fileName)
{
    return Assets::Exists("CutsceneVideos/" + fileName);
}

void Info::FixURLAndGetName()
{
    // Without a slash `rfind` gives npos, and adding 1 wraps to 0, so the whole link is the name.
    // A link ending in "/My%20Film.mp4?dl=0" gives "My Film.mp4".
    std::string name = URL.substr(URL.rfind('/') + 1);
    name.resize(std::min(name.find('?'), name.size()));
    for (size_t blank; (blank = name.find("%20")) != std::string::npos;)
        name.replace(blank, 3, " ");
    FileName = name;
    if (size_t shown = URL.find("?dl=0"); shown != std::string::npos)
        URL.replace(shown, 5, "?dl=1");
}

std::map<CutsceneVideoManager::VideoVariantsEnum, Info> Variants::GetDictionary() const
{
    using enum VideoVariantsEnum;
    return {{EditorPreview, editorPreview},   {HD720, hd720},        {HD2K, hd2k}, {UHD4k, uhd4k},
            {NintendoSwitch, nintendoSwitch}, {SteamDeck, steamDeck}};
}

/// Tries one address after the other.
static void Load(std::vector<std::string> addresses, Delegate<VideoClip*> callback)
{
    // The list must not be empty. Each try takes its first address off, so the callback below
    // holds only those that are left, and the retries come to an end.
    std::string address = addresses.front();
    addresses.erase(addresses.begin());
    Assets::LoadAsync(address,
                      {nullptr, [=](const AssetResult& result) {
                           // Anything but a video clip counts as a failure, and the next address
                           // is tried.
                           if (auto* clip = ObjectAs<VideoClip>(result.asset.get()))
                               return callback(clip);
                           Log::Error("Error loading asset at address '" + address + "': " + result.problem);
                           if (addresses.empty()) {
                               Log::Error("Failed to get video or fallback");
                               return callback(nullptr);
                           }
                           Log::Info("Attempting to get fallback: " + addresses.front());
                           Load(addresses, callback);
                       }});
}

void Variants::GetVideoClipAsync(Delegate<VideoClip*> callback) const
{
    // The `::` is needed: a plain `Load` would find the manager's own, which reads a save record.
    if (enableVideos)
        return ::Load({AddressOf(nintendoSwitch), AddressOf(hd2k)}, callback);
    Log::Info("Trying to load cut scene video, but videos are not enabled on this object.");
    callback(nullptr);
}
