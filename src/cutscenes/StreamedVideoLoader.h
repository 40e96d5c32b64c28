#pragma once

#include "engine/object/Component.h"
#include "engine/run/Kept.h"
#include "engine/run/RoutineSlot.h"
#include "engine/tween/TweenSlot.h"

class RawImage;
class Texture;
class VideoClip;
class VideoPlayer;

/// Plays the film of the cutscene above it on a picture that fills the screen, while nothing of the world is drawn.
/// Without the film that picture shows what it was authored with, and the cutscene goes on.
class StreamedVideoLoader : public Component {
public:
    StreamedVideoLoader();
    ~StreamedVideoLoader() override;

    /// Also when there is none.
    bool HasFinishedLoading() const { return _isInitialised; }
    bool hasVideoEnded() const;
    VideoPlayer* videoPlayer() const { return _videoPlayer; }

    /// For a cutscene that still sleeps.
    void PreloadVideo();
    /// Answers once it is seen.
    void PlayVideoRoutine(Delegate<bool> callback);
    void PauseVideo();
    void ResumeVideo();
    void StopVideo();
    /// The world is back, and the film's memory free. It can be played again.
    void ReleaseVideo();
    void FadeVideoRenderer();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { ReleaseVideo(); }

private:
    friend struct Description<StreamedVideoLoader>;

    Routine Play(Kept<Delegate<bool>> callback);
    void RequestClip();
    void FitPicture();
    void ToggleRendering(bool render);

    Ref<VideoPlayer> _videoPlayer;
    Ref<RawImage> _textureObj;
    bool _releaseOnPause = false;
    bool _releaseOnEnd = true;
    float _startTime = 0; // seconds

    Ref<VideoClip> _clip;
    bool _isInitialised = false;
    Ref<Texture> _still; // that the picture was authored with
    std::unique_ptr<Texture> _targetTexture;
    RoutineSlot _playing;
    TweenSlot _fade;
    bool _isBlockingRendering = false;
};
