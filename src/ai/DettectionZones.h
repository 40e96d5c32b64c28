#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "movement/MovingActor.h"
#include "movement/mover/MoverContracts.h"

class CharacterMoverNavmesh;
class PlayerCharacter;

/// A trigger volume that is satisfied while enough of something is inside. Whatever comes into a satisfied
/// one triggers the effects, each time; what is there already when the level starts doesn't.
template <class T>
class BaseDettectionZone : public ComponentSetTrigger<T>,
                           public virtual INotifyingInteractionRequirement,
                           public IActiveStateProvider,
                           public IOrvanelBehaviour {
public:
    bool isSatisfied() const override { return float(this->count()) >= _requiredCount; }
    Event<>& onChanged() override { return _onChanged; }

    bool isActive() const override { return isSatisfied(); }
    Event<>& OnActiveChanged() override { return _onChanged; }

    Routine ManualAwake() override
    {
        _isWatching = true;
        co_return;
    }

protected:
    void OnAddInternal(T&, Collider&) override
    {
        if (!_isWatching)
            return;
        _onChanged();
        if (isSatisfied())
            TriggerAll(_effects);
    }
    void OnRemoveInternal(T&, Collider*) override
    {
        if (_isWatching)
            _onChanged();
    }

    float _requiredCount = 1;
    std::vector<Ref<ITriggerEffect>> _effects;

private:
    Event<> _onChanged;
    bool _isWatching = false;
};

/// Notices the hero.
class PlayerZone : public BaseDettectionZone<PlayerCharacter> {
    friend struct Description<PlayerZone>;
};

/// Notices everybody who walks.
class NavMeshMoverDettector : public BaseDettectionZone<CharacterMoverNavmesh> {
    friend struct Description<NavMeshMoverDettector>;
};

/// Where this is, it is light.
class LightZone : public Component {};

/// Notices light.
class LightDettectionZone : public BaseDettectionZone<LightZone> {
    friend struct Description<LightDettectionZone>;
};

/// Notices the actors of one type, or all of them. To others it stands for the first of them.
class MovingActorDetectionZone : public BaseDettectionZone<MovingActor>, public ICharacterMoverProvider {
public:
    CharacterMover* mover() override;

protected:
    using ComponentSetTrigger::Filter;
    bool Filter(MovingActor& actor) const override;

private:
    friend struct Description<MovingActorDetectionZone>;
    Ref<MovingActorType> _actorType;
};
