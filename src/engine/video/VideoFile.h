#pragma once

#include "engine/run/Files.h"

#include <cstdint>
#include <memory>
#include <vector>

class Waveform;

/// One picture of a film, in the order of a `Texture`.
struct VideoPicture {
    int64_t frame = 0; // its number, from 0
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels;
};

/// Reads a film's file from the beginning to the end. All that knows FFmpeg stands in its .cpp.
class VideoFile {
public:
    /// None, with the reason, when it holds no film.
    static std::unique_ptr<VideoFile> Open(const Files::Path& path, std::string& problem);
    ~VideoFile();

    int width() const { return _width; }
    int height() const { return _height; }
    int64_t frameCount() const { return _frameCount; }
    double frameRate() const { return _frameRate; }

    /// The next picture, always of a later frame than the last. False when there is none any more, or the rest is
    /// damaged.
    bool Read(VideoPicture& picture);
    /// The next one is that of this frame.
    void Seek(int64_t frame);

    /// All of the film's sound; none when it has none.
    static std::shared_ptr<Waveform> ReadSound(const Files::Path& path);

private:
    struct Track;

    VideoFile() = default;
    bool Measure();

    std::unique_ptr<Track> _track;
    int _width = 0;
    int _height = 0;
    int64_t _frameCount = 0;
    double _frameRate = 0;
    int64_t _lastFrame = -1;
};
