#include "audio/SoundBankCheck.h"
#include "core/save/IdentityCheck.h"
#include "dialogue/DialogueCheck.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <cstdio>

/// Reads everything that designers authored and reports what is wrong with it.
int main()
{
    int files = 0;
    IdentityCheck identities;
    for (const std::string& file : Assets::WithEnding("")) {
        if (file == "catalogue.json" || file.ends_with(".txt") || file.ends_with(".md"))
            continue;
        ++files;
        CheckFile(file, [&](const auto& roots) { identities.Look(file, roots); });
    }
    CheckSoundBanks();
    CheckDialogues();
    int problems = Log::contentProblems();
    std::printf("%d files, %d problems\n", files, problems);
    PerRunBase::ResetAll();
    return problems ? 1 : 0;
}
