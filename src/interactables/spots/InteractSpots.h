#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/ISaveable.h"
#include "engine/animation/AnimationNames.h"
#include "engine/event/WiredEvent.h"
#include "engine/run/RoutineSlot.h"
#include "player/interaction/SimpleInteractableBase.h"

class Animator;

/// Base of what the hero goes to and does something with: he walks to his place before it, turns, and is held there for
/// a while. Without a place he does it from where he stands.
class StandingSpotBase : public SimpleInteractableBase, public ITargetOverrider {
public:
    void OnInteract(IInteractor& interactor) override;

    Vector3 position() const override;
    float triggerDistance() const override { return 0.01f; }
    void OnHitTarget(CharacterMover& mover) override;

    void OnDisable() override;

protected:
    /// Once for each use. He may do it from afar, or somebody else for him; then there is no mover.
    virtual void Arrive(CharacterMover* mover) = 0;

    /// What he does there.
    void Show(CharacterMover* mover) const;
    /// What the spot does.
    void Animate() const;

    Ref<SceneObject> _standingPosition;

private:
    friend struct Description<StandingSpotBase>;

    Routine Visit(Ref<CharacterMover> mover);
    void Release();

    AnimationParameter _playerAnimTrigger;
    float _animationTime = 1; // how long he is held there
    Ref<Animator> _anim;
    AnimationParameter _animTrigger;

    Ref<CharacterMover> _visitor;
    bool _hasArrived = false;
    RoutineSlot _visit;
};

/// Used again and again.
class InteractSpot : public StandingSpotBase {
public:
    WiredEvent onTrigger; // when all else has happened

protected:
    void Arrive(CharacterMover* mover) override;

private:
    friend struct Description<InteractSpot>;
    std::vector<Ref<IResettableTriggerEffect>> _effects;
};

/// Used once in a game, by the hero or by something else. It isn't offered to him where it would be a long way round.
class SavingInteractSpot : public StandingSpotBase,
                           public ISaveable,
                           public IOrvanelBehaviour,
                           public IInteractionRequirement,
                           public ITriggerEffect {
public:
    bool CanInteract(IInteractor& interactor) override;
    MobileInteractTypes interactIcon() const override { return MobileInteractTypes::PickUp; }
    void Trigger() override;
    bool isSatisfied() const override { return _triggered; }

    std::string identifier() const override;
    void Save(SaveData& data) override { data.SetBool("triggered", _triggered); }
    void Load(const SaveData& data) override;
    Routine ManualAwake() override;

protected:
    void Arrive(CharacterMover* mover) override;

private:
    friend struct Description<SavingInteractSpot>;

    bool HasPath(IInteractor& interactor) const;

    std::vector<Ref<IResettableTriggerEffect>> _effects;
    bool _requirePathToInteract = true;
    bool _oneshot = true;
    bool _triggered = false;
};

/// Lets a character follow whoever uses it, and stop at the next use.
class InteractToggleFollow : public SimpleInteractableBase, public ITargetOverrider {
public:
    void OnInteract(IInteractor& interactor) override;

    Vector3 position() const override;
    float followDistance() const override { return _followDistance; }
    void OnHitTarget(CharacterMover&) override {}

private:
    friend struct Description<InteractToggleFollow>;

    Ref<CharacterMover> _mover;
    float _followDistance = 1.5f;
    Ref<CharacterMover> _target;
};
