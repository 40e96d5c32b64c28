#include "core/contracts/Requirements.h"

#include "engine/object/Describe.h"

RECORD(RequirementsList).field("_rq", &RequirementsList::_rq).alone();
RECORD(NotifyingRequirementsList).field("_rq", &NotifyingRequirementsList::_rq).alone();
