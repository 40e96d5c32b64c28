/*
 * Keeps a film's place in the game's time and shows the picture that belongs there. The clock is
 * the pair `_time` and `_since`, and decoding never drives it: `OnLateUpdate` works out the frame,
 * asks the stream for it and lets the sound follow. `Play` makes the stream through `Prepare` if
 * there is none, `Pause` keeps it, and `Stop` destroys it.
 */
#include "engine/video/VideoPlayer.h"

#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Texture.h"
#include "engine/run/Time.h"
#include "engine/video/VideoClip.h"
#include "engine/video/VideoStream.h"

#include <algorithm>
#include <cmath>

COMPONENT(VideoPlayer)
    .field("clip", &VideoPlayer::_clip)
    .field("picture", &VideoPlayer::_picture)
    .field("playOnAwake", &VideoPlayer::_playOnAwake)
    .field("loops", &VideoPlayer::_loops)
    .call("Play", &VideoPlayer::Play)
    .call("Pause", &VideoPlayer::Pause)
    .call("Stop", &VideoPlayer::Stop);

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::SetClip(VideoClip* clip)
{
    if (clip == _clip)
        return;
    Stop();
    _clip = clip;
    // The texture had the size of the former film. Once it is gone, `OnLateUpdate` makes one of
    // the new size and shows the picture again.
    if (std::exchange(_onPicture, nullptr) && _picture)
        _picture->SetEnabled(false);
    if (_playOnAwake && isActiveAndEnabled())
        Play();
}

void VideoPlayer::OnEnable()
{
    if (_playOnAwake)
        Play();
}

void VideoPlayer::SetTargetTexture(Texture* texture)
{
    _target = texture;
}

void VideoPlayer::Prepare()
{
    if (_clip && !_stream)
        _stream = std::make_unique<VideoStream>(_clip->file());
}

bool VideoPlayer::isPrepared() const
{
    return _stream && _stream->isReady();
}

// ---- Its course ----

void VideoPlayer::Play()
{
    if (!_clip || _isPlaying)
        return;
    Prepare();
    if (_time >= length())
        _time = 0;
    _since = Time::now();
    _isPlaying = true;
}

void VideoPlayer::Pause()
{
    // Has to come before `_isPlaying` is cleared, else the time since `_since` would be lost.
    _time = time();
    _isPlaying = false;
    _sound.Stop();
}

void VideoPlayer::Stop()
{
    _isPlaying = false;
    _time = 0;
    _sound.Stop();
    _stream.reset();
}

double VideoPlayer::PlayedTo() const
{
    // Begun at 2 s when the game's clock stood at 10, it has come to 5 s when the clock says 13.
    return _isPlaying ? _time + Time::now() - _since : _time;
}

double VideoPlayer::time() const
{
    double played = PlayedTo();
    // In a loop of 10 s, 12.5 s played is 2.5 s. Without a clip the length is 0, which `fmod` must
    // not get.
    return _loops && played >= length() && _clip ? std::fmod(played, length()) : std::min(played, length());
}

void VideoPlayer::SetTime(double time)
{
    static constexpr double audible = 0.03;
    if (std::abs(time - this->time()) > audible)
        _sound.Stop(); // it begins anew at the right place
    _time = std::clamp(time, 0.0, length());
    _since = Time::now();
}

int64_t VideoPlayer::frame() const
{
    // A frame's number divided by the rate and multiplied again can land just below itself, and
    // `floor` would then give the frame before.
    static constexpr double rounding = 1e-6;
    auto frame = int64_t(std::floor(time() * frameRate() + rounding));
    return std::clamp<int64_t>(frame, 0, std::max<int64_t>(frameCount() - 1, 0));
}

void VideoPlayer::SetFrame(int64_t frame)
{
    if (_clip)
        SetTime(double(frame) / frameRate());
}

int64_t VideoPlayer::frameCount() const
{
    return _clip ? _clip->frameCount() : 0;
}

double VideoPlayer::frameRate() const
{
    return _clip ? _clip->frameRate() : 0;
}

double VideoPlayer::length() const
{
    return _clip ? _clip->length() : 0;
}

void VideoPlayer::ShowOnPicture()
{
    _onPicture = std::make_unique<Texture>(_clip->width(), _clip->height());
    _target = _onPicture.get();
    _picture->SetTexture(_target);
    _picture->SetEnabled(true);
}

void VideoPlayer::OnLateUpdate()
{
    if (_isPlaying && PlayedTo() >= length()) {
        // Folds the clock back first, to the start of a loop or to the very end, so that one end
        // is told once. `onEnd` comes last: a listener finds the state settled and may call `Play`
        // or `Stop`.
        SetTime(time());
        if (!_loops)
            Pause();
        onEnd(*this);
    }
    if (!_stream || !_stream->isReady())
        return;
    if (_picture && _clip && !_onPicture)
        ShowOnPicture();
    if (_target)
        _stream->Show(frame(), *_target);
    if (std::shared_ptr<Waveform> sound = _stream->sound(); sound && _isPlaying)
        _sound.Follow(sound, time(), Time::scale());
}
