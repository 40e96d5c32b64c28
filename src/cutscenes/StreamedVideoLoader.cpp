/*
 * Fetches the clip of a film, plays it into a texture of the film's size and fits the picture to
 * the screen, while the drawing of the world is switched off. The clip may arrive before or after
 * somebody asks to play: the routine waits for a flag that is set with the answer, even an empty
 * one. A new start, the disabling and the regular end meet in ReleaseVideo, which undoes what the
 * routine set up.
 */
#include "cutscenes/StreamedVideoLoader.h"

#include "core/utils/CameraUtils.h"
#include "core/utils/ColourExtender.h"
#include "cutscenes/CutsceneVideoManager.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "engine/video/VideoClip.h"
#include "engine/video/VideoPlayer.h"
#include "engine/window/Screen.h"
#include "levels/culling/CullingSystem.h"
#include "levels/culling/GameplayRootObject.h"

#include <cmath>

COMPONENT(StreamedVideoLoader)
    .needs("videoPlayer", &StreamedVideoLoader::_videoPlayer)
    .needs("textureObj", &StreamedVideoLoader::_textureObj)
    .field("releaseOnPause", &StreamedVideoLoader::_releaseOnPause)
    .field("releaseOnEnd", &StreamedVideoLoader::_releaseOnEnd)
    .field("startTime", &StreamedVideoLoader::_startTime);

static constexpr float breath = 0.075f;      // seconds
static constexpr double longestWait = 10;    // seconds; then it begins without its first picture
static constexpr float pictureHeight = 1536; // in units of the picture's own
static constexpr float highestAspect =
    1.5f; // of a screen whose width the film fills; it fills the height of others

StreamedVideoLoader::StreamedVideoLoader() = default;
StreamedVideoLoader::~StreamedVideoLoader() = default;

// ---- Loading ----

void StreamedVideoLoader::OnCreate()
{
    _textureObj->SetEnabled(false);
    _textureObj->object().SetActive(false);
    // A release on pause wins if both are set, because Play watches only for the film's end when
    // `_releaseOnEnd` is true.
    _releaseOnEnd &= !_releaseOnPause;
    // PreloadVideo may have brought the clip before this object woke.
    if (_clip)
        _isInitialised = true;
    else
        RequestClip();
}

void StreamedVideoLoader::PreloadVideo()
{
    if (!_clip)
        RequestClip();
}

void StreamedVideoLoader::RequestClip()
{
    Delegate<VideoClip*> onLoaded(this, [this](VideoClip* clip) {
        _clip = clip;
        _isInitialised = true;
    });
    // Without such a parent the empty answer is given at once, or Play would wait for ever.
    if (auto* cutscene = GetInParents<CutsceneVideoManager::ICutSceneDownloader>(true))
        cutscene->cutSceneVariants().GetVideoClipAsync(onLoaded);
    else
        onLoaded(nullptr);
}

// ---- Playing ----

bool StreamedVideoLoader::hasVideoEnded() const
{
    return _videoPlayer->time() >= _videoPlayer->length();
}

void StreamedVideoLoader::PlayVideoRoutine(Delegate<bool> callback)
{
    // Goes before the still is read: it puts the authored texture back, which would otherwise be
    // lost when a film is played over another.
    ReleaseVideo();
    _still = _textureObj->texture();
    _playing.Start(this, Play(callback));
}

Routine StreamedVideoLoader::Play(Kept<Delegate<bool>> callback)
{
    co_await Until{[this] { return HasFinishedLoading(); }};
    ToggleRendering(false);
    _textureObj->object().SetActive(true);
    // A fade left from the last film would go on lowering the alpha that is set next.
    _fade.Kill();
    ColourExtender::SetAlpha(*_textureObj, 1);
    // The caller is answered here too, so that the cutscene goes on. The world stays undrawn until
    // ReleaseVideo.
    if (!_clip) {
        Log::Error("Clip does not exits - it should have been loaded earlier by CutsceneVideoManager");
        _textureObj->SetEnabled(_still);
        (*callback)(true);
        co_return;
    }

    _targetTexture = std::make_unique<Texture>(_clip->width(), _clip->height());
    _videoPlayer->SetClip(_clip);
    _videoPlayer->SetTargetTexture(_targetTexture.get());
    _videoPlayer->SetTime(_startTime);
    FitPicture();

    co_await RealSeconds{breath};
    _videoPlayer->Prepare();
    double begun = Time::realNow();
    co_await Until{
        [this, begun] { return _videoPlayer->isPrepared() || Time::realNow() - begun > longestWait; }};
    co_await RealSeconds{breath};
    _videoPlayer->Play();
    // Given to the picture only after the start, so that the unfilled texture isn't seen while the
    // player prepares.
    _textureObj->SetTexture(_targetTexture.get());
    _textureObj->SetEnabled(true);
    (*callback)(true);

    // With `_releaseOnEnd` a pause doesn't count as the end; without it, the first moment at which
    // the player stands still does.
    co_await Until{[this] { return _releaseOnEnd ? hasVideoEnded() : !_videoPlayer->isPlaying(); }};
    if (_videoPlayer->loops())
        co_return;
    ToggleRendering(true);
    _textureObj->SetEnabled(false);
    if (_releaseOnPause || _releaseOnEnd)
        ReleaseVideo();
}

void StreamedVideoLoader::OnUpdate()
{
    if (_targetTexture)
        FitPicture(); // the screen may have been turned
}

void StreamedVideoLoader::FitPicture()
{
    // For a film of aspect 2, a screen of aspect 1.6 gives 3072 x 1536, wider than the screen. One
    // of 1.25 is below the limit and gives 1920 x 960, so the whole width of the film is seen.
    float screen = Camera::main() ? Camera::main()->aspect() : Screen::aspect();
    float film = _targetTexture->size().x / _targetTexture->size().y;
    Vector2 size(std::ceil(film * pictureHeight), pictureHeight);
    if (screen <= highestAspect) {
        float width = std::floor(screen * pictureHeight);
        size = {width, std::ceil(width / film)};
    }
    _textureObj->rectTransform().SetSize(size);
    // Scales those units to the parent's height: a parent 768 high gives 0.5.
    if (auto* room = _textureObj->object().parent()->Get<RectTransform>())
        _textureObj->transform().SetLocalScale(Vector3(room->size().y / pictureHeight));
}

void StreamedVideoLoader::PauseVideo()
{
    _videoPlayer->Pause();
}

void StreamedVideoLoader::ResumeVideo()
{
    _videoPlayer->Play();
}

void StreamedVideoLoader::StopVideo()
{
    _videoPlayer->Stop();
}

void StreamedVideoLoader::ReleaseVideo()
{
    // The routine must not wake again and use the texture that is freed below.
    _playing.Stop();
    ToggleRendering(true);
    _videoPlayer->SetClip(nullptr);
    _textureObj->object().SetActive(false);
    // Without a target texture the picture still has its own, and `_still` may never have been
    // read.
    if (!_targetTexture)
        return;
    // The picture lets go of the texture before it is destroyed.
    _textureObj->SetTexture(_still);
    _targetTexture.reset();
}

void StreamedVideoLoader::FadeVideoRenderer()
{
    _fade = Tween::Fade(*_textureObj, 0, 0.5f);
}

/// How many films the world rests for: one may begin before the last has gone.
static PerRun<int> blocking;

void StreamedVideoLoader::ToggleRendering(bool render)
{
    if (_isBlockingRendering != render)
        return;
    _isBlockingRendering = !render;
    // Each loader counts once, thanks to the check above. If A blocks (1) and B too (2), A's
    // release (1) changes nothing, and only B's (0) brings the world back.
    if (render ? --*blocking > 0 : ++*blocking > 1)
        return;
    if (render) {
        CullingSystem::ReenableCulling();
        CameraUtils::ResetCulling("StreamedVideoLoader");
        GameplayRootObject::EnableAll();
    } else {
        CullingSystem::CullEverythingAndDisableCulling();
        CameraUtils::SetCulling("StreamedVideoLoader", LayerMask{0});
        GameplayRootObject::DisableAll();
    }
}
