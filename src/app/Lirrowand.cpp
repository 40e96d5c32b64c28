/*
 * Starts the game either in a window or as a scripted journey. The options are read first, then
 * the folders they name are set, then FindObstacle looks for reasons not to begin, and only then
 * does a scene load. Both ways of playing end in the same clean-up, and the exit code tells
 * whether the game could be played.
 */
#include "core/utils/CommandLineArguments.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/journey/Journey.h"
#include "engine/object/Scene.h"
#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/run/Stopwatch.h"
#include "engine/window/Window.h"
#include "platform/NoopPlatformSDK.h"
#include "platform/Platform.h"
#include "screens/remapping/Rebinding.h"

#include <map>

// Also the list of known options: ReadOptions searches this text, so a new option needs a line of
// its own that begins with four spaces and has a space after the name.
static const char* const help = R"(What can be asked for, each with its value:
    -scene NAME      begins in that scene instead of the splash
    -data FOLDER     keeps saves and settings there
    -content FOLDER  plays what is authored there
    -journey FILE    plays from a script, without a window
    -pictures FOLDER where a journey's pictures go
)";

/// Values by option; false when the words make no sense.
static bool ReadOptions(std::map<std::string, std::string>& options)
{
    const std::vector<std::string>& words = CommandLineArguments::allArguments();
    // Word 0 is the program, and the rest come in pairs: in "-scene A -data B", words 1 and 3 are
    // the options.
    for (size_t i = 1; i < words.size(); i += 2) {
        // The line break and spaces in front keep words from the middle of a line, such as NAME,
        // from matching; the space behind keeps out beginnings such as "-sce".
        bool isKnown = std::string(help).find("\n    " + words[i] + " ") != std::string::npos;
        std::optional<std::string> value;
        // The order matters: substr(1) throws for an empty word, and isKnown has already ruled
        // that out.
        if (!isKnown || !CommandLineArguments::GetArgument(words[i].substr(1), value) || !value)
            return false;
        options[words[i]] = *value;
    }
    return true;
}

/// False when it isn't there afterwards.
static bool MakeFolder(const Files::Path& path)
{
    std::error_code error;
    // Its result is no use here, as it is also false for a folder that existed before. With an
    // error code it reports failure instead of throwing, and the next line decides.
    std::filesystem::create_directories(path, error);
    return std::filesystem::is_directory(path, error);
}

/// Why the game can't begin; empty when it can.
static std::string FindObstacle(const std::map<std::string, std::string>& options)
{
    // Folders are made before the lock below is taken. Adding 1 to the option skips its dash, so
    // the message says "data" rather than "-data".
    for (const char* option : {"-data", "-pictures"})
        if (auto folder = options.find(option); folder != options.end() && !MakeFolder(folder->second))
            return folder->second + " can't be used as a folder for " + (option + 1);
    if (!Files::LockPersistentData())
        return "Lirrowand is being played already, with the saves in " + Files::persistentData().string();
    for (const char* needed :
         {"input/New Controls.controls", "templates/ui/Button", "templates/ui/Icon Button"})
        if (!Assets::Exists(needed))
            return "the game can't be played without " + (Files::content() / needed).string();
    if (std::string problem = FindProblemOfControls(); !problem.empty())
        return (Files::content() / "input/New Controls.controls").string() + ": " + problem;
    return {};
}

/// A computer has no service of its own that could know players and their achievements.
static void RegisterPlatform()
{
    Platform::RegisterPlatformSDK<NoopPlatformSDK>();
}

static const Journey::Watcher eachStart(RegisterPlatform); // a journey begins the program again and again

int main(int count, char** arguments)
{
    std::map<std::string, std::string> options = {{"-scene", "Main - Splash"}};
    CommandLineArguments::Read({arguments, arguments + count});
    if (!ReadOptions(options)) {
        std::fputs(help, stderr);
        return 2;
    }
    // Both folders have to be set before FindObstacle, which locks the one and looks for files in
    // the other.
    if (options.count("-content"))
        Files::SetContent(options["-content"]);
    if (options.count("-data"))
        Files::SetPersistentData(options["-data"]);
    if (std::string obstacle = FindObstacle(options); !obstacle.empty()) {
        Log::Error(obstacle);
        // A journey runs without a window, so its obstacle is only logged.
        if (!options.count("-journey"))
            Window::ShowMessage(obstacle);
        PerRunBase::ResetAll();
        return 1;
    }
    // A function rather than a direct call, because a journey is handed it to begin the scene
    // itself.
    auto start = [&] { Scenes::Load(options["-scene"]); };

    bool went = true;
    if (options.count("-journey")) {
        // Without "-pictures" the lookup adds an empty string, which is what the journey then
        // gets.
        went = Journey::Play({options["-journey"], options["-pictures"], start});
    } else if (Window::Open("Lirrowand")) {
        Audio::OpenDevice();
        RegisterPlatform();
        start();
        for (Stopwatch frame; Window::Step();) {
            float length = frame.seconds();
            // Restarted before the frame is played, so that the time spent in PlayFrame counts
            // towards the next length.
            frame = {};
            PlayFrame(length);
        }
    } else {
        went = false;
    }
    Scenes::Quit();
    PerRunBase::ResetAll();
    return went ? 0 : 1;
}
