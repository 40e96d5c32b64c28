/*
 * Opens a film below the streaming assets folder when the component starts, and hands it to a
 * video player. The check of the authored fields opens it in the same way, so a film that can't be
 * opened is reported there too.
 */
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/video/VideoClip.h"
#include "engine/video/VideoPlayer.h"
#include "platform/PlatformSettings.h"

/// Gives a player a film that lies beside the game's own, as an .mp4 file.
class LoadStreamingVideo : public Component {
public:
    void OnStart() override
    {
        std::string problem;
        _clip = Open(problem);
        if (!_clip)
            Log::Error(problem);
        _videoPlayer->SetClip(_clip.get());
    }

private:
    friend struct Description<LoadStreamingVideo>;

    std::unique_ptr<VideoClip> Open(std::string& problem) const
    {
        // Normalised first, so that a way out of the folder shows at the front: "a/../../b"
        // becomes "../b.mp4" and is refused, while "a/../b" becomes "b.mp4" and passes.
        Files::Path file = Files::Path(_nameOfVideo + ".mp4").lexically_normal();
        if (!file.is_absolute() && *file.begin() != "..")
            return VideoClip::Open(PathOf(FilePathRoot::StreamingAssetsPath) / file, problem);
        problem = "the film \"" + _nameOfVideo + "\" lies outside of the game's folder";
        return nullptr;
    }

    void Check(FieldReader& reader) const
    {
        FieldReader::Part part(reader, "nameOfVideo");
        std::string problem;
        if (!Open(problem))
            reader.Problem(problem);
    }

    Ref<VideoPlayer> _videoPlayer;
    std::string _nameOfVideo;
    // Owned here, as the player gets a bare pointer.
    std::unique_ptr<VideoClip> _clip;
};

/// Marks what is photographed for its makers.
struct SequenceScreenshotter : Component {};

COMPONENT(LoadStreamingVideo)
    .needs("videoPlayer", &LoadStreamingVideo::_videoPlayer)
    .field("nameOfVideo", &LoadStreamingVideo::_nameOfVideo)
    .check(&LoadStreamingVideo::Check);
COMPONENT(SequenceScreenshotter);
