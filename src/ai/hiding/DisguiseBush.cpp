/*
 * Lets the hero wear a bush: using it puts it on, and using it again takes it off. While worn it
 * is moved to him each frame, bears on his speed and his interactions, and hides him only while he
 * stands still where hiding is possible. _player tells who wears it, and the rest of the class
 * goes by that. What Attatch() does to the hero, Detatch() has to undo in full.
 */
#include "ai/hiding/HidingPlace.h"
#include "engine/object/Describe.h"
#include "movement/blocking/InteractionBlocking.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"
#include "player/interaction/SimpleInteractableBase.h"

/// A bush that the hero puts on and walks about in. While he stands still nobody finds him, unless a guard of the park
/// runs after him already.
class DisguiseBush : public SimpleInteractableBase,
                     public IMovementSpeedModifier,
                     public IInteractionBlocker {
public:
    void OnInteract(IInteractor& interactor) override
    {
        PlayerCharacter* hero = PlayerCharacter::FetchComponent(&interactor.sceneObject());
        if (!hero)
            return;
        // The wearer takes it off; anybody else who uses it takes it over from him.
        if (hero == _player)
            Detatch();
        else
            Attatch(*hero);
    }

    bool isWorn() const override { return bool(_player); }

    float speedModifier() const override { return _speedModifier; }
    bool blockSprint() const override { return _blockSprint; }
    PlayerInteraction blockedInteractions() const override { return _blockedInteractions; }

    void OnLateUpdate() override
    {
        if (!_player)
            return;
        Vector3 position = _player->mover()->position();
        transform().SetPosition(position);
        // Decided anew each frame: one step shows him, and the first frame in which he is where he
        // was in the last one hides him again. It is also why Detatch() has to show him, since
        // nothing does so after that.
        _player->SetHidden(Math::Same(position, _lastPosition) && IsHidingPossible(*this, _park));
        _lastPosition = position;
    }
    // Otherwise the hero would keep the speed modifier and the blocker of a bush that is gone.
    void OnDisable() override { Detatch(); }

private:
    friend struct Description<DisguiseBush>;

    void Attatch(PlayerCharacter& hero)
    {
        // Frees an earlier wearer first. Once _player is overwritten, nothing here could reach him
        // to take off his modifier and show him again.
        Detatch();
        _player = &hero;
        hero.mover()->AddSpeedModifier(this);
        hero.interactionBlocker()->AddInteractionBlocker(this);
        if (_visionBlocker)
            _visionBlocker->SetActive(false);
    }

    void Detatch()
    {
        // With no wearer there is nothing to undo, so Attatch() and OnDisable() may call this at
        // any time.
        if (!_player)
            return;
        _player->interactionBlocker()->RemoveInteractionBlocker(this);
        _player->mover()->RemoveSpeedModifier(this);
        _player->SetHidden(false);
        // Cleared only after the hero has been put right, as the lines above reach him through it.
        _player = nullptr;
        if (_visionBlocker)
            _visionBlocker->SetActive(true);
    }

    float _speedModifier = 1;
    bool _blockSprint = false;
    Ref<SceneObject> _visionBlocker; // there while nobody wears it
    PlayerInteraction _blockedInteractions = PlayerInteraction::None;

    Ref<IPark> _park;
    Ref<PlayerCharacter> _player; // who wears it
    Vector3 _lastPosition{0};
};
COMPONENT(DisguiseBush)
    .base<SimpleInteractableBase>()
    .field("speedModifier", &DisguiseBush::_speedModifier)
    .field("blockSprint", &DisguiseBush::_blockSprint)
    .field("visionBlocker", &DisguiseBush::_visionBlocker)
    .field("blockedInteractions", &DisguiseBush::_blockedInteractions);
