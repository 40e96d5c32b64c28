/*
 * Judges presses against a ring that turns with the music, and collects happenings for Step to
 * return. Each step answers the presses first, then turns the ring, closes a finished round and,
 * at most once a beat, adds a dot. Nothing moves before Start, and after a missed dot or a win the
 * steps bring nothing more until it is called again.
 */
#include "tunes/minigame/RhythmGame.h"

#include "tunes/minigame/MinigameBeatsAndDots.h"

#include <algorithm>
#include <cmath>

// The reach is half the hit buffer in whole degrees: 40 gives 20, 45 gives 22. A song without
// phrases counts as solved, so its first step after Start reports Won.
RhythmGame::RhythmGame(const MinigameBeatsAndDots& song)
    : _song(song), _beatsPerBar(song.beatsPerBar()), _beatTime(60 / song.bpm()),
      _reach(float(song.hitBuffer() / 2)), _isSolved(song.musicPartList().empty())
{
}

void RhythmGame::Start(double clock)
{
    _isPlaying = true;
    _firstBeatAt = clock + _song.firstBeatOffset();
    _ring = -_song.firstBeatOffset() / _beatTime;
    _bar = int64_t(std::floor(_ring / _beatsPerBar));
    // With 4 beats to a bar this is -5, so beat -4 is the first that can be told, and a dot added
    // on it is at the top on beat 0.
    _beat = -int64_t(_beatsPerBar) - 1; // the first dots come in the bar before the first beat
}

std::vector<RhythmGame::Happening> RhythmGame::Step(float frameTime, double clock,
                                                    std::span<const Press> presses)
{
    if (!_isPlaying)
        return {};

    // The player answered what he saw, which is where the dots were after the last step.
    for (const Press& press : presses)
        press.isDown ? PressButton(press.button) : ReleaseButton(press.button);

    Turn(frameTime, clock);
    if (!_isSolved)
        EndRound();
    if (_isSolved && !_heldDot) {
        _isPlaying = false;
        Tell(Event::Won);
    } else if (_mayAddDot && !_isSolved) {
        // Waits until a dot due on this beat is out of reach, so that AddDot can take one past the
        // top as missed. At 90 degrees a beat and a reach of 20, the window runs from 20 to 42.5
        // degrees.
        float sinceBeat = DegreesOf(_ring - std::floor(_ring));
        if (sinceBeat >= _reach && sinceBeat < _reach + DegreesOf(0.25))
            AddDot();
    }
    return std::exchange(_happenings, {});
}

// ---- The ring ----

/// It turns evenly with the frames, and each bar of the music sets it right.
void RhythmGame::Turn(float frameTime, double clock)
{
    double music = (clock - _firstBeatAt) / _beatTime;
    _ring += frameTime / _beatTime;
    if (auto bar = int64_t(std::floor(music / _beatsPerBar)); bar != std::exchange(_bar, bar))
        _ring = music;
    if (auto beat = int64_t(std::floor(music)); beat > _beat) {
        _beat = beat;
        _mayAddDot = true;
        Tell(Event::Beat);
    }

    if (!_heldDot)
        return;
    const Dot& held =
        *std::find_if(_dots.begin(), _dots.end(), [this](const Dot& dot) { return IsHeld(dot); });
    // For a note of 2 beats in a bar of 4 it is too late past 360 + 180 + 4 = 544. With a reach of
    // 20 its tail has (180 - 20) / 4 = 40 dots, the last of which is at the top at 520.
    if (AngleOf(held) > 360 + int(DegreesOf(held.note->noteLength)) + tailSpace) {
        EndHold(Event::HoldFailed);
        Fail();
    }
}

float RhythmGame::DegreesOf(double beats) const
{
    return float(beats * 360 / _beatsPerBar);
}

float RhythmGame::AngleOf(const Dot& dot) const
{
    return 360 + DegreesOf(_ring - dot.beat);
}

float RhythmGame::SizeAt(float angle) const
{
    // With a reach of 20, an angle of 20 gives 0, 100 gives 0.5, and 180 or more gives 1.
    return std::clamp((angle - _reach) / (180 - _reach), 0.0f, 1.0f);
}

int RhythmGame::TailOf(const Dot& dot) const
{
    return dot.note->noteLength > 0 ? int((DegreesOf(dot.note->noteLength) - _reach) / tailSpace) : 0;
}

bool RhythmGame::IsInReach(const Dot& dot) const
{
    return std::abs(AngleOf(dot) - 360) < _reach;
}

// ---- The player ----

void RhythmGame::PressButton(int button)
{
    // The earliest dot past the bottom is the one answered; without one the press costs nothing. A
    // wrong press takes a hit away but leaves the dot on the ring.
    auto dot = std::find_if(_dots.begin(), _dots.end(),
                            [this](const Dot& dot) { return SizeAt(AngleOf(dot)) == 1; });
    if (dot == _dots.end())
        return;
    if (dot->note->dotNumber != button || !IsInReach(*dot)) {
        _hits = std::max(0, _hits - 1);
        return Fail();
    }
    _isLastHitRight = true;
    if (IsHeld(*dot)) // and was pressed by a second device
        return EndHold(Event::HoldEnded);

    _hits = std::min(_hits + 1, int(notes().size()));
    if (dot->note->noteLength > 0) {
        _heldDot = dot->id;
        return Tell(Event::HoldStarted, dot->id);
    }
    Tell(Event::Hit, dot->id);
    _dots.erase(dot);
}

/// Only letting go of a held note counts: the finger of the note before may still be on its way up.
void RhythmGame::ReleaseButton(int button)
{
    for (const Dot& dot : _dots)
        if (IsHeld(dot) && dot.note->dotNumber == button) {
            _isLastHitRight = true;
            return EndHold(Event::HoldEnded);
        }
}

void RhythmGame::EndHold(Event how)
{
    // _heldDot is cleared last, because both the report and IsHeld need it.
    Tell(how, _heldDot);
    std::erase_if(_dots, [this](const Dot& dot) { return IsHeld(dot); });
    _heldDot = 0;
}

void RhythmGame::Fail()
{
    _isLastHitRight = false;
    Tell(Event::Wrong);
}

// ---- The round ----

const std::vector<MusicPart>& RhythmGame::notes() const
{
    static const std::vector<MusicPart> none;
    const std::vector<MusicPartList>& phrases = _song.musicPartList();
    return phrases.empty() ? none : phrases[size_t(_phrase)].musicParts;
}

/// Whole bars, until the last dot has been at the top.
int RhythmGame::RoundLength() const
{
    // A last note on beat 3 in bars of 4 gives 4 + 4 = 8 beats, and its dot is at the top on beat
    // 7. The phrase must have a note.
    return int(_beatsPerBar + std::ceil((notes().back().beatNumber + 1) / _beatsPerBar) * _beatsPerBar);
}

void RhythmGame::EndRound()
{
    if (!_mayAddDot || _beatsPlayed < RoundLength())
        return;
    // In the last phrase the last answer must be right as well: a hold that ran too long clears
    // that flag without taking a hit away.
    if (_hits == int(notes().size())) {
        if (_phrase + 1 < int(_song.musicPartList().size())) {
            ++_phrase;
            Tell(Event::PhraseSolved);
        } else {
            _isSolved = _isLastHitRight;
        }
    }
    _beatsPlayed = _hits = 0;
    _isLastHitRight = false;
}

void RhythmGame::AddDot()
{
    _mayAddDot = false;
    if (!_heldDot && !_dots.empty() && AngleOf(_dots.front()) > 360)
        return StartOver();

    auto note = std::find_if(notes().begin(), notes().end(),
                             [this](const MusicPart& each) { return each.beatNumber == _beatsPlayed; });
    ++_beatsPlayed;
    if (note == notes().end() || _hits == int(notes().size()))
        return;
    _dots.push_back({++_lastDot, &*note, std::floor(_ring) + _beatsPerBar});
    Tell(Event::Appeared, _lastDot);
}

// Leaves _phrase as it is, so phrases already solved need not be played again.
void RhythmGame::StartOver()
{
    _isPlaying = false;
    _dots.clear();
    _beatsPlayed = _hits = 0;
    _isLastHitRight = _mayAddDot = false;
    Tell(Event::Missed);
}
