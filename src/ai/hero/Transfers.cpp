/*
 * Takes creatures through a passage after the hero. When the hero's zone becomes active, the
 * controller passes its places to everything its other zone has noticed. A character then gets the
 * entrance as an overriding target, walks there, and on arrival is put down at the exit. Without
 * an entrance it is moved to the exit at once.
 */
#include "ai/DettectionZones.h"
#include "ai/hero/TransferTargetOverrider.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMover.h"
#include "player/PlayerCharacter.h"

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

    // Called for both changes of the zone; the check of isActive() leaves only his coming.
    void OnPlayerChanged()
    {
        if (!_playerDettection || !_playerDettection->isActive() || !_transferablesDettection)
            return;
        std::vector<ITransferable*> inside = _transferablesDettection->elements();
        // Works on a copy of references, as a transfer can move a creature out of the zone and so
        // change what that holds. Each one is tested when its turn comes, in case an earlier
        // transfer has done away with it.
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

void TransferTargetOverrider::Set(SceneObject* enterPosition, SceneObject* exitPosition)
{
    _enterPosition = enterPosition;
    _exitPosition = exitPosition;
}

Vector3 TransferTargetOverrider::position() const
{
    // Transfer() sets this overrider only when there is an entrance, so the origin is left for one
    // that has gone since.
    return _enterPosition ? _enterPosition->transform().position() : Math::zero;
}

void TransferTargetOverrider::OnHitTarget(CharacterMover& mover)
{
    // Comes before the check of the exit, so that a character isn't held at the entrance when
    // there is no exit to go to.
    mover.RemoveTargetOverrider(this);
    if (!_exitPosition)
        return;
    Vector3 exit = _exitPosition->transform().position();
    mover.SetPosition(exit, Math::identity, false);
    mover.SetTarget(exit); // or it would walk back to the entrance
}

/// A character that follows.
struct CharacterMoverTransferable : Component, ITransferable {
    // The last place, the controller's _exitTargetPosition, isn't used for a character: it stays
    // where it is put down.
    void Transfer(SceneObject* enterPosition, SceneObject* exitPosition, SceneObject*) override
    {
        if (!_mover || !exitPosition)
            return;
        if (!enterPosition)
            return _mover->SetPosition(exitPosition->transform().position(), Math::identity, false);
        // Done on every call, so one that is already walking goes by the newest places.
        _transfer.Set(enterPosition, exitPosition);
        _mover->SetTargetOverrider(&_transfer); // nothing new for one that is on its way
    }

    Ref<CharacterMover> _mover;
    // The mover is handed the address of this member, so it has to live as long as the component
    // and not just for the call.
    TransferTargetOverrider _transfer;
};

COMPONENT(CharacterMoverTransferable).needs("mover", &CharacterMoverTransferable::_mover);
