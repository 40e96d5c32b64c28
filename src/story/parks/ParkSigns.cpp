/*
 * Ties the signs of a park to its completion, varies their looks and reacts when one is picked up.
 * ParkSignManager recounts its requirements whenever one changes or the hero enters, sends out the
 * numbers and asks the park to complete when none is left. SignTrigger hears of every pickup, lets
 * the derived class decide through IsMine whether the item concerns it, and then calls Trigger; a
 * saved flag keeps it from doing so again.
 */
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/DialogueMessages.h"
#include "core/messages/ParkMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/run/Random.h"
#include "engine/tween/Tween.h"
#include "interactables/pickups/SignPickup.h"
#include "levels/LevelManager.h"
#include "presentation/pans/CameraPanner.h"

#include <algorithm>

// What belongs to the signs of a park. Code never asks for these, so they have no header.

/// Counts the signs that still stand, and completes the park when none does.
struct ParkSignManager : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        // Subscribed in the awake step because a park may announce the hero as early as its
        // ManualStart, when he begins inside. Binding to the park's object keeps the entries of
        // other parks out.
        if (_park)
            Messenger::AddListener<NParkPlayerEnter, &ParkSignManager::UpdateState>(this, ObjectOf(_park.get()));
        for (const auto& each : _completeRequirements)
            if (each)
                each->onChanged().Add(this, &ParkSignManager::UpdateState);
        co_return;
    }

    void UpdateState()
    {
        auto count = [&](auto passes) {
            return int(std::count_if(_completeRequirements.begin(), _completeRequirements.end(), passes));
        };
        // Empty slots count neither as standing nor as part of the total: five slots, of which one
        // is empty and two are satisfied, give a total of 4 with 2 left.
        int total = count([](const auto& each) { return bool(each); });
        int left = count([](const auto& each) { return each && !each->isSatisfied(); });
        // With no requirements left would be 0 as well, and the park would complete as soon as the
        // hero entered.
        if (total == 0)
            return;
        // Sent before the test for completion, so listeners also hear of the last sign, with 0
        // left.
        Messenger::Dispatch(
            NParkRulesUpdated{.activeSignsCount = left, .totalSignsCount = total, .park = _park});
        if (left > 0 || !_park)
            return;
        // Every later update with nothing left comes here again, so the park itself has to ignore
        // repeated completion, as TutorialParkController does.
        if (_completionDelay <= 0)
            return _park->SetComplete();
        // The park and the level are looked at when the delay is over, since either may have
        // changed meanwhile. If the level is not ready then, this call is dropped and only another
        // update tries again.
        Tween::Call(this, _completionDelay, [this] {
            if (_park && LevelManager::isReady())
                _park->SetComplete();
        });
    }

    Ref<IPark> _park;
    std::vector<Ref<INotifyingInteractionRequirement>> _completeRequirements; // one for each sign: it is down
    float _completionDelay = 0;                                               // seconds
};

COMPONENT(ParkSignManager)
    .field("park", &ParkSignManager::_park)
    .field("completeRequirements", &ParkSignManager::_completeRequirements)
    .field("completionDelay", &ParkSignManager::_completionDelay);

/// No two signs need to look alike.
struct SignVisualRandomizer : Component {
    void OnStart() override
    {
        if (_randomizeOnStart)
            Randomize();
    }

    // Each part is picked independently: 3 symbols, 2 shapes and 4 poles allow 24 looks. The
    // choice is not saved, so a sign may look different after the next start.
    void Randomize()
    {
        SelectRandomSprite(_symbolPlacement, _symbols);
        SelectRandomSprite(_shapePlacement, _shapes);
        SelectRandomSprite(_polePlacement, _poles);
    }

    static void SelectRandomSprite(SpriteRenderer* placement, std::vector<Ref<Sprite>>& sprites)
    {
        // With a single sprite or none, the placement keeps what it already shows, and Pick never
        // gets an empty list.
        if (placement && sprites.size() > 1)
            placement->sprite = Random::Pick(sprites);
    }

    Ref<SpriteRenderer> _symbolPlacement;
    std::vector<Ref<Sprite>> _symbols;
    Ref<SpriteRenderer> _shapePlacement;
    std::vector<Ref<Sprite>> _shapes;
    Ref<SpriteRenderer> _polePlacement;
    std::vector<Ref<Sprite>> _poles;
    bool _randomizeOnStart = true;
};

COMPONENT(SignVisualRandomizer)
    .field("symbolPlacement", &SignVisualRandomizer::_symbolPlacement)
    .field("symbols", &SignVisualRandomizer::_symbols)
    .field("shapePlacement", &SignVisualRandomizer::_shapePlacement)
    .field("shapes", &SignVisualRandomizer::_shapes)
    .field("polePlacement", &SignVisualRandomizer::_polePlacement)
    .field("poles", &SignVisualRandomizer::_poles)
    .field("randomizeOnStart", &SignVisualRandomizer::_randomizeOnStart)
    .call("Randomize", &SignVisualRandomizer::Randomize);

// ---- The first time that a certain sign is taken ----

/// Does something when the hero takes its sign; once in a game unless authored otherwise.
struct SignTrigger : Saver, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        Messenger::AddListener<NPlayerIsPickingUp, &SignTrigger::OnPlayerIsPickingUp>(this);
        co_return;
    }

    void OnPlayerIsPickingUp(NPlayerIsPickingUp& message)
    {
        if (_stopTriggering || !message.pickup || !IsMine(*message.pickup))
            return;
        // Set before Trigger runs, so a pickup message that arrives during it finds the flag
        // already up. When _shouldOnlyTriggerOnce is false the flag stays down and each matching
        // pickup triggers.
        _stopTriggering = _shouldOnlyTriggerOnce;
        Trigger();
    }

    virtual bool IsMine(IPickupable& item) const = 0;
    virtual void Trigger() = 0;

    // Load reads the key that Save writes, so the two must change together.
    void Save(SaveData& data) override { data.SetBool("stopTriggering", _stopTriggering); }
    void Load(const SaveData& data) override { _stopTriggering = data.GetBool("stopTriggering"); }

    bool _shouldOnlyTriggerOnce = true;
    bool _stopTriggering = false;
};

/// On a sign: the camera shows something.
struct ParkSignPanTrigger : SignTrigger {
    // Compares the objects themselves, so a second sign of the same kind does not set this one
    // off.
    bool IsMine(IPickupable& item) const override { return &item.sceneObject() == &object(); }
    void Trigger() override { _cameraPanner->Activate(); }

    Ref<CameraPanner> _cameraPanner;
};

COMPONENT(ParkSignPanTrigger)
    .needs("cameraPanner", &ParkSignPanTrigger::_cameraPanner)
    .field("shouldOnlyTriggerOnce", &ParkSignPanTrigger::_shouldOnlyTriggerOnce);

/// On the home of a sign: a card tells where to put it.
struct SignPlaceTutorialTrigger : SignTrigger {
    bool IsMine(IPickupable& item) const override
    {
        // This component is not on the sign, so the two are matched by identifier. Items that are
        // no signs fail the cast and are passed over.
        auto* sign = dynamic_cast<BaseSignPickup*>(&item);
        return sign && sign->identifier() == identifier();
    }
    void Trigger() override
    {
        // The value is one text with two parts, a fixed 4 and the delay, parted by a comma.
        Messenger::Dispatch(CTriggerOpenInstructionPopup{.optionalValue = "4," + Json(_popupDelay).ToText()});
    }

    float _popupDelay = 1; // seconds
};

COMPONENT(SignPlaceTutorialTrigger)
    .field("popupDelay", &SignPlaceTutorialTrigger::_popupDelay)
    .field("shouldOnlyTriggerOnce", &SignPlaceTutorialTrigger::_shouldOnlyTriggerOnce);
