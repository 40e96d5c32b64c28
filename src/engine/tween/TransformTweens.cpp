/*
 * Builds the tweens that move, turn, scale and shake a transform. Each factory at the end picks a
 * motion and one of the transform's vectors, and the Start template hands the new motion to
 * Tween::Start. A motion notes its starting value in Begin, then Apply writes the value for a
 * share of the way. Begin therefore has to come before Apply and Length. Turns that aren't full go
 * through Tween::Value instead, as rotations.
 */
#include "engine/object/SceneObject.h"
#include "engine/run/Random.h"
#include "engine/tween/Tween.h"

#include <algorithm>
#include <functional>

namespace {
/// One of a transform's vectors.
struct Property {
    Vector3 (Transform::*get)() const;
    void (Transform::*set)(Vector3);
};

constexpr Property position{&Transform::position, &Transform::SetPosition};
constexpr Property euler{&Transform::euler, &Transform::SetEuler};
constexpr Property localPosition{&Transform::localPosition, &Transform::SetLocalPosition};
constexpr Property localEuler{&Transform::localEuler, &Transform::SetLocalEuler};
constexpr Property localScale{&Transform::localScale, &Transform::SetLocalScale};

/// A motion that starts from where a transform's vector is.
class TransformMotion : public TweenMotion {
public:
    // The transform is held by reference, so it has to outlive the motion.
    TransformMotion(Transform& transform, Property property) : _transform(transform), _property(property) {}

    // Read here and not in the constructor, so a tween that begins late starts from where the
    // transform is by then.
    void Begin() override { _start = Get(); }

protected:
    Vector3 Get() const { return (_transform.*_property.get)(); }
    void Set(Vector3 value) { (_transform.*_property.set)(value); }

    Vector3 _start{0};

private:
    Transform& _transform;
    Property _property;
};

/// Goes straight to an end, on some of the axes.
class Change final : public TransformMotion {
public:
    Change(Transform& transform, Property property, Vector3 end, int axes)
        : TransformMotion(transform, property), _end(end), _axes(axes)
    {
    }

    void Apply(float share) override
    {
        // The resting axes are read anew each time, so something else may drive them meanwhile.
        // With only X chosen, an end of (5, 9, 9) and a current value of (0, 2, 3), the last step
        // writes (5, 2, 3). At share 1 the end itself is taken, free of rounding.
        Set(Pick(share == 1 ? _end : TweenValue::Mix(_start, _end, share), Get()));
    }
    // Resting axes are given their start as end, so they add no distance.
    float Length() const override { return glm::distance(_start, Pick(_end, _start)); }

private:
    Vector3 Pick(Vector3 moved, Vector3 resting) const
    {
        return {_axes & Tween::X ? moved.x : resting.x, _axes & Tween::Y ? moved.y : resting.y,
                _axes & Tween::Z ? moved.z : resting.z};
    }

    Vector3 _end;
    int _axes;
};

// A straight way with a parabola on top. It writes all three axes, so other changes to the
// position are lost while it runs.
class Hop final : public TransformMotion {
public:
    Hop(Transform& transform, Vector3 end, float height)
        : TransformMotion(transform, position), _end(end), _height(height)
    {
    }

    void Apply(float share) override
    {
        if (share == 1)
            return Set(_end);
        // 4 * share * (1 - share) is 0 at both ends and 1 halfway. A height of 2 adds 1.5 at a
        // quarter of the way and 2 at the half.
        Set(TweenValue::Mix(_start, _end, share) + Math::up * (_height * 4 * share * (1 - share)));
    }
    // Measured straight from start to end; the arc isn't counted.
    float Length() const override { return glm::distance(_start, _end); }

private:
    Vector3 _end;
    float _height;
};

/// Swings about a resting value, from one offset to the next.
class Swing final : public TransformMotion {
public:
    // `swings` counts the stretches between offsets, hence one offset more. Apply needs at least
    // one stretch; Swings gives two or more.
    Swing(Transform& transform, Property property, std::function<Vector3(int swing, float left)> offset,
          int swings)
        : TransformMotion(transform, property), _offset(std::move(offset)), _offsets(swings + 1)
    {
    }

    void Begin() override
    {
        TransformMotion::Begin();
        int last = int(_offsets.size()) - 1;
        // Only the inner offsets are asked for, so the motion leaves from rest and comes back to
        // it. With 4 swings, `left` is 1, 0.75 and 0.5. They are fixed here for the whole run, so
        // that Apply gives the same value for the same share even if the offsets are random.
        for (int i = 1; i < last; ++i)
            _offsets[i] = _offset(i - 1, 1 - float(i - 1) / last);
    }
    void Apply(float share) override
    {
        float at = Math::Clamp01(share) * (_offsets.size() - 1);
        // At share 1, `at` is the index of the last offset, which has no successor; the limit
        // keeps to the last stretch, with a part of 1.
        size_t swing = std::min(size_t(at), _offsets.size() - 2);
        // Each stretch is eased by itself, so the motion slows down at every turning point.
        float part = Eased(Ease::InOutSine, at - swing);
        Set(_start + TweenValue::Mix(_offsets[swing], _offsets[swing + 1], part));
    }

private:
    std::function<Vector3(int, float)> _offset;
    std::vector<Vector3> _offsets; // the first and the last are 0
};

/// Along a line through points.
class Travel final : public TransformMotion {
public:
    Travel(Transform& transform, std::vector<Vector3> points, bool smooth)
        : TransformMotion(transform, position), _given(std::move(points)), _smooth(smooth)
    {
    }

    void Begin() override
    {
        // Rebuilds the points from `_given`, since the way starts wherever the transform is now.
        TransformMotion::Begin();
        _points = {_start};
        // Leaves out a point that repeats the one before, also a first one on which the transform
        // already stands.
        for (Vector3 point : _given)
            if (!Math::Same(point, _points.back()))
                _points.push_back(point);

        _lengths = {0};
        Vector3 last = _start;
        // Sums up the way in small straight steps, so that Apply can turn a distance into a place.
        // Three points make two stretches and 33 lengths, the first being 0. With a single point
        // the loop doesn't run, and At, which needs two, isn't called.
        for (size_t i = 1; i <= (_points.size() - 1) * steps; ++i) {
            Vector3 next = At(float(i) / steps);
            _lengths.push_back(_lengths.back() + glm::distance(last, next));
            last = next;
        }
    }
    void Apply(float share) override
    {
        if (share == 1 || _points.size() < 2)
            return Set(_points.back());
        // Curves that go beyond 0 or 1 are held at the ends of the line.
        float way = Math::Clamp(share * Length(), 0, Length());
        // Finds the step in which the distance lies, so that equal shares cover about equal
        // distances however far apart the points are. For lengths 0, 1, 3, 6 and a way of 2 it is
        // step 1, and the place is 1.5 steps along. Leaving the first and last length out of the
        // search keeps both `step` and `step + 1` in range.
        size_t step = std::upper_bound(_lengths.begin() + 1, _lengths.end() - 1, way) - _lengths.begin() - 1;
        Set(At((step + Math::InverseLerp(_lengths[step], _lengths[step + 1], way)) / steps));
    }
    float Length() const override { return _lengths.back(); }

private:
    static constexpr int steps = 16; // measured between two points

    // `place` counts in points: 2.25 is a quarter of the way from the third to the fourth. The
    // last point is reached as t = 1 of the last stretch.
    Vector3 At(float place) const
    {
        int last = int(_points.size()) - 1;
        int i = std::clamp(int(place), 0, last - 1);
        float t = place - i;
        Vector3 b = _points[i], c = _points[i + 1];
        if (!_smooth)
            return TweenValue::Mix(b, c, t);
        // A Catmull-Rom curve, which passes through b and c and takes its slopes from their
        // neighbours. At the ends of the line the missing neighbour is mirrored from the other
        // side.
        Vector3 a = i > 0 ? _points[i - 1] : 2.f * b - c;
        Vector3 d = i + 2 <= last ? _points[i + 2] : 2.f * c - b;
        return 0.5f * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t * t +
                       (3.f * b - a - 3.f * c + d) * t * t * t);
    }

    std::vector<Vector3> _given;
    std::vector<Vector3> _points;
    std::vector<float> _lengths; // of the way up to each step
    bool _smooth;
};

template <class Motion, class... Args>
Tween Start(Transform& transform, float duration, Args&&... args)
{
    return Tween::Start(transform, std::make_unique<Motion>(transform, std::forward<Args>(args)...),
                        duration);
}

int Swings(int vibrato, float duration)
{
    // `vibrato` is swings per second: 10 over half a second makes 5. At least two, as a single
    // swing would have no offset between its resting ends.
    return std::max(2, int(vibrato * duration));
}

Tween Shake(Transform& transform, Property property, Vector3 strength, float duration, int vibrato,
            float randomness, bool fadeOut)
{
    auto offset = [strength, randomness, fadeOut](int swing, float left) {
        // Drawn for each axis by itself; a randomness of 0 leaves the full strength.
        auto push = [&] { return 1 - Random::Value() * randomness / 90; };
        Vector3 pushes{push(), push(), push()};
        // The sign changes from swing to swing, so the shake crosses its resting value each time.
        return strength * pushes * (swing % 2 == 0 ? 1.f : -1.f) * (fadeOut ? left : 1);
    };
    // Linear overall, as Swing eases each stretch; another curve would crowd the swings together.
    return Start<Swing>(transform, duration, property, offset, Swings(vibrato, duration))
        .SetEase(Ease::Linear);
}
} // namespace

Tween Tween::Move(Transform& transform, Vector3 end, float duration, int axes)
{
    // The `::` is needed: within a member, plain Start would find Tween::Start.
    return ::Start<Change>(transform, duration, position, end, axes);
}

Tween Tween::MoveLocal(Transform& transform, Vector3 end, float duration, int axes)
{
    return ::Start<Change>(transform, duration, localPosition, end, axes);
}

Tween Tween::Scale(Transform& transform, Vector3 end, float duration, int axes)
{
    return ::Start<Change>(transform, duration, localScale, end, axes);
}

Tween Tween::Rotate(Transform& transform, Vector3 end, float duration, Turn turn)
{
    // Full goes through the angles as numbers, so a whole turn is really made. As a rotation, its
    // end would equal its start.
    if (turn == Turn::Full)
        return ::Start<Change>(transform, duration, euler, end, All);
    return Value(&transform, &Transform::rotation, &Transform::SetRotation, Math::Euler(end), duration);
}

Tween Tween::RotateLocal(Transform& transform, Vector3 end, float duration)
{
    return Value(&transform, &Transform::localRotation, &Transform::SetLocalRotation, Math::Euler(end),
                 duration);
}

Tween Tween::Jump(Transform& transform, Vector3 end, float height, float duration)
{
    // Linear, so that the arc rises and falls evenly in time.
    return ::Start<Hop>(transform, duration, end, height).SetEase(Ease::Linear);
}

Tween Tween::Follow(Transform& transform, std::vector<Vector3> points, float duration, Path path)
{
    return ::Start<Travel>(transform, duration, std::move(points), path == Path::Smooth);
}

Tween Tween::PunchScale(Transform& transform, Vector3 strength, float duration, int vibrato, float elasticity)
{
    auto offset = [strength, elasticity](int swing, float left) {
        // With a strength of 1, an elasticity of 0.5 and 4 swings, the offsets are 1, -0.375 and
        // 0.5.
        return strength * (swing % 2 == 0 ? left : -left * elasticity);
    };
    return ::Start<Swing>(transform, duration, localScale, offset, Swings(vibrato, duration))
        .SetEase(Ease::Linear);
}

Tween Tween::ShakePosition(Transform& transform, Vector3 strength, float duration, int vibrato,
                           float randomness, bool fadeOut)
{
    // Shakes the local position, so the object still goes along with a moving parent.
    return Shake(transform, localPosition, strength, duration, vibrato, randomness, fadeOut);
}

Tween Tween::ShakeScale(Transform& transform, Vector3 strength, float duration, int vibrato, float randomness,
                        bool fadeOut)
{
    return Shake(transform, localScale, strength, duration, vibrato, randomness, fadeOut);
}

Tween Tween::ShakeRotation(Transform& transform, Vector3 strength, float duration, int vibrato,
                           float randomness, bool fadeOut)
{
    return Shake(transform, localEuler, strength, duration, vibrato, randomness, fadeOut);
}
