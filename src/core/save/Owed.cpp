/*
 * Keeps a list of open debts for each kind, in memory for the run and as arrays of text in the
 * save. Add and Settle change the lists, Save writes them out, and Load replaces them by those of
 * a record. DropSettled goes the other way round: it trims an earlier record by what is still open
 * now, so the present debts must be loaded when it is called.
 */
#include "core/save/Owed.h"

#include "core/save/PersistentDataManager.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <map>

/// By kind, the oldest first.
static PerRun<std::map<std::string, std::vector<std::string>>> debts;

void Owed::Add(const std::string& kind, const std::string& what)
{
    if (!Has(kind, what))
        (*debts)[kind].push_back(what);
}

bool Owed::Settle(const std::string& kind, const std::string& what)
{
    return std::erase((*debts)[kind], what) > 0;
}

bool Owed::Has(const std::string& kind, const std::string& what)
{
    // Asking for an unknown kind makes an empty list for it, which Save then writes as an empty
    // array.
    const std::vector<std::string>& all = (*debts)[kind];
    return std::find(all.begin(), all.end(), what) != all.end();
}

std::vector<std::string> Owed::All(const std::string& kind)
{
    return (*debts)[kind];
}

// ---- On record ----

void Owed::Save(Json record)
{
    for (const auto& [kind, all] : *debts) {
        Json list = Json::Array();
        for (const std::string& each : all)
            list.Add(each);
        record.Set(kind, list);
    }
}

void Owed::Load(const Json& record)
{
    // Debts of the game played before would otherwise mix with the loaded ones.
    debts->clear();
    for (const auto& [kind, all] : record.members())
        for (const Json& each : PersistentDataManager::ListIn(record, kind).items())
            if (each.isText())
                Add(kind, each.AsText());
            else
                PersistentDataManager::ReportDamage("something is owed to the hero, and nobody knows what");
}

void Owed::DropSettled(Json record)
{
    // With "a" and "b" on the record and only "b" still open, the list becomes just "b". Debts
    // made since then are not added.
    for (const auto& [kind, all] : record.members()) {
        Json list = Json::Array();
        for (const Json& each : all.items())
            if (Has(kind, each.AsText()))
                list.Add(each);
        record.Set(kind, list);
    }
}
