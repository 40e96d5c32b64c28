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
    // In memory: a killed process asks nothing of the disk, and flushing is slow.
    InterruptedSaveTest() { Files::SetPersistentData(data); }
    ~InterruptedSaveTest() override { std::filesystem::remove_all(data); }

    /// Every record of the tree says the same number.
    static bool Save(int number)
    {
        Json records = Data::GetOrCreate("other");
        for (int i = 0; i < 10'000; ++i)
            records.Set("record " + std::to_string(i), number);
        return Data::Save("SaveSlot0");
    }

    const Files::Path data = "/dev/shm" / folder.filename();
};

TEST_F(InterruptedSaveTest, AKilledProcessLeavesTheOldStateOrTheNewOne)
{
    std::string states[2];
    for (int i : {1, 0}) {
        ASSERT_TRUE(Save(i));
        states[i] = Data::GetLiveData();
    }
    struct Shared { // with the process that saves
        volatile int saves;
        volatile bool isSaving;
    };
    auto& shared = *static_cast<Shared*>(
        mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));

    Stopwatch writing; // tells how long one takes here, so that the kills fall into them
    ASSERT_TRUE(Data::WriteFile("SaveSlot0", states[0], true));
    int longest = int(writing.seconds() * 2e6f) + 2;

    std::mt19937 chance(1);
    int torn = 0;
    for (int i = 0; i < 300; ++i) {
        shared.isSaving = false;
        pid_t saving = fork();
        while (saving == 0)
            if (shared.isSaving = true; Data::WriteFile("SaveSlot0", states[(shared.saves + 1) % 2], true))
                shared.saves = shared.saves + 1;
        while (!shared.isSaving)
            usleep(50);
        usleep(chance() % longest);
        kill(saving, SIGKILL);
        waitpid(saving, nullptr, 0);

        auto count = [&] { return std::distance(std::filesystem::directory_iterator(data / "Saves"), {}); };
        torn += count() > 1;
        ASSERT_TRUE(Files::LockPersistentData()); // as the next game does
        ASSERT_EQ(count(), 1);
        std::string left = Files::Read(data / "Saves/SaveSlot0.json").value_or("");
        bool isNew = left == states[(shared.saves + 1) % 2]; // in place, but not yet counted
        ASSERT_TRUE(isNew || left == states[shared.saves % 2]);
        shared.saves = shared.saves + isNew;
    }
    EXPECT_GT(torn, 10); // else this test would prove nothing
    EXPECT_TRUE(Data::Load("SaveSlot0"));
    munmap(&shared, sizeof(Shared));
}

TEST_F(InterruptedSaveTest, AFolderThatCantBeWrittenKeepsItsSaves)
{
    ASSERT_TRUE(Save(1));
    chmod((data / "Saves").c_str(), 0555);
    uid_t user = geteuid();
    if (user == 0) { // to whom such bits mean nothing
        ASSERT_EQ(seteuid(65534), 0);
    }
    Log::Capture log;
    bool saved = Save(2);
    ASSERT_EQ(seteuid(user), 0);
    chmod((data / "Saves").c_str(), 0755);

    EXPECT_FALSE(saved);
    EXPECT_TRUE(log.Has("\"SaveSlot0\" was not saved"));
    EXPECT_TRUE(Data::Load("SaveSlot0"));
    EXPECT_EQ(Data::GetOrCreate("other")["record 0"].AsInt(), 1);
    EXPECT_TRUE(Save(2));
}
