#pragma once

#include "engine/object/Component.h"
#include "engine/tween/TweenSlot.h"
#include "tunes/Tune.h"

class Canvas;
class Image;
class Label;
class Renderer;
class Sprite;

/// Floats over what music moves and shows what it wants: the instrument, the level of inspiration, and how far it is.
/// Decides nothing itself.
class TuneReactorIndicatorWheel : public Component {
public:
    /// A ring that fills with the progress.
    struct Countdown {
        Ref<Image> _countdown;
        Vector2 _minMaxFill{0, 1}; // the fill amounts at progress 0 and 1

        void SetFill(float progress);
    };

    /// Grows or shrinks when animated.
    void SetVisible(bool visible, bool animate);
    /// 0 to 1. On the way, the rings stand in place of the level.
    void SetProgress(float progress);
    /// Counted from 0; shown from 1.
    void SetRequiredLevel(int requiredLevel);
    /// Tells the player's own level.
    void UpdateLevelBg(int level);
    void SetInstrumentIcon(InstrumentType instrument);

    /// For the drum.
    void ShowBeat(bool show);
    void SetBeatIndicatorScale(float scale);

    /// Marks what ends in a rhythm game.
    void ShowMinigameBg(bool show);

    /// True without a renderer to ask.
    bool IsVisibleInFrustum() const;

    /// Shakes the level, and tells the game that the player's is too low. One that still shakes goes on, and nothing
    /// is told, unless `force`.
    void LowLevelAnim(Delegate<> endCallback = {}, bool force = false);

    void OnCreate() override;
    void OnDisable() override;

private:
    friend struct Description<TuneReactorIndicatorWheel>;

    void Show(bool animate);
    void Hide(bool animate);
    void ToggleProgressGraphics(bool active);
    void StopShaking();

    Ref<Canvas> _canvas;
    std::vector<Countdown> _progressBars;
    Ref<Image> _progressBg;          // behind the rings
    Ref<SceneObject> _beatIndicator; // scaled by the beat
    Ref<SceneObject> _drumCircle;    // what shows the beat
    Ref<Image> _minigameBg;
    Ref<Image> _levelObject;
    Ref<Image> _levelFill;
    Ref<Label> _levelLabel;
    Color _validColor{0.5f, 0.75f, 0.4f}; // the player's level is enough
    Color _invalidColor{0.8f, 0.35f, 0.3f};
    Ref<Image> _instrumentIcon;
    Ref<Sprite> _harmonicaIcon;
    Ref<Sprite> _fluteIcon;
    Ref<Sprite> _drumIcon;
    Ref<Renderer> _frustumCullingRenderer;

    TweenSlot _lowLevelTween;
    TweenSlot _scaleTween;
    int _requiredLevel = -1;
};
