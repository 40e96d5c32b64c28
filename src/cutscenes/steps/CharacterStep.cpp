/*
 * Hides, shows and walks the character of a cutscene step. For a walk, the step registers itself
 * with the mover as both target and speed modifier, then looks once a frame whether the mover has
 * reported its arrival through OnHitTarget. Cleanup takes both registrations back, so it has to
 * follow a walk however that ended.
 */
#include "cutscenes/steps/CharacterStep.h"

#include "engine/object/Describe.h"
#include "engine/run/Time.h"

COMPONENT(CharacterStep)
    .base<CutsceneStep>()
    .field("mover", &CharacterStep::_mover)
    .field("moverProvider", &CharacterStep::_moverProvider)
    .field("target", &CharacterStep::_target)
    .field("enableOnStart", &CharacterStep::_enableOnStart)
    .field("disableOnLoadLevel", &CharacterStep::_disableOnLoadLevel)
    .field("disableOnEnd", &CharacterStep::_disableOnEnd);

CharacterMover* CharacterStep::activeMover()
{
    // The provider goes before the authored mover, even if it has none to give; an empty result
    // isn't kept, so the next call asks again.
    if (!_activeMover)
        _activeMover = _moverProvider ? _moverProvider->mover() : _mover.get();
    return _activeMover;
}

/// It waits out of sight for its cutscene.
void CharacterStep::OnStart()
{
    if (_enableOnStart && _disableOnLoadLevel && activeMover())
        activeMover()->object().SetActive(false);
}

CharacterMover* CharacterStep::Appear()
{
    CharacterMover* mover = activeMover();
    if (mover && _enableOnStart)
        mover->object().SetActive(true);
    return mover;
}

void CharacterStep::Cleanup()
{
    if (_disableOnEnd && activeMover())
        activeMover()->object().SetActive(false);
}

// ---- Walking ----

COMPONENT(WalkingStep)
    .base<CharacterStep>()
    .field("speedModifier", &WalkingStep::_speedModifier)
    .field("setTargetRotationOnEnd", &WalkingStep::_setTargetRotationOnEnd);

Routine WalkingStep::Walk(bool endsWhenTakenOver)
{
    Ref<CharacterMover> mover = Appear();
    if (!mover)
        co_return;
    // Cleared before the mover knows its target, or the arrival of an earlier run would end this
    // walk at once.
    _hasArrived = false;
    mover->SetTargetOverrider(this);
    mover->AddSpeedModifier(this);

    constexpr int patience = 10; // frames without movement, of those in which the game's time goes on
    Vector3 place = mover->position();
    // Ten still frames in a row are borne and the eleventh ends the walk; any movement starts the
    // count again.
    for (int still = 0; !_hasArrived && still <= patience;) {
        co_await NextFrame{};
        // The character can vanish during the wait, so it is checked again after each frame.
        if (!mover || (endsWhenTakenOver && mover->hasPositionOverrider()))
            co_return;
        if (!Math::Same(mover->position(), place))
            still = 0;
        else if (Time::delta() > 0)
            ++still;
        place = mover->position();
    }
}

void WalkingStep::OnHitTarget(CharacterMover& mover)
{
    if (_setTargetRotationOnEnd && _target)
        mover.SetForward(_target->transform().forward());
    _hasArrived = true;
}

void WalkingStep::Cleanup()
{
    if (CharacterMover* mover = activeMover()) {
        mover->RemoveTargetOverrider(this);
        mover->RemoveSpeedModifier(this);
    }
    CharacterStep::Cleanup();
}
