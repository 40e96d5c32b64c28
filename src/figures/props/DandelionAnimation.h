#pragma once

#include "engine/object/Component.h"

class Animator;
class MeshRenderer;

/// A dandelion that loses its seeds.
class DandelionAnimation : public Component {
public:
    void Impact();
    void HidePappus();

private:
    friend struct Description<DandelionAnimation>;

    Ref<Animator> _dandelionAnimator;
    Ref<MeshRenderer> _pappusRenderer; // the seeds
};
