#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"

#include <string>

class BaseSignPickup;
class DialogueReference;
class ParkGuardNewAI;
class Transform;

// A park is a place that guards keep, until the hero has pulled down its signs.

enum class ParkStatus : int { Unchanged = 0, Started = 1, Complete = 2 };

ENUM_NAMES(ParkStatus, {ParkStatus::Unchanged, "Unchanged"}, {ParkStatus::Started, "Started"},
           {ParkStatus::Complete, "Complete"})

/// A park, as everybody else knows it.
class IPark {
public:
    virtual ~IPark() = default;

    virtual const std::string& id() const = 0;

    /// A guard of the park runs after the hero.
    virtual bool isPlayerVisibleByGuard() const = 0;
    /// Whether the hero is where guards may go.
    virtual bool IsPlayerInDangerZone() const = 0;
    virtual bool IsLegalGuardPosition(Vector3 position) const = 0;
    /// Where the hero begins anew when he was caught.
    virtual Vector3 GetEntryPosition() const = 0;

    virtual void RegisterGuard(ParkGuardNewAI& guard) = 0;
    /// What the guard then says; may be none.
    virtual void TriggerGuardCaughtPlayer(const DialogueReference& dialogue) = 0;
    virtual void SetComplete() = 0;
};

/// Goes to the park itself.
struct NParkPlayerEnter : IMessageTo<Object*> {
    IPark* park = nullptr;
    bool shouldTriggerSignsAlert = false; // the player is told what to do here
    bool showSigncounterHud = true;
};

/// Goes to the park itself.
struct NParkPlayerExit : IMessageTo<Object*> {
    IPark* park = nullptr;
};

/// A guard has caught the hero.
struct NParkGuardCaughtPlayer : IMessage {
    IPark* park = nullptr;
};

/// The hero was caught there, and all begins anew.
struct NParkReset : IMessage {
    IPark* park = nullptr;
};

/// Sent before the status is stored.
struct NParkStatusChanged : IMessage {
    std::string id;
    ParkStatus status{};
    Transform* completePosition = nullptr; // where the hero stands then, when it is complete
};

/// Signs were put up or pulled down.
struct NParkRulesUpdated : IMessage {
    int activeSignsCount = 0; // that still stand
    int totalSignsCount = 0;
    IPark* park = nullptr;
};

/// A sign goes up in flames.
struct NBonfireBurnSign : IMessage {
    BaseSignPickup* sign = nullptr;
};
