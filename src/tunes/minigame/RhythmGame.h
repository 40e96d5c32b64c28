#pragma once

#include <cstdint>
#include <span>
#include <vector>

class MinigameBeatsAndDots;
struct MusicPart;

/// The rules of the rhythm game, without its looks and sounds. A ring turns once in a bar. Each note's dot appears on
/// it and comes to the top one bar later, on the beat; there the player hits it with its button, and holds that as long
/// as the note is. A phrase is played again until every note of it was hit in one go.
class RhythmGame {
public:
    static constexpr float tailSpace = 4; // degrees between the dots of a long note's tail

    /// A button, 1 to 3, went down or came up.
    struct Press {
        int button;
        bool isDown;
    };

    struct Dot {
        int id;
        const MusicPart* note;
        double beat; // when it is at the top
    };

    /// What has happened, for those who show it.
    enum class Event {
        Beat,
        Appeared,
        Hit,
        HoldStarted,
        HoldEnded,    // in time
        HoldFailed,   // too late
        Wrong,        // the wrong button, or not the time for it
        Missed,       // a dot went by: the phrase begins anew, and waits for its music
        PhraseSolved, // another one follows
        Won,
    };
    struct Happening {
        Event event;
        int dot = 0; // its id

        bool operator==(const Happening&) const = default;
    };

    explicit RhythmGame(const MinigameBeatsAndDots& song);

    /// The song's loop has begun to sound, at this time of the audio clock.
    void Start(double clock);
    /// The next frame: what was pressed since the last one, and what time brings.
    std::vector<Happening> Step(float frameTime, double clock, std::span<const Press> presses);

    bool isPlaying() const { return _isPlaying; }
    int phrase() const { return _phrase; }
    /// Of the phrase that is being played.
    const std::vector<MusicPart>& notes() const;

    /// Those that can still be hit, or are held, in the order of their coming.
    const std::vector<Dot>& dots() const { return _dots; }
    bool IsHeld(const Dot& dot) const { return dot.id == _heldDot; }

    /// How far a dot is round the ring, in degrees clockwise from the top: 360 when it comes there again.
    float AngleOf(const Dot& dot) const;
    /// Dots grow until the bottom of the ring, from 0 to 1, and can be hit from there on.
    float SizeAt(float angle) const;
    /// The dots of its tail, which ends where it is best let go: well before it is too late.
    int TailOf(const Dot& dot) const;
    /// The dot could be hit now.
    bool IsInReach(const Dot& dot) const;

private:
    void Turn(float frameTime, double clock);
    void PressButton(int button);
    void ReleaseButton(int button);
    void EndHold(Event how);
    void Fail();
    void EndRound();
    void AddDot();
    void StartOver();
    void Tell(Event event, int dot = 0) { _happenings.push_back({event, dot}); }

    int RoundLength() const; // in beats
    float DegreesOf(double beats) const;

    const MinigameBeatsAndDots& _song;
    double _beatsPerBar;
    double _beatTime; // in seconds
    float _reach;     // degrees before and behind the top in which dots are hit
    std::vector<Happening> _happenings;

    bool _isPlaying = false;
    int _phrase = 0;
    std::vector<Dot> _dots;
    int _lastDot = 0;
    int _heldDot = 0; // 0 is none

    double _firstBeatAt = 0; // on the audio clock
    double _ring = 0;        // how far it has turned, in beats since the first one
    int64_t _beat = 0;       // the last one that was heard
    int64_t _bar = 0;

    // The round: one playing of the phrase.
    int _beatsPlayed = 0;
    int _hits = 0;
    bool _isLastHitRight = false;
    bool _mayAddDot = false; // once a beat
    bool _isSolved = false;  // the whole song, but for a note that is still held
};
