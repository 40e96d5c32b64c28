#include "ai/events/ITimeProvider.h"
#include "ai/minds/MindPage.h"
#include "characters/guards/ParkGuardBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "tunes/TuneReactorIndicatorWheel.h"

/// Stands still for a while; a wheel over his head shows how long. What made him stop may say for how long.
class TimedBehaviour : public ParkGuardBehaviour {
protected:
    void InternalInitialize() override
    {
        if (!_tuneIndicatorWheel)
            return;
        _tuneIndicatorWheel->SetVisible(!_hideWheelWhenNotInState, true);
        _tuneIndicatorWheel->SetInstrumentIcon(_instrumentToUse);
    }

    void InternalOnEnterState(IAIBehaviour*, IAIEvent*) override
    {
        mover().Stop();
        if (_tuneIndicatorWheel)
            _tuneIndicatorWheel->SetVisible(true, true);
        _startedTime = _timer = _timeProvider ? _timeProvider->time() : _duration;
    }

    void InternalUpdateBehaviour() override
    {
        _timer -= Time::delta();
        float left = _startedTime > 0 ? Math::Clamp01(_timer / _startedTime) : 0;
        if (_tuneIndicatorWheel)
            _tuneIndicatorWheel->SetProgress(_invertProgressDirection ? left : 1 - left);
        if (_timer <= 0)
            Complete();
    }

    void InternalOnExitState() override
    {
        if (_tuneIndicatorWheel && _hideWheelWhenNotInState)
            _tuneIndicatorWheel->SetVisible(false, true);
    }

private:
    friend struct Description<TimedBehaviour>;

    float _duration = 1;
    Ref<TuneReactorIndicatorWheel> _tuneIndicatorWheel;
    bool _hideWheelWhenNotInState = true;
    bool _invertProgressDirection = false;
    InstrumentType _instrumentToUse{};
    Ref<ITimeProvider> _timeProvider;

    float _timer = 0;
    float _startedTime = 0;
};
COMPONENT(TimedBehaviour)
    .base<ParkGuardBehaviour>()
    .field("duration", &TimedBehaviour::_duration)
    .field("tuneIndicatorWheel", &TimedBehaviour::_tuneIndicatorWheel)
    .field("hideWheelWhenNotInState", &TimedBehaviour::_hideWheelWhenNotInState)
    .field("invertProgressDirection", &TimedBehaviour::_invertProgressDirection)
    .field("instrumentToUse", &TimedBehaviour::_instrumentToUse)
    .field("timeProvider", &TimedBehaviour::_timeProvider);

static const MindWords words[] = {{"stands bewildered for {duration#} seconds", "TimedBehaviour"}};
