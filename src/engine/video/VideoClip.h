#pragma once

#include "engine/assets/Asset.h"
#include "engine/run/Files.h"

#include <cstdint>
#include <memory>

/// A film: a .webm or .mp4 file. Those of cutscenes stand in the folder "CutsceneVideos".
class VideoClip : public Asset {
public:
    /// Also outside the content folder. None, with the reason, when it holds no film.
    static std::unique_ptr<VideoClip> Open(const Files::Path& file, std::string& problem);

    const Files::Path& file() const { return _file; }
    int width() const { return _width; }
    int height() const { return _height; }
    int64_t frameCount() const { return _frameCount; }
    double frameRate() const { return _frameRate; }
    double length() const { return double(_frameCount) / _frameRate; } // seconds

private:
    Files::Path _file;
    int _width = 0;
    int _height = 0;
    int64_t _frameCount = 0;
    double _frameRate = 0;
};
