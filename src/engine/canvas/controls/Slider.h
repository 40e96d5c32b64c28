#pragma once

#include "engine/canvas/controls/Selectable.h"
#include "engine/event/Event.h"

/// A control with a handle that is dragged along a track: pressing beside the handle brings it there.
class TrackControl : public Selectable, public IDragHandler {
public:
    enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

    RectTransform* handle() const { return _handle; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnMove(MoveDirection direction) override;
    void OnCreate() override;

protected:
    /// How far the handle is along the track, 0 to 1.
    virtual float share() const = 0;
    virtual void SetShare(float share) = 0;
    /// How much of the track the handle takes.
    virtual float handleLength() const { return 0; }
    /// One press of a direction.
    virtual float step() const { return 0.1f; }

    /// Puts the handle where the share is.
    virtual void PlaceHandle();
    int axis() const { return _direction <= Direction::RightToLeft ? 0 : 1; }
    bool isReversed() const
    {
        return _direction == Direction::RightToLeft || _direction == Direction::TopToBottom;
    }
    /// Anchors a rectangle to a stretch of the track.
    void Stretch(RectTransform* rect, float from, float to) const;

private:
    friend struct Description<TrackControl>;

    float ShareAt(const PointerEvent& event) const;

    Ref<RectTransform> _handle;
    Direction _direction = Direction::LeftToRight;
    float _grip = 0; // from the handle's share to where it was taken
};

/// Chooses a number.
class Slider : public TrackControl {
public:
    Event<float> onValueChanged;

    float value() const { return _value; }
    void SetValue(float value);

protected:
    float share() const override;
    void SetShare(float share) override;
    float step() const override;
    void PlaceHandle() override;

private:
    friend struct Description<Slider>;

    float _minValue = 0;
    float _maxValue = 1;
    bool _wholeNumbers = false;
    float _value = 0;
    Ref<RectTransform> _fill; // reaches from the track's beginning to the handle
};

/// Shows and moves the visible part of something longer.
class Scrollbar : public TrackControl {
public:
    Event<float> onValueChanged;

    float value() const { return _value; }
    void SetValue(float value);
    /// How much is visible at a time, as a share of the whole.
    float size() const { return _size; }
    void SetSize(float size);

protected:
    float share() const override { return _value; }
    void SetShare(float share) override { SetValue(share); }
    float handleLength() const override { return _size; }

private:
    friend struct Description<Scrollbar>;

    float _value = 0;
    float _size = 0.2f;
};
