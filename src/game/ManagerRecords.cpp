#include "core/save/ManagerRecords.h"

#include "audio/MusicManager.h"

std::span<const ManagerRecord> ManagerRecords()
{
    static constexpr ManagerRecord records[] = {
        {"music", MusicManager::Save, MusicManager::Load, MusicManager::Reset},
    };
    return records;
}
