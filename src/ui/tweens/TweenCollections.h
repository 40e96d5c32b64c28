#pragma once

#include "ui/tweens/TweenSettings.h"

#include <optional>

enum class TweenComponentTypes { None, RectTransform, Graphics };

/// Elements that move together with their panel or button.
class TweenCollection {
public:
    std::vector<Ref<RectTransform>> elements;
    std::vector<Ref<Graphic>> graphics; // unless the type says that it has rectangles

protected:
    /// Notes how the elements were authored; all states are relative to that.
    void Capture();
    void Trigger(const TweenSettings& settings, const TweenData& data, bool isAnimating, float delay);

    TweenComponentTypes _animType = TweenComponentTypes::None;

private:
    std::vector<TweenElementOriginalStateData> _elementsOrgState;
};

class PanelTweenCollection : public TweenCollection {
public:
    Ref<PanelTweenSettings> settings; // does nothing without

    void Initialise() { Capture(); }
    void TriggerTweens(PanelTweenStates state, bool isAnimating, float delay = 0);
    void KillTweens();
    float GetAnimationDuration(PanelTweenStates state) const;

private:
    friend struct Description<PanelTweenCollection>;
};

class ButtonTweenCollection : public TweenCollection {
public:
    Ref<ButtonTweenSettings> settings; // does nothing without

    void Initialise();
    /// Nothing happens when that is its state already.
    void TriggerTweens(ButtonTweenStates state, bool isAnimating);
    float GetAnimationDuration(ButtonTweenStates state) const;

private:
    std::optional<ButtonTweenStates> _state;
};
