/*
 * Downloads one sheet by starting a routine and playing frames, without a window, until it reports
 * its end. The sheet goes to stdout, while progress and errors go to stderr, so the output can be
 * piped into a file. The exit code is 0 for a sheet, 1 when there is none and 2 for wrong usage.
 */
#include "devtools/DocumentDownloader.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"

#include <chrono>
#include <cstdio>
#include <thread>

/// Prints a published sheet, its cells with tabs between. `fetchsheet ADDRESS DOCUMENT [SHEET]`, where the address is
/// that of the service, up to "spreadsheets/".
int main(int count, char** arguments)
{
    if (count < 3) {
        std::fputs("fetchsheet ADDRESS DOCUMENT [SHEET]\n", stderr);
        return 2;
    }
    DocumentDownloader::baseAddress() = arguments[1];
    // Negative means undecided. Only the complete delegate changes it, and that ends the loop
    // below.
    int result = -1;
    Delegate<float> progress{nullptr,
                             [](float share) { std::fprintf(stderr, "\r%3d %%", int(share * 100)); }};
    Delegate<const std::string*> complete{nullptr, [&](const std::string* text) {
                                              std::fputs(text ? "\n" : "\nthere is no such sheet\n", stderr);
                                              if (text)
                                                  std::fputs(text->c_str(), stdout);
                                              result = text ? 0 : 1;
                                          }};
    auto owner = std::make_unique<Object>();
    Routines::Start(&*owner, DocumentDownloader::DownloadSheet(arguments[2], count > 3 ? arguments[3] : "",
                                                               progress, complete));
    while (result < 0) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        // The step of 0.01 seconds matches the sleep of 10 milliseconds.
        PlayFrame(0.01f);
    }
    // The routine was started on this object, so it has to stay until the loop is over.
    owner.reset();
    PerRunBase::ResetAll();
    return result;
}
