#include "core/contracts/Requirements.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/CutsceneMessages.h"
#include "core/messages/ParkMessages.h"
#include "core/utils/FindHero.h"
#include "core/utils/HeroVolume.h"
#include "cutscenes/IngameCutsceneController.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "levels/LevelManager.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"
#include "player/interaction/SimpleInteractableBase.h"

// What begins a cutscene. Steps can move the hero who began it, whoever that is, by naming the starter. Code never asks
// for these components, so they have no header.

/// Asks for a cutscene, once in a game unless it is authored otherwise.
template <class Base>
struct CutsceneStarter : Base, ISaveable, ICharacterMoverProvider {
    void StartCutscene()
    {
        if (!_cutscene || _triggered)
            return;
        Listening end; // it may come within the call, and the game is saved then
        end.To(_cutscene->onCompleted(), this, [this] { _triggered = _oneShot; });
        _cutscene->TryQueueCutscene(_playerInRange);
        _triggered = _oneShot;
    }

    CharacterMover* mover() override { return _playerInRange ? _playerInRange->mover() : nullptr; }

    std::string identifier() const override { return GuidOf(this->object()); }

    Ref<IngameCutsceneController> _cutscene;
    bool _oneShot = true;
    Ref<PlayerCharacter> _playerInRange;
    bool _triggered = false;
};

/// The hero uses it.
struct IngameCutsceneInteract : CutsceneStarter<SimpleInteractableBase> {
    float additionalInteractDistance() const override { return 3; }

    bool CanInteract(IInteractor& interactor) override
    {
        return !_triggered && SimpleInteractableBase::CanInteract(interactor);
    }

    void OnInteract(IInteractor& interactor) override
    {
        _playerInRange = PlayerCharacter::FetchComponent(&interactor.sceneObject());
        StartCutscene();
    }
};

COMPONENT(IngameCutsceneInteract)
    .base<SimpleInteractableBase>()
    .field("cutscene", &IngameCutsceneInteract::_cutscene)
    .saved("Triggered", &IngameCutsceneInteract::_triggered)
    .field("oneShot", &IngameCutsceneInteract::_oneShot);

/// The hero is in its volume while the requirements hold. Where they can come to hold later, something has to notify it.
struct IngameCutsceneTrigger : CutsceneStarter<HeroVolume<>>, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        for (const Ref<IChangeNotifier>& each : _notifiers)
            if (each)
                each->onChanged().Add(this, &IngameCutsceneTrigger::TryStart);
        co_return;
    }

    Routine ManualStart() override
    {
        _started = true;
        TryStart();
        co_return;
    }

    void OnHeroEnter() override
    {
        _playerInRange = FindHero();
        TryStart();
    }

    void OnHeroExit() override { _playerInRange = nullptr; }

    void TryStart()
    {
        if (_started && _playerInRange && IsAllSatisfied(_requirements))
            StartCutscene();
    }

    std::vector<Ref<IChangeNotifier>> _notifiers;
    DialogueRequirements _requirements;
    bool _started = false;
};

COMPONENT(IngameCutsceneTrigger)
    .field("cutscene", &IngameCutsceneTrigger::_cutscene)
    .saved("Triggered", &IngameCutsceneTrigger::_triggered)
    .field("notifiers", &IngameCutsceneTrigger::_notifiers)
    .field("requirements", &IngameCutsceneTrigger::_requirements);

/// Whatever has effects triggers it. That may happen only once in a game, so one that the player left before its end begins
/// again by itself.
struct IngameCutsceneTriggerEffect : CutsceneStarter<Component>, ITriggerEffect, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        if (_isAsked && !_triggered)
            Start(BeginAgain());
        co_return;
    }

    Routine BeginAgain()
    {
        co_await Until{[] { return LevelManager::isReady(); }};
        Trigger();
    }

    void Trigger() override
    {
        _isAsked = _oneShot; // on record from now on, as nothing is saved before the end
        _playerInRange = FindHero();
        StartCutscene();
    }

    bool _isAsked = false;
};

COMPONENT(IngameCutsceneTriggerEffect)
    .field("cutscene", &IngameCutsceneTriggerEffect::_cutscene)
    .saved("Triggered", &IngameCutsceneTriggerEffect::_triggered)
    .saved("Asked", &IngameCutsceneTriggerEffect::_isAsked)
    .field("oneShot", &IngameCutsceneTriggerEffect::_oneShot);

/// Something in a park completes. When the hero is caught there it can complete again, unless one of the blockers holds.
struct IngameParkCutsceneActivator : CutsceneStarter<Component>, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _park = GetInParents<IPark>();
        Messenger::AddListener<NParkReset, &IngameParkCutsceneActivator::OnParkReset>(this);
        _trigger->OnComplete().Add(this, &IngameParkCutsceneActivator::OnTriggerComplete);
        co_return;
    }

    void OnTriggerComplete()
    {
        _playerInRange = FindHero();
        StartCutscene();
    }

    void OnParkReset(NParkReset& message)
    {
        if (message.park == _park && !_resetBlockers.IsAnySatisfied())
            ResetCutscene();
    }

    void ResetCutscene()
    {
        _triggered = false;
        if (_trigger)
            _trigger->ResetCompleteness();
        TriggerAll(_resetEffects);
    }

    Ref<IResetableCompletable> _trigger;
    RequirementsList _resetBlockers;
    std::vector<Ref<ITriggerEffect>> _resetEffects;
    Ref<IPark> _park;
};

COMPONENT(IngameParkCutsceneActivator)
    .field("cutscene", &IngameParkCutsceneActivator::_cutscene)
    .saved("Triggered", &IngameParkCutsceneActivator::_triggered)
    .needs("trigger", &IngameParkCutsceneActivator::_trigger)
    .field("resetBlockers", &IngameParkCutsceneActivator::_resetBlockers)
    .field("resetEffects", &IngameParkCutsceneActivator::_resetEffects);

/// The hero walks in: a cutscene fills the screen, once until the level is loaded again.
struct SimpleSequenceCutsceneTrigger : HeroVolume<>, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        Messenger::Dispatch(CPreloadCutscene{.cutsceneTemplate = _cutsceneTemplate, .owner = &object()});
        co_return;
    }

    Routine ManualStart() override
    {
        _started = true;
        co_return;
    }

    void OnHeroEnter() override
    {
        if (_started && !_triggered) {
            _triggered = true;
            Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = _cutsceneTemplate, .owner = &object()});
        }
    }

    Ref<SceneObject> _cutsceneTemplate;
    bool _started = false;
    bool _triggered = false;
};

COMPONENT(SimpleSequenceCutsceneTrigger)
    .needs("cutsceneTemplate", &SimpleSequenceCutsceneTrigger::_cutsceneTemplate);
