/*
 * Plays value changes over time from a pool of reused RunningTween places. Tween::Start hands out
 * a handle of place and turn, and the handle's methods look the tween up through find, which fails
 * once the turn has moved on. Tweens::Step sends the running tweens through Advance, MoveTo and
 * Play, which apply the motion and make the calls; then Recycle empties the closed ones. Calls can
 * end tweens or start new ones, so Play, MoveTo and Finish save the turn first and compare it
 * afterwards.
 */
#include "engine/tween/Tween.h"

#include "engine/object/SceneObject.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

// The values index RunningTween::calls, and Hear casts Tween::Moment to the same index, so both
// enums must keep one order.
enum Moment { Started, Updated, Completed, Killed };

struct RunningTween {
    TweenTarget target = nullptr;
    TweenTarget owner = nullptr;
    std::unique_ptr<TweenMotion> motion;
    Delegate<> calls[4];

    double time = 0; // behind the delay
    float delay = 0;
    float duration = 0;
    int loops = 1;
    int loop = 0; // the one being played
    Ease ease = Ease::OutQuad;
    float overshoot = usualOvershoot;
    Curve curve;

    bool yoyo = false;
    bool realTime = false;
    bool bySpeed = false; // until the way is known
    bool kept = false;
    bool paused = false;
    bool isPart = false; // of a group, which plays it
    bool begun = false;
    bool completed = false;
    bool closed = false;

    uint32_t place = 0;
    // Grows at each Close and survives Recycle, so old handles to this place stop matching. Starts
    // at 1 because 0 in a handle means none.
    uint32_t turn = 1;
    int64_t madeIn = 0; // frame

    bool lost() const { return target.life.ended() || owner.life.ended(); }
    // Endless tweens get infinity, so the end test in Play never holds for them and elapsedShare
    // comes to 0.
    double whole() const
    {
        return loops < 0 ? std::numeric_limits<double>::infinity() : double(duration) * loops;
    }
};

namespace {
/// Counts what tweens belong to, by a few bits of the address: where it counts none there is none.
class Marks {
public:
    void Add(const TweenTarget& thing) { ++_counts[Row(thing)]; }
    void Remove(const TweenTarget& thing) { --_counts[Row(thing)]; }
    bool MayHave(const TweenTarget& thing) const { return thing.address && _counts[Row(thing)]; }

private:
    // The top 14 bits of the product pick one of 16384 rows. Different addresses can share a row,
    // so ForAllOf still compares addresses.
    static size_t Row(const TweenTarget& thing)
    {
        return (uintptr_t(thing.address) * 0x9E3779B97F4A7C15u) >> 50;
    }

    std::array<uint16_t, 16384> _counts{};
};

struct State {
    std::vector<std::unique_ptr<RunningTween>> places; // each is used for many tweens, one after another
    std::vector<RunningTween*> free;
    std::vector<RunningTween*> running; // in order of making; those that have ended stay until the step's end
    std::vector<RunningTween*> closed;
    Marks marks;
    int count = 0;
};
} // namespace

static PerRun<State> state;

constexpr double instant = 1e-5; // frames that add up to a duration are not one frame short by rounding

TweenTarget::TweenTarget(const Transform* transform) : address(transform)
{
    if (transform)
        life = LifeHandle(transform->object().life());
}

// ---- The course of a tween ----
//
// Everything that is called here may end the tween. Its memory stays until the step's end; its turn tells.

static bool HasEnded(const RunningTween& tween, uint32_t turn)
{
    return tween.turn != turn || tween.lost();
}

/// From here on no handle finds it. What it calls is up to the caller.
static void Close(RunningTween& tween)
{
    // The turn moves first, so nothing called from End can reach this tween by its handle. Target
    // and owner stay set until Recycle, so Remove hits the rows that Add counted.
    ++tween.turn;
    tween.closed = true;
    --state->count;
    state->marks.Remove(tween.target);
    state->marks.Remove(tween.owner);
    tween.motion->End();
}

static void Call(const RunningTween& tween, Moment moment)
{
    if (!tween.lost())
        tween.calls[moment]();
}

static void Kill(RunningTween& tween)
{
    Close(tween);
    Call(tween, Killed);
}

static void Complete(RunningTween& tween)
{
    tween.completed = true;
    // A tween that stays is only marked, so it can be moved back and complete again. Others close
    // before their calls, so OnComplete already finds the handle ended.
    bool stays = tween.kept || tween.isPart;
    if (!stays)
        Close(tween);
    Call(tween, Completed);
    if (!stays)
        Call(tween, Killed);
}

static void Begin(RunningTween& tween)
{
    tween.begun = true;
    tween.motion->Begin();
    // Until now the duration was a speed: a way of 6 at speed 3 takes 2 seconds. The exchange
    // keeps this from being done twice.
    if (std::exchange(tween.bySpeed, false))
        tween.duration = tween.duration > 0 ? tween.motion->Length() / tween.duration : 0;
    Call(tween, Started);
}

static void Show(const RunningTween& tween, float share)
{
    if (tween.yoyo && tween.loop % 2 == 1)
        share = 1 - share;
    if (tween.ease != Ease::Custom || tween.curve.empty())
        return tween.motion->Apply(Eased(tween.ease, share, tween.overshoot));
    // Stretches the share over the curve's span: with keys from 0.5 to 2.5, a share of 0.25 reads
    // the curve at 1.0.
    float from = tween.curve.keys().front().time;
    tween.motion->Apply(tween.curve.At(from + (tween.curve.endTime() - from) * share));
}

/// Brings a tween that has begun to a time, with all that happens on the way.
static void Play(RunningTween& tween, double time)
{
    uint32_t turn = tween.turn;
    // With duration 0.5 and 3 loops, time 1.2 gives 2.4 turns: loop 2 at share 0.4. Time 1.5 is
    // the end and stays in loop 2 at share 1, instead of opening loop 3.
    bool isAtEnd = time >= tween.whole() - instant;
    double turns = tween.duration > 0 ? time / tween.duration : 0;
    int loop = isAtEnd ? tween.loops - 1 : int(turns);
    // tween.loop is still the old loop here, so yoyo shows the right end. A jump over several
    // loops shows one turning point only.
    if (loop > tween.loop)
        Show(tween, 1); // the turning point is not missed
    if (HasEnded(tween, turn))
        return;

    tween.time = time;
    tween.loop = loop;
    // Moving back from the end clears the mark, so the tween can complete again; staying at the
    // end does not call OnComplete twice.
    tween.completed = tween.completed && isAtEnd;
    Show(tween, isAtEnd ? 1 : float(turns - loop));
    if (HasEnded(tween, turn))
        return;
    Call(tween, Updated);
    if (isAtEnd && !tween.completed && !HasEnded(tween, turn))
        Complete(tween);
}

static void MoveTo(RunningTween& tween, double time)
{
    uint32_t turn = tween.turn;
    tween.time = time;
    if (time < -instant)
        return;
    if (!tween.begun)
        Begin(tween);
    // whole() is read after Begin, where a tween by speed gets its real duration.
    if (!HasEnded(tween, turn))
        Play(tween, std::clamp(time, 0.0, tween.whole()));
}

static void Finish(RunningTween& tween)
{
    uint32_t turn = tween.turn;
    if (!tween.begun)
        Begin(tween);
    // An endless tween ends with the loop in play: in loop 3 it gets 4 loops. With yoyo that loop
    // runs backwards, so it finishes at share 0.
    if (tween.loops < 0)
        tween.loops = tween.loop + 1;
    if (!HasEnded(tween, turn) && !tween.completed)
        Play(tween, tween.whole());
}

// ---- All of them ----

static void Advance(RunningTween& tween)
{
    float delta = tween.realTime ? Time::realDelta() : Time::delta();
    if (delta <= 0)
        return;
    uint32_t turn = tween.turn;
    try {
        MoveTo(tween, tween.time + delta);
    } catch (const std::exception& error) {
        Log::Error(std::string("a tween ended early: ") + error.what());
        // Complete may have closed it before a callback threw; closing again would lower the count
        // and marks twice.
        if (tween.turn == turn)
            Close(tween);
    }
}

/// Makes room for others. What an ended tween held may start new ones as it goes.
static void Recycle()
{
    State& all = *state;
    // Closed tweens leave running first, because emptying one can start tweens that are pushed
    // onto it.
    std::erase_if(all.running, [&](RunningTween* each) {
        if (each->closed)
            all.closed.push_back(each);
        return each->closed;
    });
    for (RunningTween* each : all.closed) {
        RunningTween emptied;
        emptied.place = each->place;
        // The turn carries over so that old handles stay dead. The place becomes free only once
        // emptied, so a tween started meanwhile cannot land in it.
        emptied.turn = each->turn;
        *each = std::move(emptied);
        all.free.push_back(each);
    }
    all.closed.clear();
}

void Tweens::Step()
{
    size_t count = state->running.size(); // those made meanwhile start with the next frame
    // Goes by index because a callback can grow running and move its storage; the tweens
    // themselves stay where they are.
    for (size_t i = 0; i < count; ++i) {
        RunningTween& each = *state->running[i];
        if (each.closed)
            continue;
        // Asked before the other conditions, so paused tweens, parts and completed ones are closed
        // too when their target goes.
        if (each.lost())
            Close(each);
        else if (!each.isPart && !each.paused && !each.completed && each.madeIn != Time::frame())
            Advance(each);
    }
    Recycle();
}

int Tweens::count()
{
    return state->count;
}

Tween Tween::Start(TweenTarget target, std::unique_ptr<TweenMotion> motion, float duration)
{
    State& all = *state;
    if (all.free.empty()) {
        all.free.push_back(all.places.emplace_back(std::make_unique<RunningTween>()).get());
        all.free.back()->place = uint32_t(all.places.size() - 1);
    }
    RunningTween& made = *all.free.back();
    all.free.pop_back();
    all.running.push_back(&made);
    all.marks.Add(target);
    // Stands for the owner, still none here, because Close removes a mark for both target and
    // owner.
    all.marks.Add(nullptr);
    ++all.count;

    made.target = std::move(target);
    made.motion = std::move(motion);
    made.duration = duration;
    made.madeIn = Time::frame();

    Tween handle;
    handle._place = made.place;
    handle._turn = made.turn;
    return handle;
}

/// Calls `end` for each tween of a thing that runs now.
template <class End>
static void ForAllOf(const TweenTarget& thing, End end)
{
    if (!state->marks.MayHave(thing))
        return;
    // Tweens that `end` starts through callbacks lie beyond this count and are left alone.
    size_t count = state->running.size();
    for (size_t i = 0; i < count; ++i) {
        RunningTween& each = *state->running[i];
        bool isOf = each.target.address == thing.address || each.owner.address == thing.address;
        // A new object may get the address of a destroyed one; the lost test keeps it from being
        // given the old one's tweens.
        if (isOf && !each.closed && !each.lost())
            end(each);
    }
}

void Tween::KillAll(const TweenTarget& thing)
{
    ForAllOf(thing, ::Kill);
}

void Tween::FinishAll(const TweenTarget& thing)
{
    ForAllOf(thing, ::Finish);
}

bool Tween::AnyOf(const TweenTarget& thing)
{
    bool any = false;
    ForAllOf(thing, [&](const RunningTween& each) { any = any || each.kept || !each.completed; });
    return any;
}

// ---- The handle ----

RunningTween* Tween::find() const
{
    if (_turn == 0 || _place >= state->places.size())
        return nullptr;
    RunningTween* tween = state->places[_place].get();
    return tween->turn == _turn && !tween->lost() ? tween : nullptr;
}

bool Tween::active() const
{
    const RunningTween* tween = find();
    return tween && (tween->kept || !tween->completed);
}

bool Tween::playing() const
{
    const RunningTween* tween = find();
    return tween && !tween->paused && !tween->completed;
}

float Tween::elapsedShare() const
{
    const RunningTween* tween = find();
    // Time 0 returns here, so a tween without duration never divides 0 by 0.
    if (!tween || tween->time <= 0)
        return 0;
    return float(std::min(tween->time / tween->whole(), 1.0));
}

void Tween::Kill()
{
    if (active())
        ::Kill(*find());
}

void Tween::Finish()
{
    if (active())
        ::Finish(*find());
}

void Tween::Pause()
{
    if (RunningTween* tween = find())
        tween->paused = true;
}

void Tween::Play()
{
    if (RunningTween* tween = find())
        tween->paused = false;
}

void Tween::GoTo(float seconds)
{
    // Skips what is left of the delay, and begins the tween at once if it had not begun, even
    // while paused.
    if (RunningTween* tween = find())
        MoveTo(*tween, std::max(seconds, 0.f));
}

void Tween::Rewind()
{
    RunningTween* tween = find();
    if (!tween)
        return;
    // Before Begin there is no start value to show. `begun` stays set, so playing again keeps the
    // start value first read and does not repeat OnStart.
    if (tween->begun)
        tween->motion->Apply(0);
    tween->time = -tween->delay;
    tween->loop = 0;
    tween->completed = false;
}

Tween Tween::SetDelay(float seconds)
{
    if (RunningTween* tween = find(); tween && !tween->begun) {
        tween->delay = seconds;
        tween->time = -seconds;
    }
    return *this;
}

Tween Tween::SetEase(Ease ease, float overshoot)
{
    if (RunningTween* tween = find()) {
        tween->ease = ease;
        tween->overshoot = overshoot;
    }
    return *this;
}

Tween Tween::SetEase(const Curve& curve)
{
    return SetEase(Ease::Custom, curve);
}

Tween Tween::SetEase(Ease ease, const Curve& custom)
{
    if (RunningTween* tween = find()) {
        tween->ease = ease;
        tween->curve = custom;
    }
    return *this;
}

Tween Tween::SetRealTime()
{
    if (RunningTween* tween = find())
        tween->realTime = true;
    return *this;
}

Tween Tween::SetBySpeed()
{
    if (RunningTween* tween = find())
        tween->bySpeed = !tween->begun;
    return *this;
}

Tween Tween::SetLoops(int count, bool yoyo)
{
    if (RunningTween* tween = find()) {
        // With 0 loops whole() would be 0 and the last loop -1.
        tween->loops = count == 0 ? 1 : count;
        tween->yoyo = yoyo;
    }
    return *this;
}

Tween Tween::SetOwner(TweenTarget owner)
{
    if (RunningTween* tween = find()) {
        // Trades the old owner's mark for the new one's, so that Close removes what was added.
        state->marks.Remove(tween->owner);
        state->marks.Add(owner);
        tween->owner = std::move(owner);
    }
    return *this;
}

Tween Tween::SetKept()
{
    if (RunningTween* tween = find())
        tween->kept = true;
    return *this;
}

Tween Tween::Hear(Moment moment, Delegate<> call)
{
    if (RunningTween* tween = find())
        tween->calls[int(moment)] = std::move(call);
    return *this;
}

// ---- Waits and groups ----

Tween Tween::Wait(float seconds)
{
    struct Nothing : TweenMotion {
        void Apply(float) override {}
    };
    return Start(nullptr, std::make_unique<Nothing>(), seconds);
}

/// Plays its parts as its own time goes, forwards or backwards.
class TweenGroup final : public TweenMotion {
public:
    explicit TweenGroup(const std::vector<Tween>& tweens)
    {
        for (const Tween& each : tweens) {
            RunningTween* tween = each.find();
            if (!tween)
                continue;
            // Step no longer advances it, and Complete leaves it open so that the group can play
            // it again.
            tween->isPart = true;
            tween->loops = std::max(tween->loops, 1);
            // Later offsets need this duration, so the way is measured now. `begun` stays false:
            // the start is read again when the part begins, but the duration holds.
            if (std::exchange(tween->bySpeed, false)) {
                tween->motion->Begin();
                tween->duration = tween->duration > 0 ? tween->motion->Length() / tween->duration : 0;
            }
            // A part with delay 0.5, duration 1 and 2 loops starts at 0.5 and ends at 2.5, where
            // the next one's delay begins.
            _parts.push_back({each, _whole + tween->delay});
            _whole = _parts.back().from + tween->whole();
        }
    }

    void Apply(float share) override
    {
        double time = share * _whole;
        // Runs from last to first, so that where parts change the same value, the earliest one's
        // start is what remains.
        for (size_t i = _parts.size(); i-- > 0;)
            if (RunningTween* part = _parts[i].tween.find(); part && part->begun && time < _parts[i].from)
                _parts[i].tween.Rewind();
        // A part's callback may kill the group; End then sets `_hasEnded` and the remaining parts
        // are not played.
        for (size_t i = 0; i < _parts.size() && !_hasEnded; ++i) {
            RunningTween* part = _parts[i].tween.find();
            double partTime = time - _parts[i].from;
            if (!part || (part->completed && partTime >= part->whole()))
                continue;
            // At share 1 each part gets its exact whole time, so rounding cannot leave the last
            // one short.
            MoveTo(*part, share == 1 ? part->whole() : partTime);
        }
    }

    void End() override
    {
        _hasEnded = true;
        // Uses the free Kill because the handle's own ignores completed parts, which would then
        // stay open.
        for (Part& each : _parts)
            if (RunningTween* part = each.tween.find())
                ::Kill(*part);
    }

    float Length() const override { return float(_whole); }

private:
    struct Part {
        Tween tween;
        double from; // with its delay
    };

    std::vector<Part> _parts;
    double _whole = 0;
    bool _hasEnded = false;
};

Tween Tween::InTurn(std::vector<Tween> tweens)
{
    auto group = std::make_unique<TweenGroup>(tweens);
    float duration = group->Length();
    // Linear, because the usual OutQuad would bend the clock of all the parts.
    return Start(nullptr, std::move(group), duration).SetEase(Ease::Linear);
}
