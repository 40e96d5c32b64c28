#include "core/save/PersistentDataManager.h"
#include "engine/World.h"
#include "engine/run/Log.h"
#include "engine/run/Stopwatch.h"

#include <csignal>
#include <random>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

using Data = PersistentDataManager;

class InterruptedSaveTest : public World {
protected:
    InterruptedSaveTest()
    {
        // In memory, since a killed process asks nothing of the disk and flushing is slow.
        folder = std::string("/dev/shm/lirrowand-") + testing::UnitTest::GetInstance()->current_test_info()->name();
        std::filesystem::remove_all(folder);
        Files::SetPersistentData(folder);
    }

    ~InterruptedSaveTest() override { std::filesystem::remove_all(folder); }

    /// Every record of the tree says the same number.
    static bool Save(int number)
    {
        Json records = Data::GetOrCreate("other");
        for (int i = 0; i < 1000; ++i)
            records.Set("record " + std::to_string(i), number);
        return Data::Save("SaveSlot0");
    }

    Files::Path folder;
};

TEST_F(InterruptedSaveTest, AKilledProcessLeavesTheOldStateOrTheNewOne)
{
    // Shared with the process that saves.
    auto* lastSaved = static_cast<volatile int*>(
        mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    ASSERT_TRUE(Save(0));
    Stopwatch oneSave;
    ASSERT_TRUE(Save(0));
    double longest = 2.5e6 * oneSave.seconds();

    std::mt19937 chance(1);
    int torn = 0, progressed = 0;
    for (int i = 0; i < 300; ++i) {
        int before = *lastSaved;
        pid_t saving = fork();
        if (saving == 0)
            for (int number = before + 1;; ++number)
                if (Save(number))
                    *lastSaved = number;
        usleep(useconds_t(std::uniform_real_distribution(0.0, longest)(chance)));
        kill(saving, SIGKILL);
        waitpid(saving, nullptr, 0);

        torn += std::filesystem::exists(folder / "Saves/SaveSlot0.json.new");
        ASSERT_TRUE(Data::Load("SaveSlot0"));
        int loaded = Data::GetOrCreate("other")["record 0"].AsInt(-1);
        ASSERT_TRUE(loaded == *lastSaved || loaded == *lastSaved + 1) << loaded << " after " << *lastSaved;
        for (const auto& [name, number] : Data::GetOrCreate("other").members())
            ASSERT_EQ(number.AsInt(-1), loaded) << name;
        progressed += loaded > before;
        *lastSaved = loaded;
    }
    EXPECT_GT(torn, 10); // else this test would prove nothing
    EXPECT_GT(progressed, 10);
    munmap(const_cast<int*>(lastSaved), sizeof(int));
}

TEST_F(InterruptedSaveTest, AFolderThatCantBeWrittenKeepsItsSaves)
{
    ASSERT_TRUE(Save(1));
    chmod((folder / "Saves").c_str(), 0555);
    uid_t user = geteuid();
    if (user == 0) { // to whom such bits mean nothing
        ASSERT_EQ(seteuid(65534), 0);
    }
    Log::Capture log;
    bool saved = Save(2);
    ASSERT_EQ(seteuid(user), 0);
    chmod((folder / "Saves").c_str(), 0755);

    EXPECT_FALSE(saved);
    EXPECT_TRUE(log.Has("\"SaveSlot0\" was not saved"));
    EXPECT_TRUE(Data::Load("SaveSlot0"));
    EXPECT_EQ(Data::GetOrCreate("other")["record 0"].AsInt(), 1);
    EXPECT_TRUE(Save(2));
}
