#pragma once

#include "engine/event/Event.h"
#include "engine/object/SceneObject.h"

class Image;
class Label;
class Sprite;

/// On the template of a cutscene that fills the screen. The `CutscenePanel` plays it.
class FullscreenCutscene : public Component {
public:
    /// It waits for the player, who goes on with any button.
    Event<> OnPausedForInput;
    /// It is over, or was skipped; told once.
    Event<> OnComplete;

    void Play();
    /// Nothing unless it is paused, and may go on.
    void Continue();
    void PauseForInput();
    /// Until somebody is signed in.
    void PauseForLogin();
    /// Until the player holds the submit action.
    virtual void PauseForHold() {}
    virtual void Complete();

    bool isPlaying() const { return _isPlaying; }
    bool isPaused() const { return _isPaused; }
    bool isPausedForHold() const { return _isPausedForHold; }
    /// Those who wait for it go on as soon as it begins to vanish.
    bool earlyComplete() const { return _earlyComplete; }

    // What the panel asks of those with a film.
    /// It was made long before it is shown.
    virtual void HandleVideoPreloading() {}
    virtual bool ReadyToFadeToBlack() const { return true; }
    /// A click or a tap on the picture ends it.
    virtual bool CancelEnabled() const { return false; }
    /// A key or a gamepad needn't be pressed twice.
    virtual bool endsAtFirstPress() const { return false; }

protected:
    virtual void InternalPlay() {}
    virtual void InternalPause() {}
    virtual void InternalContinue() {}
    virtual void InternalStop() {}

    bool _isPaused = false;
    bool _isPausedForHold = false;

private:
    friend struct Description<FullscreenCutscene>;

    bool _earlyComplete = false;
    bool _isPausedForLogin = false;
    bool _isPlaying = false;
};

/// Shows one picture after the other.
class FullscreenCutsceneStoryboard : public FullscreenCutscene {
public:
    struct FrameData {
        std::string text;
        Ref<Sprite> sprite;
        float frameTime = 3;      // seconds
        Ref<SceneObject> scenery; // what moves on it, such as rain, in its pixels and from its middle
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
    Ref<Label> _text; // for the frames' own

    float _timer = 0;
    size_t _step = 0;
};
