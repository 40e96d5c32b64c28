#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/ISaveable.h"
#include "engine/Authored.h"

/// What a level does with its objects when it begins: saved state first, if there is any.
inline void BeginLevel(SceneObject& root, const Json& saved = {})
{
    SaveDataUtils::LoadSaveables(saved, root.GetAllInChildren<ISaveable>(true));
    for (ICriticalAwake* each : root.GetAllInChildren<ICriticalAwake>(true))
        each->CriticalAwake();
    for (IOrvanelBehaviour* each : root.GetAllInChildren<IOrvanelBehaviour>(true))
        each->ManualAwake().Step();
    for (IOrvanelBehaviour* each : root.GetAllInChildren<IOrvanelBehaviour>(true))
        each->ManualStart().Step();
}

inline Json SavedState(SceneObject& root)
{
    Json saved = Json::Object();
    SaveDataUtils::SaveSaveables(saved, root.GetAllInChildren<ISaveable>(true));
    return saved;
}
