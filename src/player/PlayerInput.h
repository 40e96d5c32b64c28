#pragma once

#include "engine/event/Event.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Layers.h"

#include <vector>

class CharacterMoverNavmesh;
class InputAction;
class NewControls;
class OrvanelInteractor3D;
class PlayerJumping;
struct NPlayerArrival;

/// Turns what the player does into what the hero does: walking by stick and keys, by an on-screen stick, by
/// holding a finger or the mouse where the hero should go, or by a tap on the ground.
class PlayerInput : public Component {
public:
    /// Where a finger began and where it is, in pixels, while it works the on-screen stick; else zero.
    static Event<Vector2, Vector2>& JoystickInputUpdate();

    void EnableInput();
    void DisableInput();
    bool inputEnabled() const { return _inputEnabled; }

    void OnCreate() override;
    void OnUpdate() override;

private:
    friend struct Description<PlayerInput>;

    /// A finger, or the mouse while its button is down.
    struct Pointer {
        int id = 0;
        Vector2 startPosition{0}, position{0};
        double startTime = 0; // real
        bool isTouch = false;
        bool isReleased = false;    // in this frame
        bool isOnUi = false;        // it went down on something of the screen's, and stays with that
        bool isCovered = false;     // by the loading screen: it counts as soon as that opens
        bool isInteracting = false; // that was a prompt of the interact button
    };

    static constexpr int mouse = -1;

    void UpdateInteraction(const NewControls& controls);
    void UpdatePointers(NewControls& controls);
    void Begin(Pointer& pointer);
    void GoWhereTapped(const Pointer& pointer);
    void ShowTap(Vector3 point, Vector3 normal);
    float HeldFor(const Pointer& pointer) const;

    Vector2 GetInput();
    Vector2 GetDirection(NewControls& controls);
    Vector2 DirectionTo(const Pointer& pointer);
    void OnArrival(NPlayerArrival&);
    Vector2 LeadOut(Vector2 held, const InputAction& movement);
    Vector2 StepOut(Vector2 held);

    Ref<CharacterMoverNavmesh> _mover;
    Ref<PlayerJumping> _jumping;
    Ref<OrvanelInteractor3D> _interactor;
    LayerMask _clickMask;                    // what a tap may hit
    float _touchMoveDelay = 0.2f;            // what is shorter is a tap
    Ref<SceneObject> _clickFeedbackParticle; // a template

    bool _inputEnabled = false;
    bool _isSprinting = false;
    bool _isInteracting = false;
    Vector2 _wayOut{0}; // of the door through which he came; until what is held no longer leads back
    Vector3 _cameOutAt{0};
    Vector2 _cameWith{0}; // what was held then
    bool _isAtRest = false;
    std::vector<Pointer> _pointers;
    Ref<SceneObject> _clickParticle;
};
