/*
 * Completes five tasks of one quest in every possible order and checks before each step that
 * Ellvy's invitation is unlocked exactly when two of the others are done. Every order begins by
 * loading an empty save and unlocking the quest again.
 */
#include "engine/World.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"

#include <algorithm>

using enum QuestTaskStatus;

/// The tale's own quests, in any order.
class TaleTest : public World {
protected:
    TaleTest() { QuestManager::Initialise(QuestMasterSettings::instance()); }

    static QuestTaskStatus StatusOf(const char* task)
    {
        return QuestSaveDataManager::GetQuestTaskStatus("Bring a Shovel", task);
    }
};

TEST_F(TaleTest, EllvyIsAskedOnceRumbelowAndTheGardenAreReadyAndWhoAskedHerBeforeIsNotStuck)
{
    // Keep these sorted: next_permutation stops once it wraps round to sorted order, so only a
    // sorted start visits all 120 orders.
    std::vector<std::string> tasks = {"Ask for hands", "Borrow the lanterns", "Free the garden",
                                      "Invite Ellvy", "Lead the foxes out"};
    do {
        QuestSaveDataManager::Load(Json::Array());
        QuestSaveDataManager::UnlockQuest("Bring a Shovel");
        for (const std::string& task : tasks) {
            bool isTime = StatusOf("Ask for hands") == Completed && StatusOf("Free the garden") == Completed;
            // Some orders complete the invitation before its time; from then on only the final
            // check applies.
            if (StatusOf("Invite Ellvy") != Completed) {
                EXPECT_EQ(StatusOf("Invite Ellvy") == Unlocked, isTime) << "before " << task;
                EXPECT_EQ(StatusOf("Come to the gate"), Locked);
            }
            QuestSaveDataManager::SetQuestTaskStatus("Bring a Shovel", task, Completed);
        }
        EXPECT_EQ(StatusOf("Come to the gate"), Unlocked);
    } while (std::next_permutation(tasks.begin(), tasks.end()));
}
