#include "ai/DettectionZones.h"
#include "engine/object/Describe.h"
#include "player/PlayerCharacter.h"
#include "player/mover/CharacterMover.h"

// Those who are with the hero follow him through a passage. Code knows them by their contract only.

/// Notices who can follow.
class TransferZone : public BaseDettectionZone<ITransferable> {
    friend struct Description<TransferZone>;
};

COMPONENT(TransferZone)
    .field("requiredCount", &TransferZone::_requiredCount)
    .field("effects", &TransferZone::_effects);

/// Sends them when the hero comes.
struct TransferController : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _playerDettection->OnActiveChanged().Add(this, &TransferController::OnPlayerChanged);
        co_return;
    }

    void OnPlayerChanged()
    {
        if (!_playerDettection || !_playerDettection->isActive() || !_transferablesDettection)
            return;
        std::vector<ITransferable*> inside = _transferablesDettection->elements();
        for (const Ref<ITransferable>& each : std::vector<Ref<ITransferable>>(inside.begin(), inside.end()))
            if (each)
                each->Transfer(_enterPosition, _exitPosition, _exitTargetPosition);
    }

    Ref<TransferZone> _transferablesDettection;
    Ref<PlayerZone> _playerDettection;
    Ref<SceneObject> _enterPosition;
    Ref<SceneObject> _exitPosition;
    Ref<SceneObject> _exitTargetPosition;
};

COMPONENT(TransferController)
    .needs("transferablesDettection", &TransferController::_transferablesDettection)
    .needs("playerDettection", &TransferController::_playerDettection)
    .field("enterPosition", &TransferController::_enterPosition)
    .needs("exitPosition", &TransferController::_exitPosition)
    .field("exitTargetPosition", &TransferController::_exitTargetPosition);

/// Leads a character to the entrance, and puts it down at the exit.
struct TransferTargetOverrider : Object, ITargetOverrider {
    Vector3 position() const override
    {
        return _enterPosition ? _enterPosition->transform().position() : Math::zero;
    }
    float triggerDistance() const override { return 0.1f; }

    void OnHitTarget(CharacterMover& mover) override
    {
        mover.RemoveTargetOverrider(this);
        if (!_exitPosition)
            return;
        Vector3 exit = _exitPosition->transform().position();
        mover.SetPosition(exit, Math::identity, false);
        mover.SetTarget(exit); // or it would walk back to the entrance
    }

    Ref<SceneObject> _enterPosition;
    Ref<SceneObject> _exitPosition;
};

/// A character that follows.
struct CharacterMoverTransferable : Component, ITransferable {
    void Transfer(SceneObject* enterPosition, SceneObject* exitPosition, SceneObject*) override
    {
        if (!_mover || !exitPosition)
            return;
        if (!enterPosition)
            return _mover->SetPosition(exitPosition->transform().position(), Math::identity, false);
        _transfer._enterPosition = enterPosition;
        _transfer._exitPosition = exitPosition;
        _mover->SetTargetOverrider(&_transfer); // nothing new for one that is on its way
    }

    Ref<CharacterMover> _mover;
    TransferTargetOverrider _transfer;
};

COMPONENT(CharacterMoverTransferable).needs("mover", &CharacterMoverTransferable::_mover);
