/*
 * Runs the rhythm game from opening to closing and turns what RhythmGame reports into dots, sounds
 * and effects. Input from the controls and the screen buttons is queued by PressDot; OnUpdate
 * hands the queue to Step, acts on the happenings in their order, then places the notes still on
 * the ring. StartGame opens the ring before it starts the music, and the rules start once that
 * sounds. Win and OnStop both lead to Close, whose tween calls EndGame to clear up and send
 * NEndMinigame.
 */
#include "tunes/minigame/MusicMinigame.h"

#include "audio/SoundHandler.h"
#include "audio/SoundNames.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/TuneMessages.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/input/InputAction.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "input/prompts/ControllerDisplayChooser.h"
#include "presentation/ShineRays.h"
#include "tunes/minigame/MinigameBeatsAndDots.h"
#include "tunes/minigame/MusicDotSpinner.h"
#include "tunes/minigame/MusicMinigameSettings.h"

#include <algorithm>

COMPONENT(MusicMinigame)
    .needs("circleTarget", &MusicMinigame::_circleTarget)
    .needs("musicDotTemplate", &MusicMinigame::_musicDotTemplate)
    .needs("dotEndArea", &MusicMinigame::_dotEndArea)
    .needs("shineRays", &MusicMinigame::_shineRays)
    .needs("settings", &MusicMinigame::_settings)
    .needs("winParticles", &MusicMinigame::_winParticles)
    .needs("longNoteParticles", &MusicMinigame::_longNoteParticles)
    .needs("beatVisualizer", &MusicMinigame::_beatVisualizer)
    .field("color1", &MusicMinigame::_color1)
    .field("color2", &MusicMinigame::_color2)
    .field("color3", &MusicMinigame::_color3)
    .needs("ctrlIcon1", &MusicMinigame::_ctrlIcon1)
    .needs("ctrlIcon2", &MusicMinigame::_ctrlIcon2)
    .needs("ctrlIcon3", &MusicMinigame::_ctrlIcon3)
    .needs("progress", &MusicMinigame::_progress)
    .needs("progressBg", &MusicMinigame::_progressBg)
    .needs("checkbox", &MusicMinigame::_checkbox)
    .needs("dash", &MusicMinigame::_dash)
    .needs("shortHint", &MusicMinigame::_shortHint)
    .needs("longHint", &MusicMinigame::_longHint);

static constexpr float scaleTime = 0.6f;
static constexpr float overshoot = 3;
static constexpr float maxLongDotScale = 0.7f;
static constexpr float heldDotScale = 1.2f;
static constexpr float heldTailScale = 0.5f;
static constexpr int tailDots = 90; // made beforehand

static double MusicClock()
{
    return double(SoundHandler::GetDspClock()) / SoundHandler::GetSampleRate();
}

// ---- Opening and closing ----

void MusicMinigame::OnCreate()
{
    _dotEndArea->SetColor({1, 1, 1, 0});
    _winParticles->SetActive(false);
    _longNoteParticles->SetActive(false);
    _beatVisualizer->object().SetActive(false);
    transform().SetLocalScale(Vector3(0));

    _controls = Assets::Load<InputActions>("input/Rhythm Game.controls");
    // Going down and coming up share one handler; OnDotInput takes every phase but Performed as
    // letting go.
    auto hear = [this](const char* name, void (MusicMinigame::*input)(const ActionEvent&)) {
        if (InputAction* action = _controls ? _controls->FindAction(name) : nullptr) {
            action->performed.Add(this, input);
            action->canceled.Add(this, input);
        }
    };
    hear("Dot 1", &MusicMinigame::OnDot1Input);
    hear("Dot 2", &MusicMinigame::OnDot2Input);
    hear("Dot 3", &MusicMinigame::OnDot3Input);
}

void MusicMinigame::StartGame(MinigameBeatsAndDots* beatsAndDots)
{
    // _beatsAndDots stays set until EndGame, so a second start is ignored even while the ring is
    // closing.
    if (_beatsAndDots || !beatsAndDots)
        return;
    _beatsAndDots = beatsAndDots;
    _game.emplace(*beatsAndDots);
    BuildProgress();
    ShowHint();
    _dots.emplace(_circleTarget->object(), *_musicDotTemplate,
                  tailDots + int(beatsAndDots->beatsPerBar()) + 4);
    // Added before Fill, so that the dots made there already find their way back to the pool.
    _dots->OnInstantiated.Add(this, [this](MusicDotSpinner& dot) {
        dot.onGone.Add(this, [this](MusicDotSpinner& gone) { _dots->Despawn(gone); });
    });
    _dots->Fill();

    _whileOpen.To<CStopMinigame, &MusicMinigame::OnStop>(this);
    _whileOpen.To<NControllerUpdate, &MusicMinigame::OnControllerUpdate>(this);
    if (_controls)
        _controls->Enable();
    _quietener = SoundHandler::SetSoundParamAndPlay(SoundNamesSnapshot::snapshot_musicDuckMiniGame, {});
    Tween::KillAll(transform());
    Tween::Scale(transform(), 1, scaleTime).SetEase(Ease::OutBack, overshoot).OnComplete(this, [this] {
        _shineRays->Init();
        Start(PlayMusic());
    });
}

// Waits, frame by frame, until the loop really sounds, because the clock read then is what the
// beats are counted from. With a sound that is not valid the wait ends at once, and the notes run
// on the clock alone.
Routine MusicMinigame::PlayMusic()
{
    _bgSoundHolder = SoundHandler::PlaySound(_beatsAndDots->sndBackgroundLoop(), false);
    while (_bgSoundHolder.isValid() && !_bgSoundHolder.isPlaying())
        co_await NextFrame{};
    _game->Start(MusicClock());
}

void MusicMinigame::StopMusic()
{
    SoundHandler::StopSound(_bgSoundHolder, false);
    SoundHandler::StopSound(_longToneHolder, false);
}

void MusicMinigame::OnStop()
{
    // A PlayMusic that is still waiting would go on to use _game after its reset, and Win's
    // delayed call would still celebrate.
    StopRoutines();
    Tween::KillAll(this);
    StopMusic();
    HideNotes();
    _game.reset();
    Close(0);
}

void MusicMinigame::Win()
{
    _beatsAndDots->SetPuzzleComplete(true); // whatever happens from now on
    StopMusic();
    // The last phrase is reported as Won and not as PhraseSolved, so its box is ticked here.
    CheckProgressMarkers();
    _shortHint->SetActive(false);
    _longHint->SetActive(false);
    Tween::Call(this, 1, [this] {
        SoundHandler::PlaySoundOneShot(_settings->sndComplete());
        _winParticles->SetActive(true);
    });
    Close(2);
}

// Ends whatever tween still runs on the ring first: the opening would start the music when done,
// and an earlier closing would call EndGame as well. After a win the ring waits 2 seconds and
// shrinks for 0.6, so EndGame comes after 2.6.
void MusicMinigame::Close(float delay)
{
    Tween::KillAll(transform());
    Tween::Scale(transform(), 0, scaleTime)
        .SetDelay(delay)
        .SetEase(Ease::InBack, overshoot)
        .OnComplete(this, &MusicMinigame::EndGame);
}

void MusicMinigame::EndGame()
{
    _winParticles->SetActive(false);
    _whileOpen.End();
    if (_controls)
        _controls->Disable();
    _quietener.Stop();
    _dots->Destroy();
    _notes.clear();
    _presses.clear();
    _isDown = {};
    _game.reset();
    _beatsAndDots = nullptr;
    // Sent last, when _beatsAndDots is empty again, so that a listener can call StartGame from
    // here.
    Messenger::Dispatch(NEndMinigame{.gameClass = this});
}

void MusicMinigame::OnDestroy()
{
    StopMusic();
    _quietener.Stop();
}

// ---- The player ----

void MusicMinigame::OnDotInput(int button, const ActionEvent& event)
{
    PressDot(button, event.phase == InputPhase::Performed);
}

// The state is kept even without a running game, as the buttons on the screen show it, but only
// what happens while the game plays is queued. Step answers it later, in the order it came.
void MusicMinigame::PressDot(int button, bool isDown)
{
    _isDown[size_t(button - 1)] = isDown;
    if (_game && _game->isPlaying())
        _presses.push_back({button, isDown});
}

bool MusicMinigame::IsDue(int button) const
{
    if (!_game)
        return false;
    const std::vector<RhythmGame::Dot>& dots = _game->dots();
    return std::any_of(dots.begin(), dots.end(), [&](const RhythmGame::Dot& dot) {
        return dot.note->dotNumber == button && (_game->IsInReach(dot) || _game->IsHeld(dot));
    });
}

// ---- Playing ----

void MusicMinigame::OnUpdate()
{
    if (!_game || !_game->isPlaying())
        return;
    for (const RhythmGame::Happening& what :
         _game->Step(Time::delta(), MusicClock(), std::exchange(_presses, {})))
        Happened(what);
    // Comes after the happenings, so a new note is placed in the frame it appears, and one that
    // was just hit is left to its bounce.
    for (const Note& note : _notes)
        for (const RhythmGame::Dot& dot : _game->dots())
            if (dot.id == note.id)
                PlaceNote(note, dot);
}

void MusicMinigame::Happened(const RhythmGame::Happening& what)
{
    using Event = RhythmGame::Event;
    // Ids start at 1, so happenings without a dot, which carry 0, find nothing here; their cases
    // must not touch the note.
    auto note =
        std::find_if(_notes.begin(), _notes.end(), [&](const Note& each) { return each.id == what.dot; });
    switch (what.event) {
    case Event::Beat:
        FlashBeat();
        break;
    case Event::Appeared:
        // A step adds at most one dot, as its last act, so the newest is the one meant.
        AddNote(_game->dots().back());
        break;
    case Event::Hit:
        SoundHandler::PlaySoundOneShot(note->part->sound);
        Hit(*note);
        _notes.erase(note);
        break;
    case Event::HoldStarted:
        _longToneHolder =
            SoundHandler::PlaySound(SoundHandler::GetAudioPathFromName(note->part->sound), false);
        _longNoteParticles->SetActive(true);
        note->head->TintBg(true);
        break;
    case Event::HoldEnded:
        SoundHandler::PlaySoundOneShot(_settings->sndPop());
        EndHold(*note);
        Hit(*note);
        _notes.erase(note);
        break;
    case Event::HoldFailed:
        // No failure sound here: the rules report Wrong right after this.
        EndHold(*note);
        note->head->StopAndHide(true);
        _notes.erase(note);
        break;
    case Event::Wrong:
        Fail();
        break;
    case Event::Missed:
        // No Wrong follows a dot that went by, so the failure is shown here. The rules stand still
        // until PlayMusic starts them again with the music, and presses in between are not queued.
        Fail();
        HideNotes();
        StopMusic();
        Start(PlayMusic());
        break;
    case Event::PhraseSolved:
        CheckProgressMarkers();
        ShowHint();
        break;
    case Event::Won:
        Win();
        break;
    }
}

void MusicMinigame::Hit(const Note& note)
{
    _shineRays->Shine();
    note.head->BounceFadeOut(_dotEndArea->transform().position());
}

void MusicMinigame::EndHold(const Note& note)
{
    SoundHandler::StopSound(_longToneHolder, false);
    _longNoteParticles->SetActive(false);
    for (const Ref<MusicDotSpinner>& dot : note.tail)
        dot->StopAndHide(true);
}

void MusicMinigame::Fail()
{
    SoundHandler::PlaySoundOneShot(_settings->sndFail());
    // A second failure restarts the flash: with failures at 0 and 0.3 seconds it goes out at 0.8,
    // not at 0.5.
    Tween::KillAll(_dotEndArea.get());
    _dotEndArea->SetColor({1, 1, 1, 0.35f});
    Tween::Call(_dotEndArea.get(), 0.5f, [this] { _dotEndArea->SetColor({1, 1, 1, 0}); });
}

void MusicMinigame::FlashBeat()
{
    Tween::KillAll(_beatVisualizer.get());
    _beatVisualizer->object().SetActive(true);
    _beatVisualizer->SetAlpha(1);
    Tween::Fade(*_beatVisualizer, 0, 0.3f).SetEase(Ease::InQuart);
}

// ---- Notes on the ring ----

void MusicMinigame::AddNote(const RhythmGame::Dot& dot)
{
    int button = dot.note->dotNumber;
    Color color = button == 1 ? _color1 : button == 2 ? _color2 : _color3;

    Note note{dot.id, dot.note};
    for (int count = _game->TailOf(dot); count > 0; --count)
        note.tail.push_back(&NewDot(color, false));
    note.head = &NewDot(color, true); // in front of its tail
    ShowIcon(note);
    _notes.push_back(std::move(note));
}

/// As it looks on the device in hand.
void MusicMinigame::ShowIcon(const Note& note)
{
    int button = note.part->dotNumber;
    auto& icon = button == 1 ? _ctrlIcon1 : button == 2 ? _ctrlIcon2 : _ctrlIcon3;
    note.head->SetIcon(icon->ctrlPrefab());
}

void MusicMinigame::OnControllerUpdate()
{
    for (const Note& note : _notes)
        ShowIcon(note);
}

MusicDotSpinner& MusicMinigame::NewDot(Color color, bool isHead)
{
    MusicDotSpinner& dot = _dots->Spawn();
    dot.Init(color, isHead);
    return dot;
}

/// A held note stays at the top, and its tail runs into it.
void MusicMinigame::PlaceNote(const Note& note, const RhythmGame::Dot& dot)
{
    float radius = _circleTarget->size().x / 2;
    auto place = [radius](MusicDotSpinner& spinner, float angle, float scale) {
        // 0 degrees is the top, since sine 0 and cosine 1 give (0, radius); 90 gives (radius, 0),
        // on the right, so angles run clockwise.
        angle = glm::radians(angle);
        spinner.Place(Vector2(std::sin(angle), std::cos(angle)) * radius, scale);
    };
    bool isHeld = _game->IsHeld(dot);
    float angle = _game->AngleOf(dot);
    place(*note.head, isHeld ? std::min(angle, 360.0f) : angle, isHeld ? heldDotScale : _game->SizeAt(angle));
    // Starts from the head's uncapped angle, so the tail keeps moving while a held head stands.
    // With that angle at 370 the dots at 366 and 362 are past the top and get size 0, while the
    // one at 358 is still shown.
    for (const Ref<MusicDotSpinner>& each : note.tail) {
        angle -= RhythmGame::tailSpace;
        float size = isHeld ? heldTailScale : std::min(_game->SizeAt(angle), maxLongDotScale);
        place(*each, angle, isHeld && angle > 360 ? 0 : size);
    }
}

void MusicMinigame::HideNotes()
{
    // A copy, because each call sends its dot back to the pool at once and so changes the list.
    // Dots that were hit and are still fading go too.
    for (const Ref<MusicDotSpinner>& dot : std::vector(_dots->actives()))
        dot->StopAndHide(false);
    _longNoteParticles->SetActive(false);
    _notes.clear();
}

// ---- The phrases ----

void MusicMinigame::BuildProgress()
{
    for (SceneObject* each : std::vector(_progress->children()))
        if (each != _progressBg)
            DestroyNow(each);
    // The count also sets the width of the background, rounded up to a tenth: 4 phrases give
    // ceil(13.3) / 10 = 1.4.
    size_t phrases = _beatsAndDots->musicPartList().size();
    _progress->SetActive(phrases > 1);
    for (size_t i = 0; i < phrases; ++i) {
        if (i > 0)
            Clone(*_dash, _progress.get());
        Clone(*_checkbox, _progress.get()).children().front()->SetActive(false);
    }
    // It was drawn for three.
    _progressBg->transform().SetLocalScale({std::ceil(float(phrases) * 10 / 3) / 10, 1, 1});
}

// Ticks the first box that has no tick yet, so it must be called just once for each solved phrase.
// The background, and whatever has no children of its own, is passed over.
void MusicMinigame::CheckProgressMarkers()
{
    for (SceneObject* each : _progress->children())
        if (each != _progressBg && !each->children().empty() && !each->children().front()->activeSelf())
            return each->children().front()->SetActive(true);
}

void MusicMinigame::ShowHint()
{
    const std::vector<MusicPart>& notes = _game->notes();
    bool isLong =
        std::any_of(notes.begin(), notes.end(), [](const MusicPart& note) { return note.noteLength > 0; });
    _shortHint->SetActive(!isLong);
    _longHint->SetActive(isLong);
}
