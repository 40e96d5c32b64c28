#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Layers.h"

#include <vector>

class Renderer;

/// Beside the main camera: what stands between it and whom it follows grows pale, and what it would bump into
/// vanishes, until they are out of the way again. Of a figure, only what is right before him: one still sees who speaks.
class ClearSight : public Component {
public:
    float height = 1.2f;   // of what must be seen, above whom it follows
    float width = 2;       // around it that must be seen too
    float opacity = 0.22f; // of what is in the way
    float figureOpacity = 0.35f;
    float closest = 3.5f;   // what is nearer to the camera vanishes
    float fadeTime = 0.3f;  // seconds
    float largestSize = 24; // larger things are land, and the camera keeps above it
    LayerMask kept{0};      // what is there never grows pale: whom one has to beware of, and fires

    void OnLateUpdate() override;
    void OnDisable() override;

private:
    struct Pale {
        Ref<Renderer> renderer;
        float alpha; // its own
        float share = 1;
        float wanted = 1; // of that share
    };

    void FindWhatIsInTheWay(const SceneObject& followed);
    void Fade(Renderer& renderer, float wanted);

    std::vector<Pale> _pale;
};
