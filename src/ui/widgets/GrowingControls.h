#pragma once

#include "engine/canvas/controls/Slider.h"
#include "engine/tween/TweenSlot.h"
#include "ui/widgets/SelectableNotifying.h"

// Controls that grow while the player is at them, in real time. Each measures itself when it is created.

/// What those that grow as a whole have in common.
class SelectableGrowing : public SelectableNotifying {
public:
    /// Moves to so much more than its size at rest.
    void ScaleBtn(float growth);

    void OnCreate() override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnDisable() override;

protected:
    friend struct Description<SelectableGrowing>;

    virtual Vector2 extent() const = 0;
    virtual void SetExtent(Vector2 extent) = 0;
    /// How much it grows, from its width at rest.
    virtual float GrowthOf(float width) const = 0;

private:
    float _tweenTime = 0.2f;

    Vector2 _oriScale{1};
    float _growScale = 0;
    TweenSlot _scaleTween;
};

/// Grows its scale, by about a third.
class SelectableLocalScaly : public SelectableGrowing {
public:
    void OnSelect() override;

protected:
    Vector2 extent() const override { return transform().localScale(); }
    void SetExtent(Vector2 extent) override;
    float GrowthOf(float width) const override;
};

/// Grows its rectangle, on all sides alike.
class SelectableScaly : public SelectableGrowing {
protected:
    Vector2 extent() const override { return RectTransform::Of(object()).sizeDelta(); }
    void SetExtent(Vector2 extent) override { RectTransform::Of(object()).SetSizeDelta(extent); }
    float GrowthOf(float width) const override;
};

class ScrollbarSelecty;
class SliderSelecty;

/// A track whose handle widens and lights up.
template <class Track>
class Selecty : public Track {
public:
    void ScaleHandle(float width);
    void AlphaHandle(float alpha);

    void OnCreate() override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

protected:
    explicit Selecty(float growth) : _growth(growth) {}
    void Grow() { ScaleHandle(_oriScale.x + _growScale); }
    void Shrink() { ScaleHandle(_oriScale.x); }

private:
    friend struct Description<ScrollbarSelecty>;
    friend struct Description<SliderSelecty>;

    void Light(bool isInUse);

    float _alphaDeselected = 0.5f;
    float _tweenTime = 0.2f;

    const float _growth; // as a share of the handle's width
    Vector2 _oriScale{0};
    float _growScale = 0;
    Ref<CanvasGroup> _cG; // on the handle
    TweenSlot _scaleTween;
    TweenSlot _alphaTween;
};

class ScrollbarSelecty : public Selecty<Scrollbar> {
public:
    ScrollbarSelecty() : Selecty(0.125f) {}
};

class SliderSelecty : public Selecty<Slider>, public ISelectableNotifying {
public:
    SliderSelecty() : Selecty(0.25f) {}

    void OnSelect() override;
    void OnDeselect() override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
};
