#pragma once

#include "engine/event/Delegate.h"
#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/tween/Ease.h"

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

class Transform;

/// What a tween changes or belongs to: any object, or a transform, which is a thing apart from its object.
/// It is only compared by its address; the tween ends silently once it has been destroyed.
struct TweenTarget {
    TweenTarget(std::nullptr_t) {}
    TweenTarget(const Transform* transform);
    TweenTarget(const Transform& transform) : TweenTarget(&transform) {}
    template <class T>
    requires(!std::is_convertible_v<T*, const Transform*>) TweenTarget(T* thing)
    {
        if (const Object* object = thing ? ObjectOf(thing) : nullptr) {
            address = object;
            life = LifeHandle(object->life());
        }
    }

    const void* address = nullptr;
    LifeHandle life;
};

/// What happens over a tween's time; the factories of `Tween` make them.
class TweenMotion {
public:
    virtual ~TweenMotion() = default;

    /// The delay is over: reads the values to start from.
    virtual void Begin() {}
    /// Shows the state at a share of the way: exactly the start at 0 and the end at 1.
    virtual void Apply(float share) = 0;
    /// How long the way is, for tweens by speed. Asked after `Begin`.
    virtual float Length() const { return 0; }
    /// The tween has completed or been killed.
    virtual void End() {}
};

/// A change over time, and the handle by which it is known. The handle is small, copied freely, and harmless
/// once the tween has ended.
///
///     Tween::Move(transform(), goal, 0.3f).SetDelay(0.1f).SetEase(Ease::OutBack)
///         .OnComplete(this, &Lid::Land);
///
/// The rules:
/// - It starts with the next frame, never inside the creating call. After the delay it reads the start
///   value and calls OnStart; each frame then sets the value and calls OnUpdate; the last one delivers exactly
///   the end value.
/// - At the end it no longer counts as running, calls OnComplete, then OnKill.
/// - `Kill` calls OnKill at once and never OnComplete. `Finish` sets the end value, then calls both.
/// - Any callback may kill, finish or replace any tween, also its own.
/// - It runs on inactive objects. When its target or owner is destroyed it ends without a call.
class Tween {
public:
    Tween() = default;

    // ---- What it does ----

    /// Moves a value of `target` to `end`. `get` and `set` are methods or fields of the target, or closures
    /// that take the target or nothing. The target may be none for what always exists.
    template <class T, class Get, class Set, class V>
    static Tween Value(T* target, Get get, Set set, V end, float duration);
    template <class Get, class Set, class V>
    static Tween Value(std::nullptr_t, Get get, Set set, V end, float duration);
    /// Moves a field: `Tween::Value(this, &Lamp::_glow, 1, 0.5f)`.
    template <class T, class Owner, class Field, class V>
    static Tween Value(T* target, Field Owner::*field, V end, float duration);
    /// Calls `set` with what lies between two values.
    template <class V, class Set>
    static Tween Between(TweenTarget target, V from, V to, float duration, Set set);

    enum Axes { X = 1, Y = 2, Z = 4, All = 7 };
    static Tween Move(Transform& transform, Vector3 position, float duration, int axes = All); // in the world
    static Tween MoveLocal(Transform& transform, Vector3 position, float duration, int axes = All);
    static Tween Scale(Transform& transform, Vector3 scale, float duration, int axes = All);
    static Tween Scale(Transform& transform, float scale, float duration)
    {
        return Scale(transform, Vector3(scale), duration);
    }

    /// The short way, or through every degree between the present angles (0 to 360) and the new ones.
    enum class Turn { Short, Full };
    static Tween Rotate(Transform& transform, Vector3 euler, float duration,
                        Turn turn = Turn::Short); // in the world
    static Tween RotateLocal(Transform& transform, Vector3 euler, float duration); // the short way

    /// The colour of anything with `color()` and `SetColor()`, or with a field `color`.
    template <class T>
    static Tween Color(T& thing, ::Color end, float duration);
    /// The alpha of anything with `alpha()` and `SetAlpha()`, or else of its colour.
    template <class T>
    static Tween Fade(T& thing, float alpha, float duration);

    /// Hops to a position, `height` above the way.
    static Tween Jump(Transform& transform, Vector3 position, float height, float duration);
    /// Along points in the world, at an even pace, from where the transform is.
    enum class Path { Straight, Smooth };
    static Tween Follow(Transform& transform, std::vector<Vector3> points, float duration,
                        Path path = Path::Smooth);

    /// Knocks it away by `strength` and lets it swing back to what it was. `vibrato` is the number of swings a second;
    /// with no elasticity it never swings beyond its rest.
    static Tween PunchScale(Transform& transform, Vector3 strength, float duration, int vibrato = 10,
                            float elasticity = 1);
    /// Shakes a value by up to `strength` and ends where it was. `randomness` goes from 0, to and fro, to
    /// 180.
    static Tween ShakePosition(Transform& transform, Vector3 strength, float duration, int vibrato = 10,
                               float randomness = 90, bool fadeOut = true);
    static Tween ShakeScale(Transform& transform, Vector3 strength, float duration, int vibrato = 10,
                            float randomness = 90, bool fadeOut = true);
    static Tween ShakeRotation(Transform& transform, Vector3 strength, float duration, int vibrato = 10,
                               float randomness = 90, bool fadeOut = true);

    /// Does nothing for a while.
    static Tween Wait(float seconds);
    /// Calls something later, unless `owner` has gone by then: `Tween::Call(this, 0.1f, &Door::Open)`.
    template <class Owner, class F>
    static Tween Call(Owner owner, float delay, F function)
    {
        return Wait(delay).SetOwner(owner).OnComplete(owner, std::move(function));
    }

    /// Tweens as one, one after another. Their own delays, loops and callbacks hold; the clock is that of the
    /// whole. Those without end play once in it; those by speed are measured now.
    static Tween InTurn(std::vector<Tween> tweens);

    // ---- How it does it; all of it before it starts ----

    Tween SetDelay(float seconds);
    Tween SetEase(Ease ease, float overshoot = usualOvershoot); // OutQuad unless said
    Tween SetEase(const Curve& curve);                          // over the curve's own span
    Tween SetEase(Ease ease, const Curve& custom);              // the curve counts with Ease::Custom
    /// Follows real time, also while the game is paused.
    Tween SetRealTime();
    /// The duration is a speed, in units a second.
    Tween SetBySpeed();
    /// Plays `count` times, without end when negative; with `yoyo` every second time backwards.
    Tween SetLoops(int count, bool yoyo = false);
    /// It ends with its owner, and is also found by it.
    Tween SetOwner(TweenTarget owner);
    /// Stays when it has completed, to be played again, until it is killed.
    Tween SetKept();

    template <class Owner, class F>
    Tween OnStart(Owner owner, F function)
    {
        return Hear(Moment::Start, Delegate<>(owner, std::move(function)));
    }
    template <class Owner, class F>
    Tween OnUpdate(Owner owner, F function)
    {
        return Hear(Moment::Update, Delegate<>(owner, std::move(function)));
    }
    template <class Owner, class F>
    Tween OnComplete(Owner owner, F function)
    {
        return Hear(Moment::Complete, Delegate<>(owner, std::move(function)));
    }
    template <class Owner, class F>
    Tween OnKill(Owner owner, F function)
    {
        return Hear(Moment::Kill, Delegate<>(owner, std::move(function)));
    }

    // ---- While it runs ----

    /// Not yet completed or killed; kept ones stay active when they have completed.
    bool active() const;
    /// Active, not paused and not at its end.
    bool playing() const;
    /// How much of the whole time, with all loops and without the delay, has passed. 0 for endless ones.
    float elapsedShare() const;

    void Kill();
    void Finish();
    void Pause();
    void Play();
    /// To a time behind the delay, and goes on from there as before.
    void GoTo(float seconds);
    /// To before its delay.
    void Rewind();

    /// Ends every tween with that target or owner. Next to free when there is none.
    static void KillAll(const TweenTarget& thing);
    static void FinishAll(const TweenTarget& thing);
    static bool AnyOf(const TweenTarget& thing);

    explicit operator bool() const { return active(); }

    /// For motions of one's own.
    static Tween Start(TweenTarget target, std::unique_ptr<TweenMotion> motion, float duration);

private:
    friend class TweenGroup;
    enum class Moment { Start, Update, Complete, Kill };

    Tween Hear(Moment moment, Delegate<> call);

    struct RunningTween* find() const;

    uint32_t _place = 0;
    uint32_t _turn = 0; // of the place's tweens; 0 is none
};

/// The frame's part: lets time pass for all tweens.
class Tweens {
public:
    static void Step();
    static int count();
};

// ---- Motions between two values ----

namespace TweenValue {
template <class V>
V Mix(V from, V to, float share)
{
    return V(from + (to - from) * share);
}
inline Color Mix(Color from, Color to, float share)
{
    return {Mix(from.r, to.r, share), Mix(from.g, to.g, share), Mix(from.b, to.b, share),
            Mix(from.a, to.a, share)};
}
inline Quaternion Mix(Quaternion from, Quaternion to, float share)
{
    return glm::slerp(from, to, share);
}

inline float Distance(float from, float to)
{
    return std::abs(to - from);
}
inline float Distance(Vector2 from, Vector2 to)
{
    return glm::distance(from, to);
}
inline float Distance(Vector3 from, Vector3 to)
{
    return glm::distance(from, to);
}
inline float Distance(Quaternion from, Quaternion to)
{
    return Math::Angle(from, to);
}
template <class V>
float Distance(V, V)
{
    return 1;
}

template <class V, class Get, class Set>
class Motion final : public TweenMotion {
public:
    Motion(Get get, Set set, V end) : _get(std::move(get)), _set(std::move(set)), _end(end) {}

    void Begin() override { _start = _get(); }
    void Apply(float share) override
    {
        _set(share == 1 ? _end : share == 0 ? _start : Mix(_start, _end, share));
    }
    float Length() const override { return Distance(_start, _end); }

private:
    Get _get;
    Set _set;
    V _start{};
    V _end;
};

template <class V, class Get, class Set>
Tween Start(TweenTarget target, Get get, Set set, V end, float duration)
{
    using Made = Motion<V, Get, Set>;
    return Tween::Start(std::move(target), std::make_unique<Made>(std::move(get), std::move(set), end),
                        duration);
}
} // namespace TweenValue

template <class T, class Get, class Set, class V>
Tween Tween::Value(T* target, Get get, Set set, V end, float duration)
{
    auto read = [target, get] {
        if constexpr (std::is_invocable_v<Get>)
            return get();
        else
            return std::invoke(get, *target);
    };
    using Type = std::remove_cvref_t<decltype(read())>;
    auto write = [target, set](Type value) mutable {
        if constexpr (std::is_invocable_v<Set, Type>)
            set(value);
        else
            std::invoke(set, *target, value);
    };
    return TweenValue::Start<Type>(target, read, write, Type(end), duration);
}

template <class Get, class Set, class V>
Tween Tween::Value(std::nullptr_t, Get get, Set set, V end, float duration)
{
    using Type = std::remove_cvref_t<std::invoke_result_t<Get>>;
    return TweenValue::Start<Type>(nullptr, std::move(get), std::move(set), Type(end), duration);
}

template <class T, class Owner, class Field, class V>
Tween Tween::Value(T* target, Field Owner::*field, V end, float duration)
{
    return TweenValue::Start<Field>(
        target, [target, field] { return target->*field; },
        [target, field](Field value) { target->*field = value; }, Field(end), duration);
}

template <class V, class Set>
Tween Tween::Between(TweenTarget target, V from, V to, float duration, Set set)
{
    return TweenValue::Start<V>(
        std::move(target), [from] { return from; }, std::move(set), to, duration);
}

template <class T>
Tween Tween::Color(T& thing, ::Color end, float duration)
{
    if constexpr (requires { thing.SetColor(end); })
        return Value(&thing, &T::color, &T::SetColor, end, duration);
    else
        return Value(&thing, &T::color, end, duration);
}

template <class T>
Tween Tween::Fade(T& thing, float alpha, float duration)
{
    if constexpr (requires { thing.SetAlpha(alpha); }) {
        return Value(&thing, &T::alpha, &T::SetAlpha, alpha, duration);
    } else if constexpr (requires { thing.SetColor(::Color()); }) {
        auto set = [](T& thing, float alpha) {
            ::Color color = thing.color();
            color.a = alpha;
            thing.SetColor(color);
        };
        return Value(
            &thing, [](T& thing) { return thing.color().a; }, set, alpha, duration);
    } else {
        return Value(
            &thing, [](T& thing) { return thing.color.a; },
            [](T& thing, float alpha) { thing.color.a = alpha; }, alpha, duration);
    }
}
