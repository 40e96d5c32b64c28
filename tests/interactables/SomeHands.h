/*
 * Lets tests use interactables through an interactor that looks up its mover on its own object at
 * each call and ignores whatever it is told to take or release.
 */
#pragma once

#include "movement/mover/CharacterMover.h"
#include "player/interaction/InteractionContracts.h"

/// Somebody who can use things, and holds none.
struct SomeHands : Component, IInteractor {
    SceneObject& sceneObject() override { return object(); }
    CharacterMover* mover() override { return CharacterMover::FetchComponent(&object()); }
    CharacterAnimation* Anim() override { return nullptr; }
    void Release(bool) override {}
    void Regrab(IGrabable&) override {}
    void PickUpItem(IPickupable&) override {}
};
