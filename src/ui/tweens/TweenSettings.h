#pragma once

#include "engine/assets/Asset.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/RectTransform.h"
#include "engine/tween/Tween.h"

// How panels and buttons look in each of their states. All of it moves in real time.

/// Which properties are moved.
enum class TweenSupportedType {
    Nothing = 0,
    Colour = 2,
    Fade = 4, // only where the colour isn't moved
    AnchorPosition = 8,
    SizeDelta = 16,
    LocalEularAngles = 32,
    LocalScale = 64,
    Everything = -1
};

struct TweenParametersData {
    float duration = 0.5f;
    float delay = 0;
    Ease ease = Ease::OutQuad;
    Curve easeCurve; // with Ease::Custom
};

/// How elements look in one state: colour and alpha as they are, everything else from where they were
/// authored.
struct TweenData {
    Color colour;
    float fade = 1;
    Vector2 anchorPosition{0};
    Vector2 sizeDelta{0};
    Vector3 localEularAngles{0};
    Vector3 localScale{1};

    TweenParametersData sharedParamsData;
    // For properties that have a timing of their own.
    bool colourHasParamsData = false;
    bool fadeHasParamsData = false;
    bool anchorPositionHasParamsData = false;
    bool sizeDeltaHasParamsData = false;
    bool localEularAnglesHasParamsData = false;
    bool localScaleHasParamsData = false;
    TweenParametersData colourCustomParamsData;
    TweenParametersData fadeCustomParamsData;
    TweenParametersData anchorPositionCustomParamsData;
    TweenParametersData sizeDeltaCustomParamsData;
    TweenParametersData localEularAnglesCustomParamsData;
    TweenParametersData localScaleCustomParamsData;

    const TweenParametersData& colourParamsData() const
    {
        return colourHasParamsData ? colourCustomParamsData : sharedParamsData;
    }
    const TweenParametersData& fadeParamsData() const
    {
        return fadeHasParamsData ? fadeCustomParamsData : sharedParamsData;
    }
    const TweenParametersData& anchorPositionParamsData() const
    {
        return anchorPositionHasParamsData ? anchorPositionCustomParamsData : sharedParamsData;
    }
    const TweenParametersData& sizeDeltaParamsData() const
    {
        return sizeDeltaHasParamsData ? sizeDeltaCustomParamsData : sharedParamsData;
    }
    const TweenParametersData& localEularAnglesParamsData() const
    {
        return localEularAnglesHasParamsData ? localEularAnglesCustomParamsData : sharedParamsData;
    }
    const TweenParametersData& localScaleParamsData() const
    {
        return localScaleHasParamsData ? localScaleCustomParamsData : sharedParamsData;
    }

    /// Until the last property has arrived.
    float duration() const;
};

/// How an element was authored.
struct TweenElementOriginalStateData {
    explicit TweenElementOriginalStateData(RectTransform& target);

    Ref<RectTransform> target;
    Vector2 anchorPosition;
    Vector2 sizeDelta;
    Vector3 localEulerAngles;
    Vector3 localScale;
};

class TweenSettings : public Asset {
public:
    TweenSupportedType animationTypes = TweenSupportedType::Nothing;

    bool Has(TweenSupportedType type) const { return int(animationTypes) & int(type); }

    /// Brings elements into a state, at once or moving. Each stands at the same place in its list as its
    /// original.
    void TriggerState(const std::vector<Ref<RectTransform>>& elements,
                      const std::vector<TweenElementOriginalStateData>& originals, bool isAnimating,
                      const TweenData& data, float delay = 0) const;
    void TriggerState(const std::vector<Ref<Graphic>>& graphics,
                      const std::vector<TweenElementOriginalStateData>& originals, bool isAnimating,
                      const TweenData& data, float delay = 0) const;

private:
    void PlaceElement(const TweenElementOriginalStateData& original, bool isAnimating, const TweenData& data,
                      float delay) const;
};

enum class PanelTweenStates { Show, Hide };

class PanelTweenSettings : public TweenSettings {
public:
    TweenData showData;
    TweenData hideData;

    const TweenData& GetStateData(PanelTweenStates state) const;
};

enum class ButtonTweenStates { Normal, Highlighted, Pressed, Selected, Disabled, Clicked };

class ButtonTweenSettings : public TweenSettings {
public:
    TweenData normalData;
    TweenData highlightData;
    TweenData pressedData;
    TweenData selectedData;
    TweenData disabledData;
    TweenData clickedData;

    const TweenData& GetStateData(ButtonTweenStates state) const;
};
