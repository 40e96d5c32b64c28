/*
 * Decodes the game's recordings in full and measures them, then feeds damaged copies of one
 * recording to the same decoder. Waveform::Open gives either a waveform or null with a reason in
 * problem. The first test reads length() before and after DecodeTo to notice data that ends early.
 */
#include "engine/audio/Waveform.h"
#include "engine/run/Files.h"

#include <gtest/gtest.h>
#include <random>

/// How a file of the game sounds at its worst.
TEST(RecordingsTest, NoneClipsOrClicks)
{
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(CONTENT_DIR "/sounds")) {
        if (entry.path().extension() != ".ogg")
            continue;
        SCOPED_TRACE(entry.path());
        ++files;
        std::string problem;
        std::shared_ptr<Waveform> waveform = Waveform::Open(*Files::Read(entry.path()), problem);
        ASSERT_TRUE(waveform) << problem;

        int64_t length = waveform->length();
        const int16_t* samples = waveform->DecodeTo(length);
        ASSERT_EQ(waveform->length(), length) << "is cut short";
        // Channels are interleaved, so the previous sample of the same channel lies step back: in
        // stereo, sample 5 is compared with 3.
        int step = waveform->channels(), loudest = 0, steepest = 0;
        for (int64_t i = 0; i < length * step; ++i) {
            loudest = std::max(loudest, std::abs(samples[i]));
            if (i >= step)
                steepest = std::max(steepest, std::abs(samples[i] - samples[i - step]));
        }
        EXPECT_GT(loudest, 2000);
        EXPECT_LT(loudest, 30000);
        // From the end back to the beginning is no greater leap than any within.
        EXPECT_LE(std::abs(samples[0] - samples[(length - 1) * step]), steepest);
    }
    // With no .ogg found, the loop would pass without checking anything.
    EXPECT_GT(files, 0);
}

TEST(RecordingsTest, DamagedFilesAreRefusedOrEndEarly)
{
    const std::string whole = *Files::Read(CONTENT_DIR "/sounds/ui/item.ogg");
    std::minstd_rand chance;
    for (int i = 0; i < 300; ++i) {
        // Every third copy is cut, perhaps to nothing, hence the check for empty before the
        // modulo. Copy 3 is cut and gets 3 flips, copy 7 stays whole and gets 2.
        std::string damaged = whole.substr(0, i % 3 ? whole.size() : chance() % whole.size());
        for (int flips = i % 5; flips > 0 && !damaged.empty(); --flips)
            damaged[chance() % damaged.size()] ^= char(1 << chance() % 8);
        std::string problem;
        if (std::shared_ptr<Waveform> waveform = Waveform::Open(damaged, problem)) {
            waveform->DecodeTo(waveform->length());
            waveform->DecodeTo(waveform->length());
        } else {
            EXPECT_FALSE(problem.empty());
        }
    }
}
