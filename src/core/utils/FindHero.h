#pragma once

#include "core/messages/PlayerMessages.h"

/// None before his level has loaded.
inline PlayerCharacter* FindHero()
{
    return Messenger::Ask<QGetPlayer>().player;
}

inline Vector3 HeroPosition()
{
    return Messenger::Ask<QPlayerPosition>().position;
}
