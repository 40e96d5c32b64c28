#pragma once

#include "engine/video/VideoFile.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

class Texture;

/// Decodes a film on a thread of its own, a few pictures ahead of the one that is seen.
class VideoStream {
public:
    explicit VideoStream(Files::Path file);
    ~VideoStream();

    /// The sound and the first picture are there, as far as the film has them.
    bool isReady();
    /// None when the film has none, and before it is ready.
    std::shared_ptr<Waveform> sound();

    /// Puts the picture of a frame into the texture. While it is late, the one before stays.
    void Show(int64_t frame, Texture& texture);

private:
    void Decode();
    bool HasBegun() const { return _hasSound && (_isAtEnd || !_pictures.empty()); }
    bool HasWanted() const { return _isAtEnd || (!_pictures.empty() && _pictures.back().frame >= _wanted); }
    void DropSeen();

    const Files::Path _file;
    std::mutex _mutex; // for all that follows
    std::condition_variable _changed;
    bool _isClosing = false;

    std::shared_ptr<Waveform> _sound;
    bool _hasSound = false; // or knows that there is none

    std::deque<VideoPicture> _pictures; // in their order; one is seen until the next one's time has come
    std::vector<VideoPicture> _spare;   // their memory serves again
    int64_t _wanted = 0;
    int64_t _first = 0;      // those before it are gone
    bool _isJumping = false; // to `_first`
    bool _isAtEnd = false;   // nothing comes any more
    int64_t _seen = -1;
    const Texture* _seenIn = nullptr;

    std::thread _thread;
};
