/*
 * Lets a dialogue depend on whether a chosen TuneReactor is complete or still open, with the
 * status field picking which of the two satisfies it.
 */
#include "engine/object/Describe.h"
#include "scripting/DialogueRequirement.h"
#include "tunes/TuneReactor.h"

/// Whether a reactor is complete. Asked in place, by its "type".
struct TuneReactorRequirement : DialogueRequirement {
    enum class Status { NotCompleted, Completed };

    bool isSatisfied() const override
    {
        // Without a reactor this is false for either status, so NotCompleted isn't met by an empty
        // reference.
        return _tuneReqactor && _tuneReqactor->isComplete() == (_status == Status::Completed);
    }

    Ref<TuneReactor> _tuneReqactor;
    Status _status = Status::NotCompleted;
};
ENUM_NAMES(TuneReactorRequirement::Status, {TuneReactorRequirement::Status::NotCompleted, "NotCompleted"},
           {TuneReactorRequirement::Status::Completed, "Completed"})
RECORD(TuneReactorRequirement)
    .base<DialogueRequirement>()
    .field("tuneReqactor", &TuneReactorRequirement::_tuneReqactor)
    .field("status", &TuneReactorRequirement::_status);
