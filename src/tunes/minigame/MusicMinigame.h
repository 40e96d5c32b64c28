#pragma once

#include "core/utils/ObjectPool.h"
#include "engine/audio/Sound.h"
#include "engine/event/Listening.h"
#include "tunes/minigame/RhythmGame.h"

#include <array>
#include <optional>

class CanvasGroup;
class ControllerDisplayChooser;
class Image;
class InputActions;
class MinigameBeatsAndDots;
class MusicDotSpinner;
class MusicMinigameSettings;
class RectTransform;
class ShineRays;
struct ActionEvent;

/// Shows the rhythm game on its ring, lets it sound, and brings it what the player does. It sends `NEndMinigame` when it
/// has closed, whether he has won or `CStopMinigame` has ended it.
class MusicMinigame : public Component {
public:
    void StartGame(MinigameBeatsAndDots* beatsAndDots);

    void OnDot1Input(const ActionEvent& event) { OnDotInput(1, event); }
    void OnDot2Input(const ActionEvent& event) { OnDotInput(2, event); }
    void OnDot3Input(const ActionEvent& event) { OnDotInput(3, event); }
    /// A button, 1 to 3, went down or came up, on whatever device.
    void PressDot(int button, bool isDown);

    bool IsDown(int button) const { return _isDown[size_t(button - 1)]; }
    /// Now is the time to press it.
    bool IsDue(int button) const;

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    friend struct Description<MusicMinigame>;

    /// A note on the ring.
    struct Note {
        int id;
        const MusicPart* part;
        Ref<MusicDotSpinner> head;
        std::vector<Ref<MusicDotSpinner>> tail;
    };

    void OnDotInput(int button, const ActionEvent& event);
    void OnControllerUpdate();
    void OnStop();

    Routine PlayMusic();
    void StopMusic();
    void Win();
    void Close(float delay);
    void EndGame();

    void Happened(const RhythmGame::Happening& what);
    void Hit(const Note& note);
    void EndHold(const Note& note);
    void Fail();
    void FlashBeat();

    void AddNote(const RhythmGame::Dot& dot);
    void ShowIcon(const Note& note);
    void PlaceNote(const Note& note, const RhythmGame::Dot& dot);
    void HideNotes();
    MusicDotSpinner& NewDot(Color color, bool isHead);

    void BuildProgress();
    void CheckProgressMarkers();
    void ShowHint();

    Ref<RectTransform> _circleTarget;
    Ref<MusicDotSpinner> _musicDotTemplate;
    Ref<Image> _dotEndArea; // where hit dots bounce; it flashes on a failure
    Ref<ShineRays> _shineRays;
    Ref<MusicMinigameSettings> _settings;
    Ref<SceneObject> _winParticles;
    Ref<SceneObject> _longNoteParticles;
    Ref<CanvasGroup> _beatVisualizer;
    Color _color1, _color2, _color3;
    Ref<ControllerDisplayChooser> _ctrlIcon1, _ctrlIcon2, _ctrlIcon3;
    Ref<SceneObject> _progress; // a box for each phrase, with dashes between
    Ref<SceneObject> _progressBg;
    Ref<SceneObject> _checkbox; // its first child is the tick
    Ref<SceneObject> _dash;
    Ref<SceneObject> _shortHint; // tells how to play the phrase
    Ref<SceneObject> _longHint;  // the same for one with long notes

    Ref<InputActions> _controls;
    Ref<MinigameBeatsAndDots> _beatsAndDots;
    std::optional<RhythmGame> _game; // from its start until it has closed
    std::vector<RhythmGame::Press> _presses;
    std::array<bool, 3> _isDown{};

    std::vector<Note> _notes;
    std::optional<ObjectPool<MusicDotSpinner>> _dots; // while it is open
    Sound _bgSoundHolder;
    Sound _longToneHolder;
    Sound _quietener; // other music steps back for it
    Listening _whileOpen;
};
