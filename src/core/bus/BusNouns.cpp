#include "core/bus/Messenger.h"
#include "engine/journey/Journey.h"

/// Lets journeys ask for messages: `wait until message NLevelReady is sent`.
static const Journey::Watcher messages([] {
    Messenger::Watch([](const std::string& name) { Journey::messages().push_back(name); });
});
