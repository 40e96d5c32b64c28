#pragma once

#include "engine/object/EnumNames.h"

/// How a change is spread over its time. `In` starts gently, `Out` ends gently.
enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
    Custom, // an authored curve
};

ENUM_NAMES(Ease, {Ease::Linear, "Linear"}, {Ease::InSine, "InSine"}, {Ease::OutSine, "OutSine"},
           {Ease::InOutSine, "InOutSine"}, {Ease::InQuad, "InQuad"}, {Ease::OutQuad, "OutQuad"},
           {Ease::InOutQuad, "InOutQuad"}, {Ease::InCubic, "InCubic"}, {Ease::OutCubic, "OutCubic"},
           {Ease::InOutCubic, "InOutCubic"}, {Ease::InQuart, "InQuart"}, {Ease::OutQuart, "OutQuart"},
           {Ease::InOutQuart, "InOutQuart"}, {Ease::InQuint, "InQuint"}, {Ease::OutQuint, "OutQuint"},
           {Ease::InOutQuint, "InOutQuint"}, {Ease::InExpo, "InExpo"}, {Ease::OutExpo, "OutExpo"},
           {Ease::InOutExpo, "InOutExpo"}, {Ease::InCirc, "InCirc"}, {Ease::OutCirc, "OutCirc"},
           {Ease::InOutCirc, "InOutCirc"}, {Ease::InBack, "InBack"}, {Ease::OutBack, "OutBack"},
           {Ease::InOutBack, "InOutBack"}, {Ease::InElastic, "InElastic"}, {Ease::OutElastic, "OutElastic"},
           {Ease::InOutElastic, "InOutElastic"}, {Ease::InBounce, "InBounce"}, {Ease::OutBounce, "OutBounce"},
           {Ease::InOutBounce, "InOutBounce"}, {Ease::Custom, "Custom"})

inline constexpr float usualOvershoot = 1.70158f; // a tenth of the way

/// The share of the change that is done after a share of the time, both 0 to 1. The `Back` kinds go beyond.
float Eased(Ease ease, float share, float overshoot = usualOvershoot);
