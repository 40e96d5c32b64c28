#pragma once

#include "engine/event/Listening.h"
#include "ui/panels/RootPanel.h"

class ITuneEffect;
class ITuneEmitter;
class MinigameBeatsAndDots;
class MusicMinigame;
enum class MinigameToPlay : int;
struct NEndMinigame;
struct NTriggerMinigameUI;

/// The screen of the rhythm game. It opens when an effect of music wants the player to earn its completion, and tells
/// the effect how that went.
class MinigamePanel : public RootPanel {
public:
    bool coversHud() const override { return true; }
    bool blocksMenus() const override { return true; }

    void Initialise() override;

    /// Not without a song, nor with one that has been won already, where once is enough.
    bool CanStartMusicGame() const;
    void PlayMiniGame();
    /// For designers to call: opens with a song that nothing depends on.
    void PlaySong(Ref<MinigameBeatsAndDots> song);

protected:
    void OnShowComplete() override;
    void OnHideStart() override;

private:
    friend struct Description<MinigamePanel>;

    void OnTriggerMinigame(NTriggerMinigameUI& message);
    void OnCancelHold();
    void OnEndMinigame(NEndMinigame& message);

    Ref<MusicMinigame> _musicGame;
    Ref<StandardButton> _btnLeave; // for mouse and fingers
    Ref<SceneObject> _holdHint;    // tells the others how to leave

    // What was asked for last.
    MinigameToPlay _minigameToPlay{};
    Ref<MinigameBeatsAndDots> _beatsAndDots;
    bool _completeOnceOnly = false;
    Ref<ITuneEmitter> _tuneEmitterSource;
    Ref<ITuneEffect> _tuneEffect;
    Listening _whileShown;
};
