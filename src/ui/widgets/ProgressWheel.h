#pragma once

#include "engine/object/Component.h"

class Image;

/// A ring that fills.
class ProgressWheel : public Component {
public:
    /// Both from 0 to 1; the second is for how far it may fill.
    void SetFill(float percentage, float maxPercentage);
    void SetActive(bool active);

private:
    friend struct Description<ProgressWheel>;

    Ref<Image> _countdown;
    Ref<Image> _maxCountdown;
};
