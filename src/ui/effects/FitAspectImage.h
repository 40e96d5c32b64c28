#pragma once

#include "engine/object/Component.h"

/// Sizes the image on its object to the canvas without distorting the picture.
class FitAspectImage : public Component {
public:
    void Resize();

    void OnCreate() override { Resize(); }

private:
    friend struct Description<FitAspectImage>;

    // Neither leaves the picture's own size, both stretch it over the canvas.
    bool _fillWidth = false;
    bool _fillHeight = false;
};
