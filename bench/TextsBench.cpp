/*
 * Times the first lookup of a text after a reset, so that reading the whole table counts too.
 * Twenty generated files with 1,000 entries each are written beforehand, and each iteration starts
 * again from nothing.
 */
#include "engine/run/Files.h"
#include "engine/run/PerRun.h"
#include "text/localisation/LocalisationSettings.h"

#include <benchmark/benchmark.h>

/// The table of a game with much to say, in two languages: from its files until a text can be read. At most 50 ms.
static void TableOf20000Texts(benchmark::State& state)
{
    // A copy, since the content folder changes below and has to be put back at the end.
    const Files::Path before = Files::content();
    const Files::Path content = std::filesystem::temp_directory_path() / "lirrowand-texts";
    Files::Write(
        content / "Assets/6. Settings/Localisation Settings.asset.json",
        R"({"type": "LocalisationSettings", "languageData": [{"languageCodes": "en"}, {"languageCodes": "ru"}]})");
    for (int file = 0; file < 20; ++file) {
        std::string texts = R"({"type": "LocalisationEntriesCache", "texts": {"NOTE": ["", ""])";
        // Gives each file a key of its own; with the 999 texts below it makes 1,000 entries.
        texts.replace(texts.find("NOTE"), 4, "NOTE_" + std::to_string(file));
        for (int i = 0; i < 999; ++i)
            texts +=
                ",\"TEXT_" + std::to_string(file * 1000 + i) +
                R"(": ["Whoever finds the flute may keep it.", "Кто найдёт флейту, тот пусть её оставит себе."])";
        Files::Write(content / "texts" / (std::to_string(file) + ".texts.json"), texts + "}}");
    }

    for (auto _ : state) {
        // The reset drops the table of the round before, so each lookup reads it again, but its
        // own cost stays out of the time.
        state.PauseTiming();
        PerRunBase::ResetAll();
        Files::SetContent(content);
        state.ResumeTiming();
        // Key 19500 is text 500 of file 19, the last one.
        benchmark::DoNotOptimize(LocalisationSettings::GetTextValue("TEXT_19500", true));
    }
    PerRunBase::ResetAll();
    Files::SetContent(before);
    std::filesystem::remove_all(content);
}
BENCHMARK(TableOf20000Texts)->Unit(benchmark::kMillisecond);
