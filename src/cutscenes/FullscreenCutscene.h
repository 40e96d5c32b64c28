#pragma once

#include "engine/event/Event.h"
#include "engine/object/SceneObject.h"

class Image;
class Sprite;

/// On the template of a cutscene that fills the screen. The `CutscenePanel` plays it.
class FullscreenCutscene : public Component {
public:
    /// It is over, or was skipped.
    Event<> OnComplete;

    void Play();
    void Complete();

    bool isPlaying() const { return _isPlaying; }
    /// Those who wait for it go on as soon as it begins to vanish.
    bool earlyComplete() const { return _earlyComplete; }

protected:
    virtual void InternalPlay() {}

private:
    friend struct Description<FullscreenCutscene>;

    bool _earlyComplete = false;
    bool _isPlaying = false;
};

/// Shows one picture after the other.
class FullscreenCutsceneStoryboard : public FullscreenCutscene {
public:
    struct FrameData {
        Ref<Sprite> sprite;
        float frameTime = 3; // seconds
    };

    void OnStart() override { ShowFrame(); }
    void OnUpdate() override;

protected:
    void InternalPlay() override;

private:
    friend struct Description<FullscreenCutsceneStoryboard>;

    void ShowFrame();

    std::vector<FrameData> _frames;
    Ref<Image> _image;

    float _timer = 0;
    size_t _step = 0;
};
