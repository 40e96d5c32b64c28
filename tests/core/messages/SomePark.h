#pragma once

#include "core/messages/ParkMessages.h"
#include "engine/object/SceneObject.h"

#include <vector>

/// A park that only notes what it is told. Guards stay to the left of its border.
struct SomePark : Component, IPark {
    const std::string& id() const override { return object().name(); }
    bool isPlayerVisibleByGuard() const override { return isAlarmed; }
    bool IsPlayerInDangerZone() const override { return false; }
    bool IsLegalGuardPosition(Vector3 position) const override { return position.x < border; }
    Vector3 GetEntryPosition() const override { return transform().position(); }
    void RegisterGuard(ParkGuardNewAI& guard) override { guards.push_back(&guard); }
    void TriggerGuardCaughtPlayer(const DialogueReference&) override { ++caught; }
    void SetComplete() override {}

    float border = 1000;
    bool isAlarmed = false;
    std::vector<ParkGuardNewAI*> guards;
    int caught = 0;
};
