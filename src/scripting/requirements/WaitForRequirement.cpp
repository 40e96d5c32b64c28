#include "core/utils/HeroVolume.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "scripting/DialogueRequirement.h"

/// Knows since when the hero has been in its trigger volume, and calls back for a `WaitForRequirement`.
struct WaitForTriggerChecker : HeroVolume<> {
    static constexpr double outside = -1;

    void OnHeroEnter() override
    {
        if (triggerTime == outside)
            triggerTime = Time::now();
    }
    void OnHeroExit() override { triggerTime = outside; }

    template <class F>
    void FirstCheck(Object& owner, F endCallback)
    {
        Check(owner, 0.1f, endCallback);
    }
    template <class F>
    void SecondCheck(Object& owner, float minWaitTime, F endCallback)
    {
        Check(owner, minWaitTime, endCallback);
    }

    /// Each owner waits for one call at a time; several may wait side by side.
    template <class F>
    static void Check(Object& owner, float delay, F endCallback)
    {
        Tween::Call(&owner, delay, endCallback).SetRealTime();
    }

    double triggerTime = outside; // when he came
};
COMPONENT(WaitForTriggerChecker);

/// Satisfied once the hero has stood in a volume for a while. A dialogue only asks when he enters its own volume; so
/// when the time has passed, that is made to notice him again.
struct WaitForRequirement : DialogueRequirement {
    bool isSatisfied() const override { return GetWaitTime(_justChecked) >= _minWaitTime; }

    /// How long he has waited; -1 when nobody can tell. May arrange to look again later.
    float GetWaitTime(bool hasChecked) const
    {
        if (!triggerChecker || !_triggerDialogueCollider)
            return -1;
        bool isInside = triggerChecker->triggerTime != WaitForTriggerChecker::outside;
        float waited = isInside ? float(Time::now() - triggerChecker->triggerTime) : 0;
        if (_amChecking || _justChecked || waited >= _minWaitTime) {
            _justChecked = false;
            return waited;
        }
        _amChecking = true;
        if (isInside || hasChecked)
            triggerChecker->SecondCheck(_life, _minWaitTime, [this] { OnSecondCheck(); });
        else
            triggerChecker->FirstCheck(_life, [this] {
                _amChecking = false;
                GetWaitTime(true);
            });
        return waited;
    }

    void OnSecondCheck() const
    {
        _amChecking = false;
        _justChecked = true;
        isSatisfied();
        if (!_triggerDialogueCollider)
            return;
        _triggerDialogueCollider->SetEnabled(false);
        _triggerDialogueCollider->SetEnabled(true);
    }

    float _minWaitTime = 0; // seconds
    Ref<WaitForTriggerChecker> triggerChecker;
    Ref<Collider> _triggerDialogueCollider;
    mutable bool _amChecking = false;
    mutable bool _justChecked = false;
    mutable Object _life; // what was arranged ends with it
};
RECORD(WaitForRequirement)
    .base<DialogueRequirement>()
    .field("minWaitTime", &WaitForRequirement::_minWaitTime)
    .field("triggerChecker", &WaitForRequirement::triggerChecker)
    .field("triggerDialogueCollider", &WaitForRequirement::_triggerDialogueCollider);
