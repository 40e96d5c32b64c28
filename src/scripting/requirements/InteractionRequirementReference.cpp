/*
 * Keeps a yes-or-no condition in the persistent data under an asset's guid, so that separate parts
 * of the game can share it. SetStatus stores the value, sends a message and then raises the
 * asset's event, in that order, so that whoever responds reads the new value. An activator works
 * the value out from conditions in a scene, and a listener offers it there as a condition again.
 * Two togglers show or hide objects, one by such references and one by general conditions; both
 * settle the state in CriticalAwake and again after later changes.
 */
#include "scripting/requirements/InteractionRequirementReference.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/contracts/Requirements.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/PersistentDataManager.h"
#include "engine/animation/AnimationNames.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "movement/mover/CharacterAnimation.h"

ASSET(InteractionRequirementReference).base<GuidAsset>();

bool InteractionRequirementReference::isSatisfied() const
{
    // The asset keeps no copy of its own; the stored value is read at each call.
    return PersistentDataManager::GetOtherData(guid()).GetBool("Satisfied");
}

// The old value isn't compared, so setting the same status again is announced again. Whoever
// listens has to bear such repeats.
void InteractionRequirementReference::SetStatus(bool newStatus)
{
    PersistentDataManager::SetOtherData(guid(), "", [&](SaveData& data) {
        // The name is stored beside the flag, but isSatisfied reads the flag alone.
        data.SetString("InteractionRequirementReference", name());
        data.SetBool("Satisfied", newStatus);
    });
    // The message goes out under the guid, which lets a listener register for this one reference.
    Messenger::Dispatch(NInteractionRequirementReferenceChanged{.reference = this, .status = newStatus},
                        guid());
    _onChanged();
}

// ---- What designers connect to it. Code never asks for these components ----

/// Decides a reference: it is satisfied while all of some conditions here are.
struct InteractionRequirementReferenceActivator : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        // Empty entries are skipped when subscribing.
        for (const auto& each : _requirements)
            if (each)
                each->onChanged().Add(this, &InteractionRequirementReferenceActivator::OnRequirementChanged);
        // The reference is set once at the start, so a value stored earlier gives way to what the
        // conditions say now.
        OnRequirementChanged();
        co_return;
    }

    void OnRequirementChanged()
    {
        // The event doesn't tell which condition changed, so the whole list is asked anew.
        _interactionRequirementReference->SetStatus(IsAllSatisfied(_requirements));
    }

    std::vector<Ref<INotifyingInteractionRequirement>> _requirements;
    Ref<InteractionRequirementReference> _interactionRequirementReference;
};
COMPONENT(InteractionRequirementReferenceActivator)
    .field("requirements", &InteractionRequirementReferenceActivator::_requirements)
    .needs("interactionRequirementReference",
           &InteractionRequirementReferenceActivator::_interactionRequirementReference);

/// Stands for a reference among the conditions of a scene.
struct InteractionRequirementReferenceListener : Component, INotifyingInteractionRequirement {
    void OnCreate() override
    {
        // Registered under the reference's guid, so Tell needs no look at the message to know
        // which reference it concerns.
        Messenger::AddListener<NInteractionRequirementReferenceChanged,
                               &InteractionRequirementReferenceListener::Tell>(
            this, _interactionRequirementReference->guid());
    }

    // Passes the message on as the plain event that INotifyingInteractionRequirement promises to
    // those who hold this component as a condition.
    void Tell() { _onChanged(); }

    bool isSatisfied() const override { return _interactionRequirementReference->isSatisfied(); }
    Event<>& onChanged() override { return _onChanged; }

    Ref<InteractionRequirementReference> _interactionRequirementReference;
    Event<> _onChanged;
};
COMPONENT(InteractionRequirementReferenceListener)
    .needs("interactionRequirementReference",
           &InteractionRequirementReferenceListener::_interactionRequirementReference);

/// Its object is there while references are satisfied, or else while they aren't. With an animation it comes and goes
/// by that.
struct InteractionRequirementReferenceToggler : Component, ICriticalAwake {
    void CriticalAwake() override
    {
        // Starting from the state that belongs to "complete" makes SetState return early if the
        // references are already satisfied, so a loaded level doesn't replay the animation and
        // sound. If they aren't satisfied, the states differ and the animation is set.
        _currentAnimState = _animStateIfInteractionRequirementComplete;
        CheckStatus();
        // The early return in SetState also skips the hiding, so the case of an object that should
        // already be gone is caught here.
        bool wasTakenAway = !_isShowingIfInteractionRequirementComplete &&
                            !_interactionRequirementReferences.empty() && GetComplete();
        if (wasTakenAway) // before the level began: no animation shows it again
            object().SetActive(false);
        // Registered without a guid because several references may matter; OnReferenceChanged
        // picks out the messages that concern this list.
        Messenger::AddListener<NInteractionRequirementReferenceChanged,
                               &InteractionRequirementReferenceToggler::OnReferenceChanged>(this);
    }

    void OnReferenceChanged(NInteractionRequirementReferenceChanged& message)
    {
        const auto& all = _interactionRequirementReferences;
        if (std::any_of(all.begin(), all.end(),
                        [&](const auto& each) { return AreSame(each, message.reference); }))
            CheckStatus();
    }

    bool GetComplete() const { return IsAllSatisfied(_interactionRequirementReferences); }

    void CheckStatus()
    {
        // Without references the object is shown, whatever the flag says. Otherwise the flag
        // decides the direction: with false, satisfied references hide it and unsatisfied ones
        // show it.
        SetState(_interactionRequirementReferences.empty() ||
                 GetComplete() == _isShowingIfInteractionRequirementComplete);
    }

    void SetState(bool shown)
    {
        // Without an animator or a parameter name the object is just switched, with no sound and
        // no delay.
        if (!_anim || _animName.empty())
            return object().SetActive(shown);
        // This stands before the early return below, so the second object is also set at the
        // start, when the animation state may not change.
        if (_objectToDisableIfNotComplete && _isShowingIfInteractionRequirementComplete &&
            !_interactionRequirementReferences.empty())
            _objectToDisableIfNotComplete->SetActive(shown);

        // Recovers from "shown" whether the references are satisfied, undoing the comparison in
        // CheckStatus. If the object hides on completion, shown false means complete, and the
        // animation state is then _animStateIfInteractionRequirementComplete; otherwise it is the
        // opposite.
        bool isComplete = shown == _isShowingIfInteractionRequirementComplete;
        bool animState = isComplete == _animStateIfInteractionRequirementComplete;
        // Stops on repeats, which SetStatus does send. Without this the sound would play again and
        // the wait before hiding would start over.
        if (std::exchange(_currentAnimState, animState) == animState)
            return;
        _anim->SetState(_animName, animState);
        // An object that hides on completion has to stay active while its animation plays, so it
        // is switched off after the delay. One that appears on completion isn't switched here; the
        // animation alone shows it.
        if (!_isShowingIfInteractionRequirementComplete) {
            // A pending switch-off has to be stopped first, or an object whose condition was
            // withdrawn during the delay would come back and then vanish.
            _delayTween.Kill();
            if (isComplete)
                _delayTween = Tween::Call(this, _delayBeforeDisable, [this] {
                                  object().SetActive(false);
                              }).SetRealTime();
            else
                object().SetActive(true);
        }
        // Sound belongs to completion alone: appearing in one mode, disappearing in the other. The
        // way back is silent.
        if (isComplete)
            AudioUtils::PlaySound(_isShowingIfInteractionRequirementComplete ? _appearSound
                                                                             : _disappearSound);
    }

    std::vector<Ref<InteractionRequirementReference>> _interactionRequirementReferences;
    bool _isShowingIfInteractionRequirementComplete = false;
    Ref<SceneObject> _objectToDisableIfNotComplete; // only with an animation
    Ref<SoundEventEmitter> _appearSound;
    Ref<SoundEventEmitter> _disappearSound;
    Ref<CharacterAnimation> _anim;
    AnimationParameter _animName;
    bool _animStateIfInteractionRequirementComplete = false;
    float _delayBeforeDisable = 1; // seconds of real time
    // The animation state last chosen, against which SetState detects a change.
    bool _currentAnimState = false;
    Tween _delayTween;
};
COMPONENT(InteractionRequirementReferenceToggler)
    .field("interactionRequirementReferences",
           &InteractionRequirementReferenceToggler::_interactionRequirementReferences)
    .field("isShowingIfInteractionRequirementComplete",
           &InteractionRequirementReferenceToggler::_isShowingIfInteractionRequirementComplete)
    .field("objectToDisableIfNotComplete",
           &InteractionRequirementReferenceToggler::_objectToDisableIfNotComplete)
    .field("appearSound", &InteractionRequirementReferenceToggler::_appearSound)
    .field("disappearSound", &InteractionRequirementReferenceToggler::_disappearSound)
    .field("anim", &InteractionRequirementReferenceToggler::_anim)
    .field("animName", &InteractionRequirementReferenceToggler::_animName)
    .field("animStateIfInteractionRequirementComplete",
           &InteractionRequirementReferenceToggler::_animStateIfInteractionRequirementComplete)
    .field("delayBeforeDisable", &InteractionRequirementReferenceToggler::_delayBeforeDisable);

/// An object that is there while all of some conditions are met, or else while they aren't.
struct RequirementObjectToggler : Component, ICriticalAwake {
    void CriticalAwake() override
    {
        CheckStatus();
        // Conditions that can't announce changes are still checked at the start and whenever one
        // of the others changes, but they don't move the object by themselves. The cast gives null
        // for an empty entry too, so those are skipped.
        for (const auto& each : _requirements)
            if (auto* notifier = dynamic_cast<IChangeNotifier*>(each.get()))
                notifier->onChanged().Add(this, &RequirementObjectToggler::CheckStatus);
    }

    void CheckStatus()
    {
        // If there are no conditions the object is shown. Otherwise, with the flag false, meeting
        // them all hides it, and with the flag true it shows it.
        SetState(!HasAny(_requirements) || IsAllSatisfied(_requirements) == _isShowingIfRequirementsMet);
    }

    void SetState(bool state)
    {
        if (_object)
            _object->SetActive(state);
    }

    std::vector<Ref<IInteractionRequirement>> _requirements;
    bool _isShowingIfRequirementsMet = false;
    // The object to switch is named separately, so this component can sit on another one that
    // stays active.
    Ref<SceneObject> _object;
};
COMPONENT(RequirementObjectToggler)
    .field("requirements", &RequirementObjectToggler::_requirements)
    .field("isShowingIfRequirementsMet", &RequirementObjectToggler::_isShowingIfRequirementsMet)
    .needs("object", &RequirementObjectToggler::_object);
