#pragma once

#include "engine/object/Component.h"

class CharacterMoverNavmesh;
class SpriteRenderer;
struct CPlayerAllowJump;

/// The hero's jump button, and the marker of where it would lead.
class PlayerJumping : public Component {
public:
    void OnJumpInput();

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    friend struct Description<PlayerJumping>;

    void OnAllowJump(CPlayerAllowJump& command);
    void OnJumpingChanged(bool isJumping);
    bool ShowJumpMarker();

    Ref<CharacterMoverNavmesh> _mover;
    Ref<SceneObject> _jumpMarker; // shown where a jump would lead
    Ref<SpriteRenderer> _jumpMarkerSprite;
    bool _canJump = true;
};
