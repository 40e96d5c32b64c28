/*
 * Changes the direction a character is asked to look in before the base class gets it. The
 * subclass's facing() picks a rule for the current state, animation events named in marks() change
 * that state, and the new rule shows at the next call of SetMoveSpeedAndDirection.
 */
#include "figures/drivers/FacingCharacterAnimation.h"

#include "engine/math/Flat.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "figures/BodyMotion.h"
#include "figures/DirectionControllers.h"

static constexpr float standing = 0.01f; // speeds up to it

void FacingCharacterAnimation::SetMoveSpeedAndDirection(float speed, Vector3 forward, bool forceSpeed)
{
    const Camera* camera = Camera::main();
    if (!camera)
        return;
    Vector3 view = Math::Flat(camera->transform().forward()), asked = Math::Flat(forward);
    Vector3 along = Math::Project(asked, view);

    Facing rule = facing(speed, glm::dot(asked, view) >= 0);
    // With view (0,0,1) and asked (1,0,1), Across leaves (1,0,0) and Onward gives (1,0,2); an away
    // of -1 then makes (1,0,-1) of the first.
    Vector3 shown = rule.side == Facing::Across   ? asked - along
                    : rule.side == Facing::Onward ? asked + along
                                                  : asked;
    if (rule.needsSide && glm::dot(shown, shown) < 1e-10f)
        shown = directionController() && directionController()->isFlipped() ? -Math::right : Math::right;
    shown += view * rule.away;

    TurnBody(rule.away != 0 && speed <= standing ? shown : Math::zero);
    BaseCharacterAnimation::SetMoveSpeedAndDirection(speed, shown, forceSpeed);
}

void FacingCharacterAnimation::TurnBody(Vector3 towards)
{
    if (auto* body = Get<TurningBody>())
        body->LookTo(towards);
}

void FacingCharacterAnimation::OnAnimationEvent(NAnimationEvent& message)
{
    BaseCharacterAnimation::OnAnimationEvent(message);
    // OnMark runs with the new state already in place, so it can call StandStill to show it.
    for (const Mark& each : marks())
        if (message.eventName == each.name)
            return OnMark(std::exchange(_overrideState, each.state) != each.state);
}
