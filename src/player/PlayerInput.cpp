#include "player/PlayerInput.h"

#include "core/messages/PlayerMessages.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/EventSystem.h"
#include "engine/input/Touchscreen.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/ShaderValues.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "engine/window/Screen.h"
#include "input/InputManager.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"
#include "levels/GameManager.h"
#include "levels/screens/UIController.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerJumping.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "text/settings/SettingsManager.h"
#include "ui/panels/PreloaderRootPanel.h"

COMPONENT(PlayerInput)
    .order(-10) // before the hero moves
    .needs("mover", &PlayerInput::_mover)
    .needs("jumping", &PlayerInput::_jumping)
    .needs("interactor", &PlayerInput::_interactor)
    .field("clickMask", &PlayerInput::_clickMask)
    .field("touchMoveDelay", &PlayerInput::_touchMoveDelay)
    .field("clickFeedbackParticle", &PlayerInput::_clickFeedbackParticle);

Event<Vector2, Vector2>& PlayerInput::JoystickInputUpdate()
{
    static PerRun<Event<Vector2, Vector2>> event;
    return *event;
}

static NewControls* Controls()
{
    return InputManager::hasInstance() ? InputManager::instance()->input() : nullptr;
}

static bool IsOnScreen(Vector2 position)
{
    return Rect{0, 0, float(Screen::width()), float(Screen::height())}.Contains(position);
}

void PlayerInput::OnCreate()
{
    Messenger::AddPersistentListener<NPlayerArrival, &PlayerInput::OnArrival>(this);
}

void PlayerInput::EnableInput()
{
    _inputEnabled = true;
    _mover->SetInput(this, [this] { return GetInput(); });
}

void PlayerInput::DisableInput()
{
    _inputEnabled = false;
    _mover->SetInput(nullptr, {});
    if (_clickParticle)
        _clickParticle->SetActive(false);
}

void PlayerInput::OnUpdate()
{
    NewControls* controls = Controls();
    bool isReading = UIController::hasInstance() && UIController::instance()->HasActiveTabPanels();
    if (GameManager::ShuldBePaused(true) || UIController::isInCriticalDialogue() || isReading ||
        !_inputEnabled || !controls) {
        _pointers.clear();
        // He lets go with the button also now; pressing it again means something else until he may act.
        if (_isInteracting && !(controls && controls->Roaming.Interact.isPressed()))
            _interactor->OnInteractEnd();
        return _mover->Stop();
    }
    UpdatePointers(*controls);
    for (const Pointer& pointer : _pointers)
        if (pointer.isReleased)
            GoWhereTapped(pointer);

    UpdateInteraction(*controls);
    if (controls->Roaming.Jump.WasPressedThisFrame())
        _jumping->OnJumpInput();
    bool isSprinting = controls->Roaming.Sprint.isPressed();
    if (std::exchange(_isSprinting, isSprinting) != isSprinting)
        _mover->SetSprinting(isSprinting);
}

void PlayerInput::UpdateInteraction(const NewControls& controls)
{
    bool isInteracting = controls.Roaming.Interact.isPressed() ||
                         std::any_of(_pointers.begin(), _pointers.end(), [](const Pointer& each) {
                             return each.isInteracting && !each.isReleased;
                         });
    if (std::exchange(_isInteracting, isInteracting) == isInteracting)
        return;
    if (isInteracting)
        _interactor->OnInteractBegin();
    else
        _interactor->OnInteractEnd();
}

// ---- Fingers and the mouse ----

void PlayerInput::UpdatePointers(NewControls& controls)
{
    std::erase_if(_pointers, [](const Pointer& each) { return each.isReleased; });
    std::vector<Pointer> before = std::exchange(_pointers, {});
    auto add = [&](Pointer pointer) {
        auto known = std::find_if(before.begin(), before.end(), [&](const Pointer& each) {
            return each.id == pointer.id && (!pointer.isTouch || each.startTime == pointer.startTime);
        });
        if (known == before.end() || known->isCovered) {
            Begin(pointer);
        } else {
            pointer.startPosition = known->startPosition;
            pointer.startTime = known->startTime;
            pointer.isOnUi = known->isOnUi;
            pointer.isInteracting = known->isInteracting;
        }
        _pointers.push_back(pointer);
    };

    for (const Touch& touch : Touchscreen::touches())
        if (touch.phase != Touch::Phase::Canceled)
            add({touch.id, touch.startPosition, touch.position, touch.startTime, true,
                 touch.phase == Touch::Phase::Ended});
    const InputAction& click = controls.Roaming.Click;
    if (_pointers.empty() && (click.isPressed() || click.WasReleasedThisFrame())) {
        Vector2 position = controls.Roaming.ClickPosition.Read();
        add({mouse, position, position, Time::realNow(), false, !click.isPressed()});
    }
}

void PlayerInput::Begin(Pointer& pointer)
{
    for (const RaycastHit& hit : EventSystem::HitTest(pointer.position)) {
        pointer.isOnUi = true;
        pointer.isCovered |= hit.object->GetInParents<PreloaderRootPanel>() != nullptr;
        auto* icon = hit.object->Get<OrvanelMobilePromptIcon>();
        if (!icon)
            continue;
        if (icon->lastType() == MobileInteractTypes::Jump || icon->lastType() == MobileInteractTypes::Climb)
            _jumping->OnJumpInput();
        else
            pointer.isInteracting = true;
        return;
    }
}

float PlayerInput::HeldFor(const Pointer& pointer) const
{
    return float(Time::realNow() - pointer.startTime);
}

void PlayerInput::GoWhereTapped(const Pointer& pointer)
{
    const Camera* camera = Camera::main();
    if ((pointer.isTouch && SettingsManager::joystickEnabled) || HeldFor(pointer) > _touchMoveDelay ||
        pointer.isOnUi || !camera || !IsOnScreen(pointer.position) ||
        !EventSystem::HitTest(pointer.position).empty())
        return;
    std::optional<Hit> hit =
        Physics::RayCast(camera->ScreenRay(pointer.position), Physics::endless, _clickMask);
    if (!hit)
        return;
    _mover->SetTarget(hit->point, true, 0);
    ShowTap(hit->point, hit->normal);
}

void PlayerInput::ShowTap(Vector3 point, Vector3 normal)
{
    if (!_clickFeedbackParticle)
        return;
    if (!_clickParticle)
        _clickParticle = &Clone(*_clickFeedbackParticle);
    _clickParticle->SetActive(true);
    _clickParticle->transform().SetPose(point, Math::FromTo(Math::up, normal));
    if (auto* animator = _clickParticle->Get<Animator>())
        animator->Play("click");
}

// ---- The way to walk ----

Vector2 PlayerInput::GetInput()
{
    NewControls* controls = Controls();
    if (!_inputEnabled || !controls)
        return {};
    Vector2 direction = LeadOut(GetDirection(*controls), controls->Roaming.Movement);
    static const ValueName playerDirection("_GlobalPlayerDir");
    constexpr float smoothing = 0.05f; // the share of the way that what is shown goes each time
    Vector4 shown = ShaderValues::global().Vector(playerDirection);
    shown += (Vector4(direction, 0, 0) - shown) * smoothing;
    ShaderValues::global().SetVector(playerDirection, {shown.x, shown.y, 0, 0});
    return direction;
}

static Vector2 Stick(Vector2 pixels)
{
    constexpr float reach = 0.2f; // of the screen's height: there the stick is at its end
    Vector2 direction = pixels / (reach * float(Screen::height()));
    return direction / std::max(1.0f, glm::length(direction));
}

Vector2 PlayerInput::GetDirection(NewControls& controls)
{
    constexpr float stickSide = 0.66f; // of the screen, from the left: there a finger works the stick
    bool isTouched = !_pointers.empty() && _pointers[0].isTouch;
    Vector2 direction = isTouched ? Vector2(0) : controls.Roaming.Movement.Read();
    if (direction == Vector2(0))
        for (const Pointer& pointer : _pointers) {
            if (pointer.isOnUi || pointer.isReleased)
                continue;
            if (pointer.isTouch && SettingsManager::joystickEnabled) {
                if (pointer.startPosition.x > stickSide * float(Screen::width()))
                    continue;
                JoystickInputUpdate()(pointer.startPosition, pointer.position);
                return Stick(pointer.position - pointer.startPosition);
            }
            if (HeldFor(pointer) >= _touchMoveDelay && IsOnScreen(pointer.position))
                return DirectionTo(pointer);
        }
    if (SettingsManager::joystickEnabled)
        JoystickInputUpdate()({}, {});
    return direction;
}

Vector2 PlayerInput::DirectionTo(const Pointer& pointer)
{
    const Camera* camera = Camera::main();
    if (!camera)
        return {};
    if (_mover->hasTarget() || _mover->hasPositionOverrider())
        _mover->Stop();
    return Stick(pointer.position - Vector2(camera->WorldToScreen(_mover->position())));
}

// ---- Out of a door ----

/// With which the hero went into the door, or has been led since. Static, as each level has a hero of its own.
static PerRun<Vector2> heldBefore;

void PlayerInput::OnArrival(NPlayerArrival&)
{
    Vector3 forward = _mover->forward();
    _wayOut = Math::Normalize(Vector2(forward.x, forward.z));
    _cameOutAt = _mover->position();
    _cameWith = {};
    _isAtRest = false;
}

/// What the player still holds as he comes out of a door may lead the hero straight back. He is led out then, until the
/// player lets go or steers elsewhere.
Vector2 PlayerInput::LeadOut(Vector2 held, const InputAction& movement)
{
    if (_wayOut == Vector2(0)) {
        if (movement.enabled())
            *heldBefore = held;
        return held;
    }
    bool isTurnedRound = glm::dot(held, *heldBefore) < 0; // he wants to go back
    if (!isTurnedRound && glm::dot(held, _wayOut) < -0.1f) {
        *heldBefore = held;
        return StepOut(held);
    }
    // Only the frame after the controls were switched on tells what is held; a finger or the mouse take their time.
    auto isNew = [this](const Pointer& each) { return each.isCovered || HeldFor(each) < _touchMoveDelay; };
    bool isAtRest =
        held == Vector2(0) && movement.enabled() && std::none_of(_pointers.begin(), _pointers.end(), isNew);
    if (held != Vector2(0) || (std::exchange(_isAtRest, isAtRest) && isAtRest))
        _wayOut = {};
    return held;
}

/// He takes a few steps, and stands. Once the player has clearly turned what he holds, he gets aside at least.
Vector2 PlayerInput::StepOut(Vector2 held)
{
    constexpr float steps = 2.5f;
    constexpr float nearlyAlong = 0.85f, slightly = 0.4f; // nobody holds a stick quite still
    if (_cameWith == Vector2(0))
        _cameWith = Math::Normalize(held);
    if (glm::distance(_mover->position(), _cameOutAt) < steps)
        return _wayOut;
    Vector2 aside = held - glm::dot(held, _wayOut) * _wayOut;
    bool isTurned = glm::dot(Math::Normalize(held), _cameWith) < nearlyAlong;
    return isTurned && glm::length(aside) > slightly ? aside : Vector2(0);
}
