#include "engine/object/Describe.h"
#include "progress/parks/ParkReference.h"
#include "scripting/DialogueRequirement.h"

// What a level asks of parks. Code never asks for these, so they have no header.

/// Whether a park is complete, or how far it is.
struct ParkStatusRequirement : DialogueRequirement {
    bool isSatisfied() const override { return _park && (_park->status() == _status) != _invert; }

    Ref<ParkReference> _park;
    ParkStatus _status = ParkStatus::Unchanged;
    bool _invert = false;
};

RECORD(ParkStatusRequirement)
    .base<DialogueRequirement>()
    .called("ParkStatus")
    .field("park", &ParkStatusRequirement::_park)
    .field("status", &ParkStatusRequirement::_status)
    .field("invert", &ParkStatusRequirement::_invert);

struct ParkInteractionRequirement : Component, IInteractionRequirement {
    bool isSatisfied() const override
    {
        return _parkReference && (_parkReference->status() == _requiredStatus) != _invert;
    }

    Ref<ParkReference> _parkReference;
    ParkStatus _requiredStatus = ParkStatus::Unchanged;
    bool _invert = false;
};

COMPONENT(ParkInteractionRequirement)
    .field("parkReference", &ParkInteractionRequirement::_parkReference)
    .field("requiredStatus", &ParkInteractionRequirement::_requiredStatus)
    .field("invert", &ParkInteractionRequirement::_invert);

/// Hides something while a guard of the park around it runs after the hero.
struct HideWhenPlayerSeenByPolice : Component {
    void OnStart() override { _park = GetInParents<IPark>(true); }

    void OnUpdate() override
    {
        if (_park)
            _toggleObject->SetActive(!_park->isPlayerVisibleByGuard());
    }

    Ref<SceneObject> _toggleObject;
    Ref<IPark> _park;
};

COMPONENT(HideWhenPlayerSeenByPolice).needs("toggleObject", &HideWhenPlayerSeenByPolice::_toggleObject);
