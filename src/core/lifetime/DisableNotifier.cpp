/*
 * Declares the notifier to the engine as a component without described fields.
 */
#include "core/lifetime/DisableNotifier.h"

#include "engine/object/Describe.h"

COMPONENT(DisableNotifier);
