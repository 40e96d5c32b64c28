#pragma once

#include "core/lifetime/StringReferenceField.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/SceneObject.h"
#include "progress/quests/QuestReferences.h"

class ParkReference;
struct NQuestTaskStatusChanged;

/// Gives a level the ground that fits the hero's deeds, baked beforehand: a fence is open, a bridge is there. Stands
/// beside the level's NavigationSurface.
class LevelNavMeshController : public Component {
public:
    /// One deed that changes the ground: a park, or else a task of a quest.
    struct ParkCompletionNavmeshInfo {
        bool GetStatus() const;

        Ref<ParkReference> park;
        QuestAndTaskReference questTask;
        // Whether the deeds behind it in the list matter then.
        bool branchCalculationIfIncomplete = true;
        bool branchCalculationIfComplete = true;

        // What the ground is baked with.
        std::vector<Ref<SceneObject>> onlyBefore, onlyAfterwards;
    };

    /// The ground for some deeds: "01" when only the second is done.
    struct CalculatedData {
        std::string permutationDescriptor;
        StringReferenceField<NavigationMesh> data; // the baked ground
    };

    /// The deeds that are done, up to the last that matters.
    std::string GetPermutation() const;
    std::string GetFullPermutation() const;
    void UpdatePermutation();

    /// Bakes the surface's own ground and all others. False when there was a problem.
    bool WriteBaked(std::string& problem) const;

    void OnCreate() override;

private:
    friend struct Description<LevelNavMeshController>;

    void Check(FieldReader& reader) const;
    void BuildFor(const std::string& permutation) const;
    NavigationMesh* GetCurrentData() const;
    void OnTaskChanged(NQuestTaskStatusChanged& message);

    std::vector<ParkCompletionNavmeshInfo> _parks;
    std::vector<CalculatedData> _calculatedMeshes;
};
