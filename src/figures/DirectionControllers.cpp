/*
 * Chooses which side of a flat character is shown and switches meshes, outlines and mirroring to
 * match. SetDirection damps the facing it gets, lets the derived class choose a side relative to
 * the camera, and shows it if the last change is long enough ago; otherwise the update catches up.
 * The derived classes differ in how many sides they tell apart and in what they switch, and the
 * one with six builds on the one with four. A trigger can also set a facing when the hero enters.
 */
#include "figures/DirectionControllers.h"

#include "engine/animation/Animator.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"

COMPONENT(BaseCharacterDirectionController)
    .field("flipTransform", &BaseCharacterDirectionController::_flipTransform)
    .field("direction", &BaseCharacterDirectionController::_direction)
    .field("minChangeAngle", &BaseCharacterDirectionController::_minChangeAngle)
    .field("instantChangeAngle", &BaseCharacterDirectionController::_instantChangeAngle);

COMPONENT(Character2DirectionController).base<BaseCharacterDirectionController>();

COMPONENT(Character4DiagonalDirectionController)
    .base<BaseCharacterDirectionController>()
    .field("meshNE", &Character4DiagonalDirectionController::_meshNE)
    .field("meshSE", &Character4DiagonalDirectionController::_meshSE)
    .field("outlineNE", &Character4DiagonalDirectionController::_outlineNE)
    .field("outlineSE", &Character4DiagonalDirectionController::_outlineSE);

COMPONENT(Character6DirectionController)
    .base<Character4DiagonalDirectionController>()
    .field("meshE", &Character6DirectionController::_meshE)
    .field("outlineE", &Character6DirectionController::_outlineE)
    .field("skeletonNE", &Character6DirectionController::_skeletonNE)
    .field("skeletonSE", &Character6DirectionController::_skeletonSE)
    .field("skeletonE", &Character6DirectionController::_skeletonE);

COMPONENT(CharacterFaceTrigger)
    .field("character", &CharacterFaceTrigger::_character)
    .field("direction", &CharacterFaceTrigger::_direction);

Vector3 DirectionUtils::GetVector(Direction direction)
{
    switch (direction) {
    case Direction::E:
        return {1, 0, 0};
    case Direction::NE:
        return {1, 0, 1};
    case Direction::NW:
        return {-1, 0, 1};
    case Direction::W:
        return {-1, 0, 0};
    case Direction::SW:
        return {-1, 0, -1};
    case Direction::SE:
        return {1, 0, -1};
    }
    // Reached with a number that names no side; SetDirection ignores a vector of zero.
    return Math::zero;
}

// ---- Damping ----

void BaseCharacterDirectionController::SetDirection(Vector3 charDirection)
{
    Camera* camera = Camera::main();
    if (!camera || glm::dot(charDirection, charDirection) < 1e-10f)
        return;
    Vector3 facing = Math::Normalize(Math::Flat(charDirection));
    float angle = Math::SignedAngle(facing, _rememberedDirection, Math::up);
    if (std::abs(angle) > _instantChangeAngle)
        _rememberedDirection = facing;
    else if (std::abs(angle) > _minChangeAngle)
        _rememberedDirection = Math::AngleAxis(std::copysign(_minChangeAngle, angle), Math::up) * facing;

    // Gets the side that is shown now, not the one that waits, so that Choose can keep it.
    _lastSetDirection =
        GetDirection(_rememberedDirection, Math::Flat(camera->transform().forward()), _direction);
    ChangeIfDue();
}

void BaseCharacterDirectionController::OnUpdate()
{
    // Shows a side that came too soon after the last change, but not during a pause.
    if (_lastChangeFrame != 0 && !GameManager::ShuldBePaused())
        ChangeIfDue();
}

void BaseCharacterDirectionController::ChangeIfDue()
{
    // After a change in frame 100, frames 101 and 102 are refused and 103 is the first to allow
    // another.
    if (_lastSetDirection == _direction || Time::frame() - _lastChangeFrame <= 2)
        return;
    UpdateDirection(_lastSetDirection);
    _direction = _lastSetDirection;
    _lastChangeFrame = Time::frame();
}

bool BaseCharacterDirectionController::isFlipped() const
{
    return _flipTransform && _flipTransform->transform().localScale().x < 0;
}

void BaseCharacterDirectionController::Flip(bool isFlipped)
{
    // Replaces the whole scale, so this object can't have a size of its own.
    if (_flipTransform)
        _flipTransform->transform().SetLocalScale({isFlipped ? -1 : 1, 1, 1});
}

// ---- Which side ----

/// Whoever walks straight along the view keeps the side that was shown.
static Direction Choose(Vector3 facing, Vector3 forward, Direction last, Direction right, Direction left)
{
    float angle = Math::SignedAngle(forward, facing, Math::up);
    bool isAlongView = std::abs(angle) < 5 || std::abs(angle) > 175;
    // Near 0 or 180 degrees the sign of the angle flips with the slightest turn. The last side is
    // kept only if it is one of the two on offer: at 3 degrees NW stays NW, but SE becomes NE.
    if (isAlongView && (last == right || last == left))
        return last;
    return angle > 0 ? right : left;
}

Direction Character2DirectionController::GetDirection(Vector3 direction, Vector3 forward,
                                                      Direction last) const
{
    return Choose(direction, forward, last, Direction::E, Direction::W);
}

Direction Character4DiagonalDirectionController::GetDirection(Vector3 direction, Vector3 forward,
                                                              Direction last) const
{
    // Whoever faces away from the camera gets a northern side, anybody else a southern one.
    return glm::dot(direction, forward) > 0 ? Choose(direction, forward, last, Direction::NE, Direction::NW)
                                            : Choose(direction, forward, last, Direction::SE, Direction::SW);
}

Direction Character6DirectionController::GetDirection(Vector3 direction, Vector3 forward,
                                                      Direction last) const
{
    float away = glm::dot(direction, forward);
    // If both vectors have a length of one, this is the cosine, and 0.7 means about 45.6 degrees.
    // Sides are shown from there to about 134.4, the diagonals outside.
    if (away >= -0.7f && away < 0.7f)
        return Choose(direction, forward, last, Direction::E, Direction::W);
    return Character4DiagonalDirectionController::GetDirection(direction, forward, last);
}

// ---- How it is shown ----

static void Show(Renderer* renderer, bool isShown)
{
    if (renderer)
        renderer->SetEnabled(isShown);
}

void Character2DirectionController::UpdateDirection(Direction direction)
{
    Flip(direction != Direction::E);
}

void Character4DiagonalDirectionController::UpdateDirection(Direction direction)
{
    bool isNorth = direction == Direction::NE || direction == Direction::NW;
    bool isSouth = direction == Direction::SE || direction == Direction::SW;
    Show(_meshNE, isNorth);
    Show(_outlineNE, isNorth);
    Show(_meshSE, isSouth);
    Show(_outlineSE, isSouth);
    // This class never chooses W itself, but the one with six sides calls this for its own W.
    Flip(direction == Direction::NW || direction == Direction::SW || direction == Direction::W);
}

void Character6DirectionController::UpdateDirection(Direction direction)
{
    // For E and W this hides both diagonal meshes, as neither north nor south applies, and sets
    // the mirroring.
    Character4DiagonalDirectionController::UpdateDirection(direction);
    bool isSide = direction == Direction::E || direction == Direction::W;
    Show(_meshE, isSide);
    Show(_outlineE, isSide);

    bool isNorth = direction == Direction::NE || direction == Direction::NW;
    if (Animator* shown = isSide ? _skeletonE : isNorth ? _skeletonNE : _skeletonSE) {
        // It may have rested while its side was hidden, and would otherwise show an old pose until
        // visibility is next applied.
        shown->isUnseen = false;
        shown->Step(0); // in its present pose from this frame on
    }
}

void CharacterFaceTrigger::OnHeroEnter()
{
    // Takes the usual way, so damping and the wait between changes apply. The direction is one in
    // the world, and the side that appears depends on the camera.
    if (_character)
        _character->SetDirection(DirectionUtils::GetVector(_direction));
}
