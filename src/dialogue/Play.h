#pragma once

#include "engine/json/Json.h"

#include <string>

// Dialogues are written as plays. Below each speaker stands what he says, a line for every language; then what happens
// with it, in brackets. Answers follow at the end, and below each what comes of it: another dialogue, or a reply that
// is written right there and can be answered again.
//
//     importance: Critical
//
//     # He has waited here since the bridge fell.
//     Brannock:
//         Stop! Nobody crosses without a song.
//         Стой! Без песни никто не пройдёт.
//         [Brannock looks Angry]
//
//     Orvanel, Right, Cloud:
//         Not one?
//         Ни одной?
//
//     Answers:
//         - I'll play you one.
//           Я тебе сыграю.
//           -> Brannock listens
//         - Later.
//           Позже.
//           Brannock:
//               Later? That's what the bridge said!
//               Позже? Вот и мост так говорил!

/// The play as the data of a `DialogueSettings`; else `problem` says what can't be understood, and where.
Json ReadPlay(const std::string& text, std::string& problem);
