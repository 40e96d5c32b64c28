/*
 * Runs a cutscene through playing, pausing and completing, and leaves what is shown to the
 * Internal methods. The storyboard is one such kind: a timer in OnUpdate moves it through its
 * frames, and after the last it calls Complete itself. Pausing stops that timer without resetting
 * it.
 */
#include "cutscenes/FullscreenCutscene.h"

#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Sprite.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"
#include "engine/text/Label.h"
#include "platform/PlatformManager.h"

#include <algorithm>

COMPONENT(FullscreenCutscene)
    .field("earlyComplete", &FullscreenCutscene::_earlyComplete)
    .call("Continue", &FullscreenCutscene::Continue)
    .call("PauseForInput", &FullscreenCutscene::PauseForInput)
    .call("PauseForLogin", &FullscreenCutscene::PauseForLogin)
    .call("PauseForHold", &FullscreenCutscene::PauseForHold)
    .call("Complete", &FullscreenCutscene::Complete);
RECORD(FullscreenCutsceneStoryboard::FrameData)
    .field("text", &FullscreenCutsceneStoryboard::FrameData::text)
    .field("sprite", &FullscreenCutsceneStoryboard::FrameData::sprite)
    .field("frameTime", &FullscreenCutsceneStoryboard::FrameData::frameTime)
    .field("scenery", &FullscreenCutsceneStoryboard::FrameData::scenery);
COMPONENT(FullscreenCutsceneStoryboard)
    .base<FullscreenCutscene>()
    .field("frames", &FullscreenCutsceneStoryboard::_frames)
    .needs("image", &FullscreenCutsceneStoryboard::_image)
    .field("text", &FullscreenCutsceneStoryboard::_text);

void FullscreenCutscene::Play()
{
    _isPaused = false;
    _isPlaying = true;
    InternalPlay();
}

void FullscreenCutscene::Continue()
{
    if (!_isPaused || _isPausedForHold)
        return;
    // Not signed in, it only starts an attempt and stays paused, so Continue has to be called
    // again afterwards.
    if (_isPausedForLogin && !PlatformManager::IsSignedIn()) {
        PlatformManager::AttempToLogin();
        return;
    }
    _isPausedForLogin = false;
    InternalContinue();
    _isPaused = false;
}

void FullscreenCutscene::PauseForInput()
{
    Log::Info("PauseForInput");
    _isPaused = true;
    InternalPause();
    OnPausedForInput();
}

void FullscreenCutscene::PauseForLogin()
{
    // Set before the pause, so that whatever OnPausedForInput sets off already finds it.
    _isPausedForLogin = true;
    PauseForInput();
}

void FullscreenCutscene::Complete()
{
    // The flag falls before the call, so a second Complete doesn't announce the end again.
    // InternalStop runs either way.
    if (std::exchange(_isPlaying, false))
        OnComplete();
    InternalStop();
}

// ---- Pictures ----

void FullscreenCutsceneStoryboard::InternalPlay()
{
    _timer = 0;
    _step = 0;
    ShowFrame();
}

void FullscreenCutsceneStoryboard::ShowFrame()
{
    if (_step >= _frames.size())
        return;
    const FrameData& frame = _frames[_step];
    _image->SetSprite(frame.sprite);
    if (_text)
        _text->SetText(frame.text);
    // Compares the objects, not the frames, so scenery that several frames share stays on. A frame
    // without any switches all of it off.
    for (const FrameData& each : _frames)
        if (each.scenery)
            each.scenery->SetActive(each.scenery == frame.scenery);
    if (frame.scenery && frame.sprite) {
        // The smaller ratio keeps the proportions and fits both sides: an image of 1600 by 900 and
        // a sprite of 800 by 600 give 2 and 1.5, so 1.5.
        Vector2 fit = _image->rectTransform().size() / frame.sprite->size();
        frame.scenery->transform().SetLocalScale(Vector3(std::min(fit.x, fit.y)));
    }
}

void FullscreenCutsceneStoryboard::OnUpdate()
{
    if (!isPlaying() || isPaused())
        return;
    _timer += Time::delta();
    if (_step < _frames.size() && _timer < _frames[_step].frameTime)
        return;
    // Time beyond the frame's end is dropped, and one update moves on by one frame at most.
    // Without any frames, the first update completes.
    _timer = 0;
    ++_step;
    if (_step < _frames.size())
        ShowFrame();
    else
        Complete();
}
