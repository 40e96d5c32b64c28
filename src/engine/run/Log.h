#pragma once

#include <string>

/// The program's log: one line an entry, on the standard error stream.
namespace Log {
enum class Level { Info, Warning, Error };

void Info(const std::string& text);
void Warning(const std::string& text);
void Error(const std::string& text);

/// Something authored is wrong. `where` names the file, the object and the field; the game goes on without it.
void Content(const std::string& where, const std::string& what);

/// How many content problems were reported in this run. `check` fails on any.
int contentProblems();

/// Hears every line in place of the error stream while it lives; for tests that expect a report.
class Capture {
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;

    std::string text;

    bool Has(const std::string& part) const { return text.find(part) != std::string::npos; }

private:
    Capture* _outer;
    friend void Write(Level, const std::string&);
};
} // namespace Log
