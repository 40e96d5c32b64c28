/*
 * Checks that files and the folder for persistent data hold up when the disk is full, another
 * process has the lock or a folder is closed. Forked children play the other process and report
 * through their exit codes.
 */
#include "engine/run/Files.h"

#include "engine/FullDisk.h"
#include "engine/run/PerRun.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

TEST(Files, FailedWriteKeepsTheOldFileAndTellsWhy)
{
    Files::Path folder = testing::TempDir() + "files-test";
    std::filesystem::remove_all(folder);
    ASSERT_TRUE(Files::Write(folder / "deep/slot.json", "old"));

    std::string problem;
    {
        // The disk is full only within this block. The old text has to survive the failed write
        // and still be readable afterwards.
        FullDisk disk;
        EXPECT_FALSE(Files::Write(folder / "deep/slot.json", "new", &problem));
    }
    EXPECT_NE(problem.find("slot.json"), std::string::npos);
    EXPECT_EQ(Files::Read(folder / "deep/slot.json"), "old");
    EXPECT_EQ(Files::Read(folder / "missing"), std::nullopt);
    EXPECT_EQ(Files::Read(folder), std::nullopt);
}

TEST(Files, TwoGamesDontShareTheirData)
{
    Files::SetPersistentData(testing::TempDir() + "files-lock-test");
    ASSERT_TRUE(Files::LockPersistentData());
    // Forked while the parent holds the lock. The child exits with the result of its own attempt,
    // so 0 means that it was refused.
    pid_t second = fork();
    if (second == 0)
        _exit(Files::LockPersistentData());
    int got = -1;
    waitpid(second, &got, 0);
    EXPECT_EQ(got, 0);
    PerRunBase::ResetAll();
}

TEST(Files, AFolderThatIsClosedToThePlayerDoesNotKeepHimOut)
{
    Files::Path data = testing::TempDir() + "files-closed-test", closed = data / "closed";
    std::filesystem::create_directories(closed);
    std::filesystem::permissions(closed, std::filesystem::perms::none);
    pid_t player = fork();
    if (player == 0) {
        // A root user would pass through the closed folder, so the child first gives up its
        // rights. Exit code 2 tells a failure to do so from a failed lock.
        if (geteuid() == 0 && seteuid(65534) != 0) // nothing is closed to root
            _exit(2);
        Files::SetPersistentData(data);
        _exit(Files::LockPersistentData() ? 0 : 1);
    }
    int got = -1;
    waitpid(player, &got, 0);
    EXPECT_EQ(got, 0);
    std::filesystem::remove_all(data);
}
