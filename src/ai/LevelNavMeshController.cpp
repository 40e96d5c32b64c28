/*
 * Picks, from navigation meshes baked beforehand, the one that fits which parks and quest tasks
 * are done, and hands it to the NavigationSurface beside it. The deeds become a string of 0 and 1,
 * and the mesh whose descriptor equals it is taken. Changes of parks and tasks arrive as events
 * and end in UpdatePermutation, which swaps the mesh and announces it. Baking goes the other way:
 * a descriptor is turned into objects switched on or off before its mesh is written.
 */
#include "ai/LevelNavMeshController.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/StoryMessages.h"
#include "engine/object/Describe.h"
#include "progress/parks/ParkReference.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "progress/quests/TaskCompletion.h"

using ParkInfo = LevelNavMeshController::ParkCompletionNavmeshInfo;

RECORD(LevelNavMeshController::ParkCompletionNavmeshInfo)
    .field("park", &ParkInfo::park)
    .field("questTask", &ParkInfo::questTask)
    .field("branchCalculationIfIncomplete", &ParkInfo::branchCalculationIfIncomplete)
    .field("branchCalculationIfComplete", &ParkInfo::branchCalculationIfComplete)
    .field("onlyBefore", &ParkInfo::onlyBefore)
    .field("onlyAfterwards", &ParkInfo::onlyAfterwards);

RECORD(LevelNavMeshController::CalculatedData)
    .field("permutationDescriptor", &LevelNavMeshController::CalculatedData::permutationDescriptor)
    .field("data", &LevelNavMeshController::CalculatedData::data);

COMPONENT(LevelNavMeshController)
    .field("parks", &LevelNavMeshController::_parks)
    .field("calculatedMeshes", &LevelNavMeshController::_calculatedMeshes)
    .check(&LevelNavMeshController::Check);

void LevelNavMeshController::Check(FieldReader& reader) const
{
    if (!Get<NavigationSurface>())
        reader.Problem("has no NavigationSurface beside it");
    // A descriptor may be shorter than the list, since GetPermutation can stop early: with three
    // parks "0" and "011" pass, "" and "0110" don't.
    for (const CalculatedData& each : _calculatedMeshes) {
        const std::string& deeds = each.permutationDescriptor;
        if (deeds.empty() || deeds.size() > _parks.size() ||
            deeds.find_first_not_of("01") != std::string::npos)
            reader.Problem("\"" + deeds + "\" has to be a 0 or 1 for each of its parks");
    }
}

// ---- Which deeds are done ----

bool ParkInfo::GetStatus() const
{
    // With a park set, questTask isn't looked at; OnTaskChanged relies on that.
    return park ? park->status() == ParkStatus::Complete : IsDone(questTask);
}

std::string LevelNavMeshController::GetFullPermutation() const
{
    std::string deeds;
    for (const ParkInfo& each : _parks)
        deeds += each.GetStatus() ? '1' : '0';
    return deeds;
}

std::string LevelNavMeshController::GetPermutation() const
{
    std::string deeds;
    for (const ParkInfo& each : _parks) {
        bool isDone = each.GetStatus();
        deeds += isDone ? '1' : '0';
        // The flag for the state just found decides whether the walk goes on. If the first of
        // three parks is undone and its branchCalculationIfIncomplete is false, the result is "0",
        // not "000".
        if (!(isDone ? each.branchCalculationIfComplete : each.branchCalculationIfIncomplete))
            break;
    }
    return deeds;
}

// ---- The ground for them ----

void LevelNavMeshController::OnCreate()
{
    for (const CalculatedData& each : _calculatedMeshes)
        each.data.value(); // now, rather than in the middle of the game
    for (const ParkInfo& each : _parks)
        if (each.park)
            each.park->onChanged().Add(this, &LevelNavMeshController::UpdatePermutation);
    Messenger::AddListener<NQuestTaskStatusChanged, &LevelNavMeshController::OnTaskChanged>(this);
    // Deeds done before the listeners were added bring no event here, so the first choice is made
    // directly.
    UpdatePermutation();
}

void LevelNavMeshController::OnTaskChanged(NQuestTaskStatusChanged& message)
{
    QuestAndTaskReference changed{message.quest->guid(), message.taskGuid};
    auto isMeant = [&](const ParkInfo& each) { return !each.park && each.questTask == changed; };
    if (std::any_of(_parks.begin(), _parks.end(), isMeant))
        UpdatePermutation();
}

/// None when nothing was baked for what is done, or when something is done that should not matter yet.
NavigationMesh* LevelNavMeshController::GetCurrentData() const
{
    std::string deeds = GetPermutation();
    // Looks for a 1 behind the place where GetPermutation stopped: with "0" and a full "010" it is
    // found at index 1, and no mesh is chosen. If nothing was cut off, the search starts at the
    // end and finds none.
    if (GetFullPermutation().find('1', deeds.size()) != std::string::npos)
        return nullptr;
    for (const CalculatedData& each : _calculatedMeshes)
        if (each.permutationDescriptor == deeds)
            return each.data.value();
    return nullptr;
}

void LevelNavMeshController::UpdatePermutation()
{
    auto* surface = Get<NavigationSurface>();
    NavigationMesh* ground = GetCurrentData();
    // Without a fitting mesh the present one stays. The comparison keeps NNavMeshUpdated from
    // going out when the ground is the same as before.
    if (!surface || !ground || ground == surface->mesh())
        return;
    surface->SetMesh(ground);
    Messenger::Dispatch(NNavMeshUpdated{});
}

// ---- Baking ----

void LevelNavMeshController::BuildFor(const std::string& permutation) const
{
    for (size_t i = 0; i < _parks.size(); ++i) {
        // Places past the end of the string count as undone, so "" means nothing done and "1" just
        // the first deed.
        bool isDone = i < permutation.size() && permutation[i] == '1';
        for (const Ref<SceneObject>& each : _parks[i].onlyBefore)
            if (each)
                each->SetActive(!isDone);
        for (const Ref<SceneObject>& each : _parks[i].onlyAfterwards)
            if (each)
                each->SetActive(isDone);
    }
}

bool LevelNavMeshController::WriteBaked(std::string& problem) const
{
    const auto* surface = Get<NavigationSurface>();
    BuildFor("");
    bool isGood = surface && surface->WriteBaked(problem);
    for (const CalculatedData& each : _calculatedMeshes) {
        BuildFor(each.permutationDescriptor);
        // After a failure nothing more is written. A missing surface has made isGood false
        // already, so the null pointer isn't used here.
        isGood = isGood && surface->WriteBaked(each.data.path, problem);
    }
    BuildFor("");
    return isGood;
}
