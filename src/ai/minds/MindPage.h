#pragma once

#include "engine/json/Json.h"

#include <string>
#include <vector>

// Minds are written on a page, in files that end in ".mind". Each state begins at the margin and tells what the creature
// does there, then what makes it turn to something else:
//
//     # Walks his round, and runs after whoever he sees.
//     begins: Walks his round
//     saved: true
//
//     Walks his round:
//         walks his round
//         moveSpeedModifier: 0.8
//         when he sees the hero -> Startled
//         as Calm
//
//     Startled:
//         calls the other guards
//         then -> Chases or Walks his round
//
//     Calm:
//         when another guard calls -> Startled
//
// "then" is where a state leads by itself. Of several places with "or" between them, the first that is active counts.
// A state that does nothing is a list of transitions for others, who take it over with "as". `with` adds a component to
// the state. What a creature can do and notice, and in which words, stands beside the classes: look for MindWords. It
// also hears of facts, in content/facts: "when Miller Fed is true -> Rests". Any
// component can be named by itself too, with its fields as data: `WaitBehaviour {"time": 2}`.
//
// The page is a template; scenes place it below a creature and change its parts, as of any other.

/// The page as the data of a template; else `problem` says what can't be understood, and where.
Json ReadMind(const std::string& text, std::string& problem);

/// In which words pages speak of a component. Stands beside it, in its .cpp:
///
///     static const MindWords words[] = {{"waits {time} seconds", "WaitBehaviour"}};
///
/// They can say more than they say: `{"dozes", "EmptyBehaviour", {{"enableFov", false}}}`.
struct MindWords {
    MindWords(const char* words, const char* component, std::vector<Json::Member> more = {});
};
