#pragma once

#include "engine/event/Delegate.h"
#include "engine/json/Json.h"
#include "engine/object/Name.h"

#include <map>
#include <string>

class VideoClip;

/// Finds the films of cutscenes, and remembers in the save which cutscenes that fill the screen the player has seen, by
/// the names of their objects.
class CutsceneVideoManager {
public:
    enum class VideoVariantsEnum { EditorPreview, HD720, HD2K, UHD4k, NintendoSwitch, SteamDeck };

    static bool IsVideo(const std::string& fileName);

    /// A film as it was made for one kind of device.
    struct CutSceneDownloadInfo {
        std::string URL;                // where its makers share it; the game never asks there
        Name<"film", IsVideo> FileName; // in the folder "CutsceneVideos"; that of the link when there is none

        /// Makes of a link that shows the film one that fetches it, and takes the file's name from it.
        void FixURLAndGetName();
    };

    /// The film of a cutscene.
    struct CutSceneVariants {
        bool enableVideos = false;
        CutSceneDownloadInfo editorPreview, hd720, hd2k, uhd4k, nintendoSwitch, steamDeck;

        std::map<VideoVariantsEnum, CutSceneDownloadInfo> GetDictionary() const;
        /// That for this device, else the one in `hd2k`. Answers in a later frame; none when both are missing.
        void GetVideoClipAsync(Delegate<VideoClip*> callback) const;
    };

    /// A cutscene with a film.
    class ICutSceneDownloader {
    public:
        virtual ~ICutSceneDownloader() = default;
        virtual const CutSceneVariants& cutSceneVariants() const = 0;
        // For whoever makes a demo: whether it has the cutscene, and whether only a demo has it.
        virtual bool includeInDemo() const { return false; }
        virtual bool demoOnly() const { return false; }
    };

    static void SetCutsceneCompleted(const std::string& name);
    static bool HasCutsceneCompleted(const std::string& name);

    static void Save(Json record);
    static void Load(const Json& record);
};
