#pragma once

#include "engine/object/Component.h"

class OrvanelInteractor3D;
class PlayerJumping;
enum class MobileInteractTypes : int;

/// Tells in every frame what the hero's buttons would do now.
class PlayerHints : public Component {
public:
    void OnLateUpdate() override;

private:
    friend struct Description<PlayerHints>;

    MobileInteractTypes InteractIcon() const;

    Ref<OrvanelInteractor3D> _interactor;
    Ref<PlayerJumping> _jumping;
};
