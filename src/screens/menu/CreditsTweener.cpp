/*
 * Runs the whole credits as one routine: music, a short pause, the scroll with its pictures, then
 * the wait for a button and the way back. The scroll tween only changes _share, and OnLateUpdate
 * turns that into a height between the two markers. ShowIllustrations watches the same tween to
 * time the pictures, and returns when it stops playing. All fades go through _fadeTween, so a
 * picture can wait until the one before has gone.
 */
#include "audio/MusicManager.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/run/RoutineSlot.h"
#include "engine/tween/TweenSlot.h"
#include "input/InputManager.h"
#include "levels/LevelManager.h"
#include "screens/menu/CreditsController.h"

static constexpr const char* endingMusic = "event:/Music/Ending-1-Brimhollow";

/// Rolls the credits past their camera, with pictures that fade into each other beside them. At the end any button leads
/// back to the main menu.
struct CreditsTweener : Component {
    void OnCreate() override
    {
        // Presses are only noted here; Roll decides when they matter.
        InputManager::instance()->anyButton().performed.Add(
            this, [this](const ActionEvent&) { _anyButtonPressed = true; });
        _creditsPanel->SetActive(false);
    }

    void OnStart() override { Start(Roll()); }

    Routine Roll()
    {
        // Music that is already playing goes on through the credits.
        if (MusicManager::CurrentEvent().empty())
            MusicManager::PlayMusic(endingMusic);
        // Must be transparent at first, since ChangeIllustration takes an alpha of 1 to mean that
        // a picture is showing.
        _illustrationHolder->SetColor({1, 1, 1, 0});
        _illustrationHolder->SetSprite(nullptr);
        co_await Seconds{0.6f};
        _creditsPanel->SetActive(true);
        co_await Seconds{0.4f};

        Tween scroll =
            Tween::Value(this, &CreditsTweener::_share, 1.0f, _tweenDuration).SetEase(_animCurve);
        co_await ShowIllustrations(scroll);

        // Passes at once if a button was pressed after the last picture began to fade, even while
        // the roll was still moving.
        co_await Until{[this] { return _anyButtonPressed; }};
        MusicManager::StopCurrentMusic();
        co_await NextFrame{};
        LevelManager::instance()->UnloadForSplashReturn();
        Scenes::Unload(Scenes::Named(CreditsController::CREDITS_SCENE));
    }

    /// The markers move when the window changes its size.
    void OnLateUpdate() override
    {
        Vector3 place = transform().position();
        // Share 0 puts the roll at the start marker, where it stays during the pause before the
        // scroll.
        place.y = Math::Lerp(HeightOf(*_startMarker), HeightOf(*_endMarker), _share);
        transform().SetPosition(place);
    }

    /// The markers stand half a picture lower than the roll.
    float HeightOf(const SceneObject& marker) const
    {
        return marker.transform().position().y + _cam->orthographicSize;
    }

    // ---- The pictures ----

    /// Where in the scroll a picture begins.
    float TimeOf(size_t index) const
    {
        // One share more than there are pictures, which gives the last one double time and avoids
        // dividing by zero. Four pictures between 0.01 and 0.7 begin at 0.01, 0.148, 0.286 and
        // 0.424, and the last stays until 0.7.
        float share = float(index) / float(_illustrations.size() + 1);
        return _firstIllustrationTime + share * (_lastIllustrationTime - _firstIllustrationTime);
    }

    Routine ShowIllustrations(Tween scroll)
    {
        size_t next = 0;
        bool didEndFade = false;
        for (; scroll.playing(); co_await NextFrame{}) {
            float progress = scroll.elapsedShare();
            if (next < _illustrations.size()) {
                // Takes at most one picture a frame, and moves on to the next as it does so.
                if (progress > TimeOf(next))
                    _changeIllustrationRoutine.Start(this, ChangeIllustration(_illustrations[next++]));
            } else if (progress > _lastIllustrationTime && !didEndFade) {
                // The fade out must start only once, though this branch is reached on every later
                // frame.
                didEndFade = true;
                // Forgets earlier presses, so that an impatient one during the pictures doesn't
                // end the credits.
                _anyButtonPressed = false; // from here on a press counts
                FadeIllustration(0);
            }
        }
    }

    Routine ChangeIllustration(Ref<Sprite> illustration)
    {
        // Waits for a running fade, fades out a picture that is fully there, and only then swaps
        // the sprite, so the change is never seen. The first picture finds alpha 0 and skips the
        // fade out.
        co_await Until{[this] { return !_fadeTween; }};
        if (_illustrationHolder->color().a == 1) {
            FadeIllustration(0);
            co_await Until{[this] { return !_fadeTween; }};
        }
        _illustrationHolder->SetSprite(illustration);
        FadeIllustration(1);
    }

    void FadeIllustration(float alpha)
    {
        // By default 15 / 30, half a second, so a change of pictures takes about one second.
        _fadeTween = Tween::Fade(*_illustrationHolder, alpha, _tweenDuration / _fadeDivideTime);
    }

    Ref<SceneObject> _startMarker; // the roll goes from here to there
    Ref<SceneObject> _endMarker;
    float _tweenDuration = 15;
    Curve _animCurve;
    Ref<SceneObject> _creditsPanel;
    Ref<Camera> _cam;

    Ref<Image> _illustrationHolder;
    std::vector<Ref<Sprite>> _illustrations;
    float _firstIllustrationTime = 0.01f; // shares of the scroll
    float _lastIllustrationTime = 0.7f;
    float _fadeDivideTime = 30; // so many fades are as long as the scroll

    float _share = 0; // of the way from start to end
    bool _anyButtonPressed = false;
    TweenSlot _fadeTween;
    RoutineSlot _changeIllustrationRoutine;
};

COMPONENT(CreditsTweener)
    .needs("startMarker", &CreditsTweener::_startMarker)
    .needs("endMarker", &CreditsTweener::_endMarker)
    .field("tweenDuration", &CreditsTweener::_tweenDuration)
    .field("animCurve", &CreditsTweener::_animCurve)
    .needs("creditsPanel", &CreditsTweener::_creditsPanel)
    .needs("cam", &CreditsTweener::_cam)
    .needs("illustrationHolder", &CreditsTweener::_illustrationHolder)
    .field("illustrations", &CreditsTweener::_illustrations)
    .field("firstIllustrationTime", &CreditsTweener::_firstIllustrationTime)
    .field("lastIllustrationTime", &CreditsTweener::_lastIllustrationTime)
    .field("fadeDivideTime", &CreditsTweener::_fadeDivideTime);
