#pragma once

#include "engine/event/Event.h"
#include "engine/input/InputAction.h"
#include "engine/run/Routine.h"

#include <span>

/// A control that the player can replace.
struct RemappableControl {
    const char* action;       // "Map/Action"
    const char* keyPath = ""; // of the binding, where the action has several
    const char* padPath = "";

    ActionMap::Place Find(const InputActions& controls, bool isKey) const;
};

/// In the order of the settings screen.
std::span<const RemappableControl> RemappableControls();

/// What the authored controls lack so that the game could be played with them; empty when all is there.
std::string FindProblemOfControls();

/// Puts the control that the player presses next in the place of another. Nothing changes before it is
/// decided.
class Rebinding : public Object {
public:
    enum class Result {
        Bound,
        Refused,   // by a control that must stay what it is
        Cancelled, // by Escape
        Taken      // another action has the control: waits for `Swap` or `Cancel`
    };

    explicit Rebinding(const InputActions& controls) : _controls(controls) {}
    ~Rebinding() override { Cancel(); }

    Event<Result> onResult;

    bool isRunning() const { return _place.has_value(); }
    /// No action hears of that press, and this one of none until it has ended.
    void Start(ActionMap::Place place);
    /// The other action gets the old control.
    void Swap();
    /// Leaves all as it was.
    void Cancel();

private:
    bool Hear(const InputControl& control);
    Routine Decide(std::string path);
    std::optional<ActionMap::Place> FindOther(const std::string& path) const;
    void End(Result result);

    const InputActions& _controls;
    std::optional<ActionMap::Place> _place;
    bool _wasEnabled = false;
    RoutineHandle _decision;
    std::string _taken; // what `_other` has
    std::optional<ActionMap::Place> _other;
};
