#include "core/contracts/Requirements.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"

/// Undoes completions some time after one, unless something blocks it; then some time after that has cleared.
struct CompleteResetTimer : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _trigger->OnComplete().Add(this, &CompleteResetTimer::OnComplete);
        co_return;
    }

    /// It may have been complete in the saved game. By now everybody hears of its reset.
    Routine ManualStart() override
    {
        if (_trigger->isComplete())
            OnComplete();
        co_return;
    }

    void OnComplete()
    {
        if (_delayTime <= 0 && !IsAnySatisfied(_resetBlockers))
            Reset();
        else
            Start(ResetLater());
    }

    Routine ResetLater()
    {
        co_await Seconds{_delayTime};
        if (IsAnySatisfied(_resetBlockers)) {
            co_await Until{[this] { return !IsAnySatisfied(_resetBlockers); }};
            co_await Seconds{_clearedBlockDelayTime};
        }
        Reset();
    }

    void Reset()
    {
        for (const Ref<IResetableCompletable>& each : std::vector(_resetables))
            if (each)
                each->ResetCompleteness();
    }

    Ref<ICompletable> _trigger;
    float _delayTime = 0; // seconds
    float _clearedBlockDelayTime = 0;
    std::vector<Ref<IResetableCompletable>> _resetables;
    std::vector<Ref<IInteractionRequirement>> _resetBlockers;
};

COMPONENT(CompleteResetTimer)
    .needs("trigger", &CompleteResetTimer::_trigger)
    .field("delayTime", &CompleteResetTimer::_delayTime)
    .field("clearedBlockDelayTime", &CompleteResetTimer::_clearedBlockDelayTime)
    .field("resetables", &CompleteResetTimer::_resetables)
    .field("resetBlockers", &CompleteResetTimer::_resetBlockers);

/// Satisfied once its requirements have been so for a while without a change.
struct RequirementSattisfactionDellay : Component, INotifyingInteractionRequirement, IOrvanelBehaviour {
    bool isSatisfied() const override { return _timer == 0; }
    Event<>& onChanged() override { return _onChanged; }

    Routine ManualAwake() override
    {
        _requirements.ForEachValue([this](INotifyingInteractionRequirement& each) {
            each.onChanged().Add(this, &RequirementSattisfactionDellay::OnRequirementsChanged);
        });
        _timer = _requirements.IsAllSatisfied() ? 0 : unsatisfied;
        co_return;
    }

    void OnRequirementsChanged()
    {
        if (!_requirements.IsAllSatisfied()) {
            if (std::exchange(_timer, unsatisfied) == 0)
                _onChanged();
        } else if (_timer != 0) {
            _timer = _satisfactionDellay;
        }
    }

    void OnUpdate() override
    {
        if (_timer <= 0)
            return;
        _timer = std::max(_timer - Time::delta(), 0.0f);
        if (_timer == 0)
            _onChanged();
    }

    static constexpr float unsatisfied = -1;

    float _satisfactionDellay = 1; // seconds
    NotifyingRequirementsList _requirements;
    float _timer = unsatisfied; // seconds left; none when it is satisfied
    Event<> _onChanged;
};

COMPONENT(RequirementSattisfactionDellay)
    .field("satisfactionDellay", &RequirementSattisfactionDellay::_satisfactionDellay)
    .field("requirements", &RequirementSattisfactionDellay::_requirements);

/// Its object is there from the start of the level, or not, as a requirement says.
struct StartEnabler : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        object().SetActive(_enableOnStartRequirement->isSatisfied());
        co_return;
    }

    Ref<IInteractionRequirement> _enableOnStartRequirement;
};

COMPONENT(StartEnabler).needs("enableOnStartRequirement", &StartEnabler::_enableOnStartRequirement);
