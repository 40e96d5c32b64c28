#pragma once

#include "engine/json/Json.h"

#include <string>

// Dialogues are written as plays. Below each speaker stands what he says, a line for every language; then what happens
// with it, in brackets. Answers follow at the end.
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
//         - Later.
//           Позже.

/// The play as the data of a `DialogueSettings`; else `problem` says what can't be understood, and where.
Json ReadPlay(const std::string& text, std::string& problem);
