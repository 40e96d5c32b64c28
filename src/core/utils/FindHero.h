#pragma once

#include "core/messages/PlayerMessages.h"

/// None before his level has loaded.
inline PlayerCharacter* FindHero()
{
    QGetPlayer query;
    Messenger::Dispatch(query);
    return query.player;
}

inline Vector3 HeroPosition()
{
    QPlayerPosition query;
    Messenger::Dispatch(query);
    return query.position;
}
