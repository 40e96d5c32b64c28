/*
 * Keeps lists of the panners in each state and turns names into pans. `CameraPanner` enters and
 * removes itself as its routine moves on, and the questions merely test a list for being empty. A
 * request by reference becomes one by GUID, which goes out as a query that the panner answers with
 * itself.
 */
#include "presentation/pans/CameraPannerManager.h"

#include "core/messages/LevelMessages.h"
#include "engine/run/PerRun.h"
#include "levels/CameraPans.h"
#include "presentation/pans/CameraPanner.h"
#include "presentation/pans/CameraPannerReference.h"

#include <algorithm>
#include <array>
#include <vector>

/// By what they do. Panners that go take themselves out.
static PerRun<std::array<std::vector<const CameraPanner*>, 3>> lists;

void CameraPannerManager::Initialize()
{
    Messenger::AddPersistentListener<NLevelUnloading, &CameraPannerManager::Clear>();
}

// ---- Who pans ----

void CameraPannerManager::Add(Pans list, CameraPanner& panner)
{
    (*lists)[list].push_back(&panner);
}

// Takes out one entry, and nothing if there is none. `Add` doesn't look for duplicates, so a
// panner entered twice has to be removed twice.
void CameraPannerManager::Remove(Pans list, CameraPanner& panner)
{
    auto& pans = (*lists)[list];
    if (auto found = std::find(pans.begin(), pans.end(), &panner); found != pans.end())
        pans.erase(found);
}

// Pans cut off by the end of a level would otherwise still count as active in the next.
void CameraPannerManager::Clear()
{
    for (auto& pans : *lists)
        pans.clear();
}

bool CameraPannerManager::hasActivePanner()
{
    return !(*lists)[Active].empty();
}

bool CameraPannerManager::isTransitioning()
{
    return !(*lists)[Transitioning].empty();
}

bool CameraPannerManager::isBlockingDialogueContinue()
{
    return !(*lists)[BlockingDialogue].empty();
}

// Declared in `levels`, so code there can ask without including the panners.
bool CameraPans::hasActive()
{
    return CameraPannerManager::hasActivePanner();
}

// ---- Starting them ----

CameraPanner* CameraPannerManager::TryGetCameraPanner(const std::string& id)
{
    QGetCameraPanner query;
    // Two panners with the same name would both write themselves into the query, and the later
    // would win. The number of answers tells this apart, and neither is taken.
    return Messenger::Dispatch(query, id) == 1 ? query.panner : nullptr;
}

void CameraPannerManager::TriggerPann(const std::string& id, Delegate<> callback)
{
    if (CameraPanner* panner = TryGetCameraPanner(id))
        panner->Activate(std::move(callback));
}

void CameraPannerManager::StartPann(const std::string& id, Delegate<> callback)
{
    if (CameraPanner* panner = TryGetCameraPanner(id))
        panner->StartPanner(std::move(callback));
}

void CameraPannerManager::EndPann(const std::string& id, Delegate<> callback)
{
    if (CameraPanner* panner = TryGetCameraPanner(id))
        panner->EndPanner(std::move(callback));
}

void CameraPannerManager::TriggerPann(const CameraPannerReference* reference, Delegate<> callback)
{
    // A null reference ends like an unknown name: no pan, and the callback is dropped.
    if (reference)
        TriggerPann(reference->guid(), std::move(callback));
}

void CameraPannerManager::StartPann(const CameraPannerReference* reference, Delegate<> callback)
{
    if (reference)
        StartPann(reference->guid(), std::move(callback));
}

void CameraPannerManager::EndPann(const CameraPannerReference* reference, Delegate<> callback)
{
    if (reference)
        EndPann(reference->guid(), std::move(callback));
}
