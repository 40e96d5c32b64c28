#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <cstdio>

/// Reads everything that designers authored and reports what is wrong with it.
int main()
{
    int files = 0;
    for (const std::string& file : Assets::WithEnding("")) {
        if (file == "catalogue.json" || file.ends_with(".txt"))
            continue;
        ++files;
        if (!file.ends_with(".scene.json")) {
            Assets::Find(file);
            continue;
        }
        std::string problem;
        Json authored = Json::Parse(Files::Read(Files::content() / file).value_or(""), &problem);
        if (!problem.empty())
            Log::Content(file, problem);
        ObjectBuilder builder(file); // what it makes sleeps, so nothing begins to play
        std::vector<SceneObject*> roots;
        for (const Json& object : authored["objects"].items())
            roots.push_back(&builder.Add(object));
        builder.Finish();
        for (SceneObject* root : roots)
            DestroyNow(root);
        DestroyRequested();
    }
    int problems = Log::contentProblems();
    std::printf("%d files, %d problems\n", files, problems);
    PerRunBase::ResetAll();
    return problems ? 1 : 0;
}
