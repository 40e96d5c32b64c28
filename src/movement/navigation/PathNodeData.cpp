/*
 * Describes the waypoint component for waiting, with its time as a field.
 */
#include "movement/navigation/PathNodeData.h"

#include "engine/object/Describe.h"

COMPONENT(WaitPathNodeData).field("waitTime", &WaitPathNodeData::_waitTime);
