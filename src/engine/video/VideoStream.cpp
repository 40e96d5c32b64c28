/*
 * Decodes a film on its own thread into a short queue, from which `Show` takes the picture that is
 * due. `_mutex` guards what both sides share, and `_changed` wakes either: the decoder when there
 * is room, a jump or the end of the object, the caller when it waits in virtual time. Used
 * pictures go to `_spare`, so that their memory is filled again.
 */
#include "engine/video/VideoStream.h"

#include "engine/render/Texture.h"
#include "engine/run/Stopwatch.h"

static constexpr size_t mostAhead = 4;  // pictures in memory
static constexpr int64_t farAhead = 60; // decoding all until there takes longer than a jump

// `_thread` is the last member, so the others exist before `Decode` touches them.
VideoStream::VideoStream(Files::Path file) : _file(std::move(file)), _thread([this] { Decode(); }) {}

VideoStream::~VideoStream()
{
    {
        std::lock_guard guard(_mutex);
        _isClosing = true;
    }
    _changed.notify_all();
    _thread.join();
}

bool VideoStream::isReady()
{
    std::unique_lock lock(_mutex);
    if (Stopwatch::isVirtual()) // then nothing is late
        _changed.wait(lock, [this] { return HasBegun(); });
    return HasBegun();
}

std::shared_ptr<Waveform> VideoStream::sound()
{
    std::lock_guard guard(_mutex);
    return _sound;
}

void VideoStream::Show(int64_t frame, Texture& texture)
{
    std::unique_lock lock(_mutex);
    int64_t reached = _pictures.empty() ? _first : _pictures.back().frame;
    // With frame 13 as the last in the queue, 73 is still reached by decoding on, while 74 makes a
    // jump. After the end, a later frame needs none.
    if (frame < _first || (frame > reached + farAhead && !_isAtEnd)) {
        _first = frame;
        _isJumping = true;
        _isAtEnd = false;
        while (!_pictures.empty()) {
            _spare.push_back(std::move(_pictures.front()));
            _pictures.pop_front();
        }
    }
    _wanted = frame;
    // Has to come before the wait: a full queue of old pictures would keep the decoder asleep.
    DropSeen();
    _changed.notify_all();
    if (Stopwatch::isVirtual())
        _changed.wait(lock, [this] { return HasWanted(); });

    if (_pictures.empty() || _pictures.front().frame > frame)
        return;
    const VideoPicture& picture = _pictures.front();
    if (picture.frame == _seen && &texture == _seenIn)
        return;
    texture.SetPixels(0, 0, picture.width, picture.height, picture.pixels.data());
    _seen = picture.frame;
    _seenIn = &texture;
}

void VideoStream::DropSeen()
{
    // With 3, 4 and 6 in the queue and 5 wanted, 3 goes and 4 stays, since it is seen until 6 is
    // due.
    while (_pictures.size() > 1 && _pictures[1].frame <= _wanted) {
        _spare.push_back(std::move(_pictures.front()));
        _pictures.pop_front();
        _first = _pictures.front().frame;
    }
}

void VideoStream::Decode()
{
    std::shared_ptr<Waveform> sound = VideoFile::ReadSound(_file);
    std::string problem;
    std::unique_ptr<VideoFile> file = VideoFile::Open(_file, problem);

    std::unique_lock lock(_mutex);
    _sound = std::move(sound);
    _hasSound = true;
    _isAtEnd = !file;
    _changed.notify_all();
    while (file) {
        _changed.wait(
            lock, [this] { return _isClosing || _isJumping || (!_isAtEnd && _pictures.size() < mostAhead); });
        if (_isClosing)
            return;
        bool isJump = std::exchange(_isJumping, false);
        int64_t first = _first;
        VideoPicture picture;
        if (!_spare.empty()) {
            picture = std::move(_spare.back());
            _spare.pop_back();
        }

        // Decoding runs without the lock, so `Show` needn't wait for it. `file` and `picture`
        // belong to this thread alone.
        lock.unlock();
        if (isJump)
            file->Seek(first);
        bool isThere = file->Read(picture);
        lock.lock();

        // The picture just read is from the old place, so it is dropped, and the next round seeks.
        if (_isJumping) // again, meanwhile
            continue;
        if (isThere)
            _pictures.push_back(std::move(picture));
        else
            _isAtEnd = true;
        DropSeen();
        _changed.notify_all();
    }
}
