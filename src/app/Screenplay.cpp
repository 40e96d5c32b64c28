/*
 * Collects the dialogues from the master settings, serialises them as RTF and writes them to the
 * given file. The exit code is 0 when the file was written, 1 when it wasn't and 2 for wrong
 * usage.
 */
#include "devtools/DialogueRtfSerialiser.h"
#include "dialogue/DialogueMasterSettings.h"
#include "engine/run/Files.h"
#include "engine/run/PerRun.h"
#include "text/localisation/LocalisationSettings.h"

#include <cstdio>

/// Writes all dialogues down for a word processor. `screenplay FILE.rtf [LANGUAGE]`, such as "ru-RU".
int main(int count, char** arguments)
{
    if (count < 2) {
        std::fputs("screenplay FILE.rtf [LANGUAGE]\n", stderr);
        return 2;
    }
    // Set before the dialogues are fetched and serialised.
    if (count > 2)
        LocalisationSettings::SetLanguage(arguments[2]);
    // Without master settings this stays empty, and the file is still written, with 0 dialogues
    // reported. Empty entries are left out of the count too.
    std::vector<DialogueSettings*> all;
    if (auto* settings = DialogueMasterSettings::instance())
        for (const Ref<DialogueSettings>& each : settings->dialogues())
            if (each)
                all.push_back(each);
    std::string problem;
    bool isWritten = Files::Write(arguments[1], DialogueRtfSerialiser::Serialise(all), &problem);
    if (isWritten)
        std::printf("%zu dialogues\n", all.size());
    else
        std::fprintf(stderr, "%s can't be written: %s\n", arguments[1], problem.c_str());
    PerRunBase::ResetAll();
    return isWritten ? 0 : 1;
}
