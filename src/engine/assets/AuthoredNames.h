#pragma once

#include "engine/object/Name.h"

#include <initializer_list>

/// Whether content says `name` at one of these places, which are classes and their fields.
bool IsAuthored(std::initializer_list<const char*> places, const std::string& name);

/// Whether content says it anywhere.
bool IsNamed(const std::string& text);

/// `IsAuthored` for names whose table is what designers have written:
///
///     using SpawnPointName = Name<"spawn point", IsAuthoredAt<"LevelSpawnPoint.spawnPointName">>;
template <Value::Words... places>
bool IsAuthoredAt(const std::string& name)
{
    return IsAuthored({places.text...}, name);
}

// Those that stand for nothing but themselves are listed in content/catalogue.json.
using LayerName = Name<"layer", IsAuthoredAt<"layers">>;
using TagName = Name<"tag", IsAuthoredAt<"tags">>;
using AreaName = Name<"kind of ground", IsAuthoredAt<"areas">>;
