#include "ai/minds/MindPage.h"
#include "characters/guards/ParkGuardBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMoverNavmesh.h"

/// Looks all around once, in equal steps.
class SearchBehaviour : public ParkGuardBehaviour {
protected:
    void InternalOnEnterState(IAIBehaviour*, IAIEvent*) override
    {
        if (_degrees < 1)
            return Complete();
        mover().Stop();
        float steps = Math::ToEuler(mover().rotation()).y / float(_degrees);
        Face(float(Math::Round(steps) * _degrees));
        _stepsLeft = 360 / _degrees;
        _currentDelay = _duration;
    }

    void InternalUpdateBehaviour() override
    {
        _currentDelay -= Time::delta();
        if (_currentDelay > 0)
            return;
        if (_stepsLeft-- <= 0)
            return Complete();
        _currentDelay = _duration;
        Face(Math::ToEuler(mover().rotation()).y + float(_isClockwise ? _degrees : -_degrees));
    }

private:
    friend struct Description<SearchBehaviour>;

    void Face(float heading) { mover().SetRotation(Math::Euler({0, heading, 0})); }

    int _degrees = 90;
    float _duration = 0.5f; // of each look
    bool _isClockwise = true;

    int _stepsLeft = 0;
    float _currentDelay = 0;
};
COMPONENT(SearchBehaviour)
    .base<ParkGuardBehaviour>()
    .field("degrees", &SearchBehaviour::_degrees)
    .field("duration", &SearchBehaviour::_duration)
    .field("isClockwise", &SearchBehaviour::_isClockwise);

static const MindWords words[] = {{"looks all around", "SearchBehaviour", {{"enableFov", true}}}};
