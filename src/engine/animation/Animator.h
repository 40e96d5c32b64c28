#pragma once

#include "engine/animation/AnimatorController.h"
#include "engine/event/Event.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"

/// Plays the state machines of its controller on its object and all below it. Parameters can be set and read
/// at any time, also before it first plays; those that the controller doesn't have are ignored and read as 0.
class Animator : public Component {
public:
    Animator();
    ~Animator() override;

    AnimatorController* controller() const { return _controller; }
    /// Starts anew with the values that the controller gives its parameters.
    void SetController(AnimatorController* controller);

    void SetBool(std::string_view name, bool value) { Set(name, value); }
    void SetFloat(std::string_view name, float value) { Set(name, value); }
    void SetInteger(std::string_view name, int value) { Set(name, float(value)); }
    /// Stays set until a transition has used it.
    void SetTrigger(std::string_view name) { Set(name, 1); }
    bool GetBool(std::string_view name) const { return Get(name) != 0; }
    float GetFloat(std::string_view name) const { return Get(name); }
    int GetInteger(std::string_view name) const { return Math::Round(Get(name)); }

    /// What a layer plays. `time` is in lengths of the clip: 1.5 is the middle of the second round.
    struct Playing {
        std::string name;
        int hash = 0; // stands for the name, also in saves
        float time = 0;
        float length = 1; // seconds; 1 without a clip
    };
    Playing current(int layer = 0) const;
    int layerCount() const;
    float layerWeight(int layer) const;
    void SetLayerWeight(int layer, float weight);

    /// Enters a state at once, from a time in lengths of its clip. Unknown ones are ignored.
    void Play(std::string_view state, int layer = 0, float time = 0);
    void Play(int hash, int layer = 0, float time = 0);
    static int Hash(std::string_view state);

    /// What a step plays of a clip. Times are in seconds of the clip; in a new round `time` is the smaller one.
    struct Applied {
        const AnimationClip& clip;
        int layer = 0;
        float weight = 1;
        float time = 0, lastTime = 0;
        bool isBackward = false;
    };
    Event<const Applied&> OnApplied;

    float speed = 1;
    /// Nobody sees it: states change and calls are made, but nothing moves.
    bool isUnseen = false;
    /// Lets time pass by hand, at its speed. With a speed of 0 a frame changes nothing by itself.
    void Step(float seconds);

    void OnUpdate() override;

private:
    friend struct Description<Animator>;
    struct Machines;

    void Check(FieldReader& reader) const;
    void Set(std::string_view name, float value);
    float Get(std::string_view name) const;
    /// What it plays by, made at the first use; none without a controller.
    Machines* machines() const;

    Ref<AnimatorController> _controller;
    mutable std::shared_ptr<Machines> _machines; // a step in progress may see them replaced
};
