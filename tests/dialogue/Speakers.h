#pragma once

#include "core/messages/CharacterIds.h"

/// Some of those who stand in content/people, for tests.
namespace Speakers {
constexpr CharacterIds Hedgehog{19}, Tobrin{51}, Duck{70}, Bramwistle{110}, Durrow{370}, Rumbelow{373},
    Pimsey{391}, Brannock{392}, Wistrel{395};
}
