#include "ai/LevelNavMeshController.h"
#include "core/utils/BuildVersionManager.h"
#include "core/utils/CommandLineArguments.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/render/PictureAtlas.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

/// Which build the content is of. Without a word about its source, that of the last time holds.
static void WriteVersion()
{
    BuildVersionManager::BuildInfo info = BuildVersionManager::GetBuildInfo();
    info.mainVersion = BuildVersionManager::GetMainVersion();
    std::optional<std::string> value;
    if (CommandLineArguments::GetArgument("branch", value) && value)
        info.gitBranch = *value;
    if (CommandLineArguments::GetArgument("commit", value) && value)
        info.gitCommit = *value;
    BuildVersionManager::WriteInfo(info);
}

/// Makes what the game would have to work out at each start: the walkable ground of every scene whose surfaces name a
/// file for it, and the atlas of small pictures. What is up to date stays. It also leaves a note of the build.
/// `bake [CONTENT [-branch NAME] [-commit NAME]]`
int main(int count, char** arguments)
{
    CommandLineArguments::Read({arguments, arguments + count});
    if (count > 1)
        Files::SetContent(arguments[1]);
    if (Assets::WithEnding("").empty()) {
        Log::Error("there is no content in " + Files::content().string());
        return 1;
    }
    std::string atlasProblem;
    WriteVersion();
    bool isGood = PictureAtlas::Bake(atlasProblem);
    if (!isGood)
        Log::Error("the small pictures can't be put together: " + atlasProblem);
    for (const std::string& file : Assets::WithEnding(".scene.json")) {
        std::string text = Files::Read(Files::content() / file).value_or("");
        if (text.find("\"NavigationSurface\"") == std::string::npos)
            continue;

        // The objects never wake: their places and forms are all that is needed.
        ObjectBuilder builder(file);
        std::vector<SceneObject*> roots;
        Json authored = Json::Parse(text);
        for (const Json& object : authored["objects"].items())
            roots.push_back(&builder.Add(object));
        builder.Finish();
        for (SceneObject* root : roots)
            for (const NavigationSurface* surface : root->GetAllInChildren<NavigationSurface>(true)) {
                std::string problem;
                const auto* controller = surface->Get<LevelNavMeshController>();
                if (controller ? controller->WriteBaked(problem) : surface->WriteBaked(problem))
                    continue;
                Log::Error(file + ", " + surface->object().path() + ": " + problem);
                isGood = false;
            }
        for (SceneObject* root : roots)
            DestroyNow(root);
        DestroyRequested();
    }
    PerRunBase::ResetAll();
    return isGood ? 0 : 1;
}
