#pragma once

#include "engine/audio/SoundTrack.h"
#include "engine/event/Event.h"
#include "engine/object/Component.h"

#include <memory>

class RawImage;
class Texture;
class VideoClip;
class VideoStream;

/// Plays a film into a texture, with its sound, in the game's time. While a picture is late, the one before stays; what
/// can't be shown or heard at all takes its time all the same. Scenes can name a picture that shows it: until the film is
/// seen, that stays as it was authored.
class VideoPlayer : public Component {
public:
    VideoPlayer();
    ~VideoPlayer() override;

    /// The film has come to its end. One that loops goes on then.
    Event<VideoPlayer&> onEnd;

    VideoClip* clip() const { return _clip; }
    void SetClip(VideoClip* clip); // stops the one before
    void SetTargetTexture(Texture* texture);
    bool loops() const { return _loops; }
    void SetLoops(bool loops) { _loops = loops; }

    /// Begins to decode, so that a later `Play` shows its first picture at once.
    void Prepare();
    bool isPrepared() const;

    /// From where it stands; from the beginning after the end.
    void Play();
    void Pause();
    /// Back to the beginning. It has to be prepared anew.
    void Stop();
    bool isPlaying() const { return _isPlaying; }

    double time() const; // seconds
    void SetTime(double time);
    int64_t frame() const;
    void SetFrame(int64_t frame);
    /// 0 without a clip.
    int64_t frameCount() const;
    double frameRate() const;
    double length() const; // seconds

    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override { Stop(); }

private:
    friend struct Description<VideoPlayer>;

    void ShowOnPicture();
    double PlayedTo() const; // past the length when an end is still to be told

    Ref<VideoClip> _clip;
    Ref<RawImage> _picture;
    bool _playOnAwake = false; // whenever it is enabled or given another film
    bool _loops = false;
    std::unique_ptr<Texture> _onPicture;
    Ref<Texture> _target;
    bool _isPlaying = false;
    double _time = 0;  // where it stood
    double _since = 0; // at this time of the game
    std::unique_ptr<VideoStream> _stream;
    SoundTrack _sound;
};
