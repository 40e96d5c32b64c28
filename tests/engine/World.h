#pragma once

#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"

#include <gtest/gtest.h>
#include <unistd.h>

/// A test with a fresh world: nothing static is left from another, and time goes only where the test says.
class World : public testing::Test {
protected:
    World()
    {
        PerRunBase::ResetAll();
        Files::SetPersistentData(folder / "data");
    }
    ~World() override
    {
        PerRunBase::ResetAll();
        std::filesystem::remove_all(folder);
    }

    /// The test's own, and gone with it.
    const Files::Path folder = testing::TempDir() + testing::UnitTest::GetInstance()->current_test_info()->name() +
                               "-" + std::to_string(getpid());

    static void Frames(int count = 1)
    {
        while (count-- > 0)
            PlayFrame(0.02f);
    }

    static void Play(float seconds) { Frames(int(seconds / 0.02f + 0.5f)); }

    /// A content folder of the test's own with these files.
    void Author(std::initializer_list<std::pair<const char*, const char*>> files) const
    {
        std::filesystem::remove_all(folder / "content");
        for (const auto& [name, text] : files)
            Files::Write(folder / "content" / name, text);
        Files::SetContent(folder / "content");
    }
};
