/*
 * Drives the hero's facing, freezing and skins. Start marks in his animations put _overrideState
 * into one of three facing states and end marks bring it back to None; facing() looks up the rule
 * for it. OnStart prepares the skin changers and listens for the park's status, which stands him
 * still when the park is complete.
 */
#include "figures/drivers/OrvanelCharacterAnimation.h"

#include "core/contracts/Contracts.h"
#include "core/messages/ParkMessages.h"
#include "engine/object/Describe.h"
#include "figures/looks/OrvanelSkinChanger.h"

COMPONENT(OrvanelCharacterAnimation)
    .base<BaseCharacterAnimation>()
    .field("orvanelFreezeParticles", &OrvanelCharacterAnimation::_orvanelFreezeParticles);

void OrvanelCharacterAnimation::OnStart()
{
    FacingCharacterAnimation::OnStart();
    Messenger::AddListener<NParkStatusChanged, &OrvanelCharacterAnimation::OnParkStatusChanged>(this);
    for (OrvanelSkinChanger* each : skinChangers())
        if (each)
            each->Initialize();
}

void OrvanelCharacterAnimation::SetMoveSpeedAndDirection(float speed, Vector3 forward, bool)
{
    // The caller's forceSpeed is dropped and true passed on, even for StandStill, which asks for
    // false.
    FacingCharacterAnimation::SetMoveSpeedAndDirection(speed, forward, true);
}

FacingCharacterAnimation::Facing OrvanelCharacterAnimation::facing(float, bool)
{
    // Indexed by _overrideState, so the rows must keep the order of OverrideState and a new state
    // needs its own: CRANK_START leads to NorthEastNorthWest, value 3, and so to the last row.
    static constexpr Facing facings[] = {
        {}, {Facing::Across, true}, {Facing::Across, true, -2}, {Facing::Onward, true, 2}};
    return facings[_overrideState];
}

std::span<const FacingCharacterAnimation::Mark> OrvanelCharacterAnimation::marks() const
{
    static constexpr Mark marks[] = {
        {"JUMP_ENTER", EastWest},
        {"HIDE_ENTER", EastWest},
        {"LAY_DOWN_START", EastWest},
        {"SIGN_DISSOLVE_START", EastWest},
        {"COLLECT_START", SouthEastSouthWest},
        {"FREEZE_START", SouthEastSouthWest},
        {"WIPE_HANDS_START", SouthEastSouthWest},
        {"CRANK_START", NorthEastNorthWest},
        {"JUMP_COMPLETE", None},
        {"HIDE_COMPLETE", None},
        {"LAY_DOWN_END", None},
        {"SIGN_DISSOLVE_END", None},
        {"COLLECT_END", None},
        {"FREEZE_END", None},
        {"WIPE_HANDS_END", None},
        {"CRANK_END", None},
    };
    return marks;
}

void OrvanelCharacterAnimation::StartFreeze()
{
    // Set here so that the facing rule holds before the FREEZE_START mark arrives; FREEZE_END
    // takes it back.
    _overrideState = SouthEastSouthWest;
    SetTrigger("freeze");
    if (_orvanelFreezeParticles)
        _orvanelFreezeParticles->Trigger();
}

void OrvanelCharacterAnimation::SetLanternSkin(bool enabled)
{
    for (OrvanelSkinChanger* each : skinChangers())
        if (each)
            each->SetLanternSkin(enabled);
}

void OrvanelCharacterAnimation::OnParkStatusChanged(NParkStatusChanged& message)
{
    // Goes round the facing rule, which outside None would give him a side even for a zero
    // direction.
    if (message.status == ParkStatus::Complete)
        BaseCharacterAnimation::SetMoveSpeedAndDirection(0, Math::zero, true);
}
