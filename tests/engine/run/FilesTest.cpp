#include "engine/run/Files.h"

#include <gtest/gtest.h>

TEST(Files, FailedWriteKeepsTheOldFileAndTellsWhy)
{
    Files::Path folder = testing::TempDir() + "files-test";
    std::filesystem::remove_all(folder);
    ASSERT_TRUE(Files::Write(folder / "deep/slot.json", "old"));

    // A folder in the way of the temporary file makes the write fail, also for root.
    std::filesystem::create_directories(folder / "deep/slot.json.new/x");
    std::string problem;
    EXPECT_FALSE(Files::Write(folder / "deep/slot.json", "new", &problem));
    EXPECT_NE(problem.find("slot.json"), std::string::npos);
    EXPECT_EQ(Files::Read(folder / "deep/slot.json"), "old");
    EXPECT_EQ(Files::Read(folder / "missing"), std::nullopt);
    EXPECT_EQ(Files::Read(folder), std::nullopt);
}
