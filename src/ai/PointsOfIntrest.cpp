/*
 * Keeps for each detector a list of the switched-on zones it is in, from which the closest can be
 * asked for. A zone gets into the list when a detector enters it while it is active, or when it is
 * switched on with detectors already inside; leaving and switching off take it out again. The
 * timed effect at the end switches a zone on for some seconds and sets a bool on characters'
 * animations meanwhile.
 */
#include "ai/PointsOfIntrest.h"

#include "core/contracts/Contracts.h"
#include "core/utils/Nearest.h"
#include "engine/animation/AnimationNames.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterAnimation.h"

COMPONENT(PointOfIntrestDettector);
COMPONENT(PointOfIntrestZone)
    .field("standingTarget", &PointOfIntrestZone::_standingTarget)
    .field("lookAtTarget", &PointOfIntrestZone::_lookAtTarget)
    .call("SetActive", &PointOfIntrestZone::SetActive);

PointOfIntrestZone* PointOfIntrestDettector::GetClosest(Vector3 position) const
{
    return Nearest(_pointsOfIntrest, position);
}

void PointOfIntrestDettector::RemovePOI(PointOfIntrestZone& zone)
{
    // A detector that leaves an inactive zone comes here too, so a zone that isn't in the list is
    // no error.
    auto found = std::find(_pointsOfIntrest.begin(), _pointsOfIntrest.end(), &zone);
    if (found != _pointsOfIntrest.end())
        _pointsOfIntrest.erase(found);
}

void PointOfIntrestZone::SetActive(bool active)
{
    // AddPOI doesn't look for duplicates, so switching on twice has to stop here; otherwise one
    // RemovePOI would leave a second entry behind.
    if (std::exchange(_active, active) == active)
        return;
    for (PointOfIntrestDettector* each : elements())
        active ? each->AddPOI(*this) : each->RemovePOI(*this);
}

void PointOfIntrestZone::OnAddInternal(PointOfIntrestDettector& detector, Collider&)
{
    if (_active)
        detector.AddPOI(*this);
}

Vector3 PointOfIntrestZone::targetPosition() const
{
    return (_standingTarget ? _standingTarget->transform() : transform()).position();
}

Vector3 PointOfIntrestZone::lookDirection() const
{
    if (!_standingTarget || !_lookAtTarget)
        return Math::zero;
    return Math::Normalize(_lookAtTarget->transform().position() - _standingTarget->transform().position());
}

/// Makes a place interesting for a while, and lets characters show that something is up there.
struct PoliceOfficerPointOfIntrestTimedEffect : Component, IResettableTriggerEffect {
    void Trigger() override { Start(Attract()); }

    void ResetToState(bool) override
    {
        // A routine stopped in its wait doesn't reach its own SetState(false), so the next line
        // does that for it.
        StopRoutines();
        SetState(false);
    }

    Routine Attract()
    {
        SetState(true);
        co_await Seconds{_time};
        SetState(false);
    }

    void SetState(bool state)
    {
        if (_poiZone)
            _poiZone->SetActive(state);
        for (const Ref<CharacterAnimation>& each : _characters)
            if (each)
                each->SetState(_animatorBoolName, state);
    }

    float _time = 0; // seconds
    Ref<PointOfIntrestZone> _poiZone;
    std::vector<Ref<CharacterAnimation>> _characters;
    AnimationParameter _animatorBoolName;
};

COMPONENT(PoliceOfficerPointOfIntrestTimedEffect)
    .field("time", &PoliceOfficerPointOfIntrestTimedEffect::_time)
    .needs("poiZone", &PoliceOfficerPointOfIntrestTimedEffect::_poiZone)
    .field("characters", &PoliceOfficerPointOfIntrestTimedEffect::_characters)
    .field("animatorBoolName", &PoliceOfficerPointOfIntrestTimedEffect::_animatorBoolName);
