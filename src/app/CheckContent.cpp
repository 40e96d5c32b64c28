/*
 * Runs the content checks in turn and makes their outcome an exit code, 0 when nothing was found
 * and 1 otherwise. The page check comes first and ends the run when it fails. After it, one pass
 * over the files feeds two collectors, and the checks that aren't tied to a single file follow.
 */
#include "audio/SoundBankCheck.h"
#include "core/save/IdentityCheck.h"
#include "core/save/SavedKeysCheck.h"
#include "core/spawn/SpawnManager.h"
#include "dialogue/DialogueCheck.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/assets/PageCheck.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "game/DeadEnds.h"
#include "screens/remapping/Rebinding.h"

#include <cstdio>

/// Reads everything that designers authored and reports what is wrong with it. `checkcontent [CONTENT]`.
int main(int count, char** arguments)
{
    if (count > 1)
        Files::SetContent(arguments[1]);
    int files = 0;
    if (Assets::WithEnding("").empty()) {
        std::printf("there is no content in %s\n", std::filesystem::absolute(Files::content()).c_str());
        return 1;
    }
    if (!CheckPages()) {
        std::printf("the rest can be checked when this is mended\n");
        return 1;
    }
    // Both collectors live outside the loop, so that what they gather spans all files.
    IdentityCheck identities;
    DeadEnds deadEnds;
    for (const std::string& file : Assets::WithEnding("")) {
        if (file == "catalogue.json" || file.ends_with(".txt") || file.ends_with(".md"))
            continue;
        ++files;
        CheckFile(file, [&](const auto& roots) {
            identities.Look(file, roots);
            deadEnds.Look(file, roots);
        });
    }
    if (std::string problem = FindProblemOfControls(); !problem.empty())
        Log::Content("input/New Controls.controls", problem);
    CheckSavedKeys();
    Spawnables::Initialize(); // tells of those that saves would confuse
    // Has to follow the loop, when every file has been through Look.
    deadEnds.LookAtLevels();
    CheckSoundBanks();
    CheckDialogues();
    int problems = Log::contentProblems();
    std::printf("%d files, %d problems\n", files, problems);
    PerRunBase::ResetAll();
    // Not the number itself: many systems keep only the low 8 bits of an exit code, and 256
    // problems would pass for none.
    return problems ? 1 : 0;
}
