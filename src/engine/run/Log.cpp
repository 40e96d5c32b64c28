#include "engine/run/Log.h"

#include "engine/run/PerRun.h"

#include <cstdio>

namespace Log {

struct LogState {
    int contentProblems = 0;
};

static PerRun<LogState> state;
static Capture* capture = nullptr;

void Write(Level level, const std::string& text)
{
    static const char* const marks[] = {"", "warning: ", "error: "};
    if (capture)
        capture->text += marks[int(level)] + text + "\n";
    else
        std::fprintf(stderr, "%s%s\n", marks[int(level)], text.c_str());
}

void Info(const std::string& text)
{
    Write(Level::Info, text);
}

void Warning(const std::string& text)
{
    Write(Level::Warning, text);
}

void Error(const std::string& text)
{
    Write(Level::Error, text);
}

void Content(const std::string& where, const std::string& what)
{
    ++state->contentProblems;
    Write(Level::Error, where + ": " + what);
}

int contentProblems()
{
    return state->contentProblems;
}

Capture::Capture() : _outer(capture)
{
    capture = this;
}

Capture::~Capture()
{
    capture = _outer;
}

} // namespace Log
