#pragma once

#include "engine/json/Json.h"
#include "engine/run/Files.h"

#include <functional>
#include <string>
#include <vector>

/// The real game played from a script, in virtual time. tests/journeys/README.md tells how to write one.
class Journey {
public:
    using Words = std::vector<std::string>;

    /// Something that a script can ask the game: `check level is ready` asks the noun "level".
    struct Noun {
        Noun(const char* name, Json (*ask)(const Words& words));
    };

    /// Something to do whenever a journey starts the program, such as listening to it.
    struct Watcher {
        explicit Watcher(void (*watch)());
    };

    struct Settings {
        Files::Path script;
        Files::Path pictures;           // where pictures go; none are taken when empty
        std::function<void()> start; // starts the program, at first and after `restart`
    };

    /// Plays it to its end. The first failed step is told on the error stream; true when all went well.
    static bool Play(const Settings& settings);

    /// The messages sent since the last thing that the player did.
    static std::vector<std::string>& messages();
};
