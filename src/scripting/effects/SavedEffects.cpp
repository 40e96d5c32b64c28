#include "core/lifetime/DescribeSceneReference.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "levels/loading/SceneSaveDataContainer.h"
#include "scripting/CompleteState.h"

// Effects that happen once in a game. Saved, they stand as they were left.

/// Runs a list of effects once, whoever triggers it. As a requirement it is satisfied while they can still run.
struct SavedCompleteTriggerEffect : Saver, IResettableTriggerEffect, IOrvanelBehaviour, CompleteState {
    friend struct Description<SavedCompleteTriggerEffect>;

    bool isSatisfied() const override { return !_isComplete; }
    Event<>& onChanged() override { return _onChanged; }

    void Trigger() override
    {
        if (std::exchange(_isComplete, true))
            return;
        TriggerAll(_subEffects);
        _onChanged();
        AnnounceComplete();
    }

    void ResetToState(bool complete) override
    {
        _isComplete = complete;
        ResetAllTo(_subEffects, complete);
        OnCompleteChanged()();
    }

    void OnLoaded() override { ResetToState(_isComplete); }

    /// Since the state was loaded, some effects have put their things back to the beginning.
    Routine ManualAwake() override
    {
        if (_isComplete)
            ResetAllTo(_subEffects, true);
        co_return;
    }

    std::vector<Ref<ITriggerEffect>> _subEffects;
    Event<> _onChanged;
};

COMPONENT(SavedCompleteTriggerEffect)
    .base<Saver>()
    .field("subEffects", &SavedCompleteTriggerEffect::_subEffects)
    .saved("Completed", &SavedCompleteTriggerEffect::_isComplete);

/// Satisfied once the effects of a SavedCompleteTriggerEffect in another scene have run, as the save remembers it.
struct SavedElsewhereRequirement : Component, IInteractionRequirement {
    bool isSatisfied() const override
    {
        Json scene =
            PersistentDataManager::ReadSaveChunk(SceneSaveDataContainer::IdentifierOf(_scene.scenePath));
        return scene["permanent"][_guid]["SavedCompleteTriggerEffect"]["Completed"].AsBool();
    }

    SceneReferenceField _scene;
    std::string _guid; // of its object there
};

COMPONENT(SavedElsewhereRequirement)
    .field("scene", &SavedElsewhereRequirement::_scene)
    .field("guid", &SavedElsewhereRequirement::_guid);

/// Runs a list of effects once when something completes, or when it is triggered itself.
struct SavedEffectController : Saver, ITriggerEffect, IOrvanelBehaviour, CompleteState {
    friend struct Description<SavedEffectController>;

    Routine ManualAwake() override
    {
        ResetAllTo(_effects, _isComplete);
        if (!_trigger)
            co_return;
        _trigger->SetReacting(!_isComplete);
        _trigger->OnComplete().Add(this, &SavedEffectController::Trigger);
    }

    void Trigger() override
    {
        if (std::exchange(_isComplete, true))
            return;
        AnnounceComplete();
        TriggerAll(_effects);
    }

    void OnLoaded() override { OnCompleteChanged()(); }

    Ref<ICompletable> _trigger;
    std::vector<Ref<ITriggerEffect>> _effects;
};

COMPONENT(SavedEffectController)
    .base<Saver>()
    .field("trigger", &SavedEffectController::_trigger)
    .field("effects", &SavedEffectController::_effects)
    .saved("Complete", &SavedEffectController::_isComplete);
