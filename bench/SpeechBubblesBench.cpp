/*
 * Times frames in which five speakers sway while the animated letters of their speech bubbles
 * follow them. Begin copies the game's content to a temporary folder and adds one dialogue per
 * speaker, so the real content stays untouched. The benchmark then builds the interface from its
 * template, adds a camera, starts a dialogue for each speaker and plays 300 frames before timing.
 * The names "Song 0" to "Song 4" tie the files to the dialogues asked for later, so both places
 * have to agree.
 */
#include "dialogue/DialogueInstance.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/bubbles/DialoguePanel.h"
#include "dialogue/bubbles/DialogueUnit.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/render/Camera.h"
#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "text/settings/SettingsManager.h"

#include <benchmark/benchmark.h>

#include <cmath>

static constexpr float frameTime = 1 / 60.0f;
static constexpr int bubbleCount = 5;

/// The game's content with something to say.
static void Begin(const Files::Path& folder)
{
    PerRunBase::ResetAll();
    // Leftovers must go first: without an option to overwrite, the copy below fails on files that
    // already exist.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    // Copies folders with all they hold, which may take a while but happens outside the timed
    // loop.
    std::filesystem::copy(CONTENT_DIR, folder / "content", std::filesystem::copy_options::recursive);
    for (int i = 0; i < bubbleCount; ++i)
        Files::Write(folder / ("content/dialogues/Song " + std::to_string(i) + ".dialogue"),
                     "importance: Important\n\nDuck:\n"
                     "    <wave=8>One egg, two eggs, three eggs in a row</wave>, and "
                     "<wiggle=3>nobody</wiggle> sings.\n"
                     "    x\n");
    Files::SetContent(folder / "content");
    Files::SetPersistentData(folder / "data");
    SettingsManager::Initialise();
}

/// A frame in which five speakers walk about while the letters above them wave, all but what the graphics card does.
static void FiveSpeechBubbles(benchmark::State& state)
{
    Files::Path folder = std::filesystem::temp_directory_path() / "bubbles-bench";
    Begin(folder);
    ObjectBuilder builder("bench");
    SceneObject& ui = builder.Add(Json::Parse(R"({"name": "UI",
        "components": {"Canvas": {"referenceSize": [1920, 1080]}, "UIController": {}, "FontManager": {}},
        "children": [{"template": "templates/screens/Speech Bubbles"}]})"));
    builder.Finish();
    ui.Awaken();
    SceneObject::Create("Camera").Add<Camera>().transform().SetPosition({0, 0, -10});

    std::vector<SceneObject*> speakers;
    for (int i = 0; i < bubbleCount; ++i) {
        SceneObject& speaker = *speakers.emplace_back(&SceneObject::Create("Speaker"));
        // Every speaker gets an instance of its own and is also set as the target of the
        // character. The dialogue is dereferenced unchecked, so its file must have been found.
        ui.GetInChildren<DialoguePanel>(true)->TriggerDialogue(std::make_shared<DialogueInstance>(
            *DialogueMasterSettings::instance()->TryGetDialogue("Song " + std::to_string(i)),
            DialogueObjectReferences(), &speaker, true,
            DialogueInstance::CharacterOverrides{{.character = CharacterIds(70), .target = &speaker}}));
    }
    // Keeps the bubbles from going on to the short second text, so the long line with its waving
    // letters stays up while frames are timed.
    for (DialogueUnit* unit : ui.GetAllInChildren<DialogueUnit>(false))
        unit->canContinue = false;
    // Five seconds of game time for the bubbles to open and the text to appear.
    for (int i = 0; i < 300; ++i)
        PlayFrame(frameTime);

    for (auto _ : state) {
        // The speakers start from x = -4, -2, 0, 2 and 4 and share one sine, so the row sways as a
        // whole: the first moves between -5 and -3. As they move in every frame, the bubbles have
        // to be placed anew each time.
        for (int i = 0; i < bubbleCount; ++i)
            speakers[size_t(i)]->transform().SetPosition(
                {float(i) * 2 - 4 + std::sin(float(Time::now())), 0, 0});
        PlayFrame(frameTime);
    }
    PerRunBase::ResetAll();
    // Follows the reset, so the copy is deleted only once the run that used it is over.
    std::filesystem::remove_all(folder);
}
BENCHMARK(FiveSpeechBubbles)->Unit(benchmark::kMicrosecond);
