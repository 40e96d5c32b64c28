#include "cutscenes/CutsceneVideoManager.h"

#include "core/save/PersistentDataManager.h"
#include "engine/run/PerRun.h"

#include <set>

static constexpr const char* COMPLETED_KEY = "cutscenesCompleted";

static PerRun<std::set<std::string>> completedCutscenes;

void CutsceneVideoManager::SetCutsceneCompleted(const std::string& name)
{
    completedCutscenes->insert(name);
}

bool CutsceneVideoManager::HasCutsceneCompleted(const std::string& name)
{
    return completedCutscenes->count(name);
}

void CutsceneVideoManager::Save(Json record)
{
    Json names = Json::Array();
    for (const std::string& each : *completedCutscenes)
        names.Add(each);
    record.Set(COMPLETED_KEY, names);
}

void CutsceneVideoManager::Load(const Json& record)
{
    completedCutscenes->clear();
    for (const Json& each : PersistentDataManager::ListIn(record, COMPLETED_KEY).items())
        if (each.isText())
            SetCutsceneCompleted(each.AsText());
        else
            PersistentDataManager::ReportDamage("a cutscene that was seen has no name");
}
