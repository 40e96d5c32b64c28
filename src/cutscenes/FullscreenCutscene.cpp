#include "cutscenes/FullscreenCutscene.h"

#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/run/Time.h"

COMPONENT(FullscreenCutscene).field("earlyComplete", &FullscreenCutscene::_earlyComplete);
RECORD(FullscreenCutsceneStoryboard::FrameData)
    .field("sprite", &FullscreenCutsceneStoryboard::FrameData::sprite)
    .field("frameTime", &FullscreenCutsceneStoryboard::FrameData::frameTime);
COMPONENT(FullscreenCutsceneStoryboard)
    .base<FullscreenCutscene>()
    .field("frames", &FullscreenCutsceneStoryboard::_frames)
    .needs("image", &FullscreenCutsceneStoryboard::_image);

void FullscreenCutscene::Play()
{
    _isPlaying = true;
    InternalPlay();
}

void FullscreenCutscene::Complete()
{
    if (std::exchange(_isPlaying, false))
        OnComplete();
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
    if (_step < _frames.size())
        _image->SetSprite(_frames[_step].sprite);
}

void FullscreenCutsceneStoryboard::OnUpdate()
{
    if (!isPlaying())
        return;
    _timer += Time::delta();
    if (_step < _frames.size() && _timer < _frames[_step].frameTime)
        return;
    _timer = 0;
    ++_step;
    if (_step < _frames.size())
        ShowFrame();
    else
        Complete();
}
