#pragma once

#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"

#include <gtest/gtest.h>

/// A test with a fresh world: nothing static is left from another, and time goes only where the test says.
class World : public testing::Test {
protected:
    World() { PerRunBase::ResetAll(); }
    ~World() override { PerRunBase::ResetAll(); }

    static void Frames(int count = 1)
    {
        while (count-- > 0)
            PlayFrame(0.02f);
    }

    static void Play(float seconds) { Frames(int(seconds / 0.02f + 0.5f)); }

    /// A content folder of the test's own with these files.
    static void Author(std::initializer_list<std::pair<const char*, const char*>> files)
    {
        Files::Path folder = testing::TempDir() + "content-" + testing::UnitTest::GetInstance()->current_test_info()->name();
        std::filesystem::remove_all(folder);
        for (const auto& [name, text] : files)
            Files::Write(folder / name, text);
        Files::SetContent(folder);
    }
};
