#pragma once

#include "engine/event/Delegate.h"
#include "engine/run/Routine.h"

#include <string>
#include <vector>

enum class DownloadFormat { TSV };

/// Fetches sheets that somebody has published.
class DocumentDownloader {
public:
    /// Of the service that has the documents, with "/" at its end.
    static std::string& baseAddress();

    /// The first sheet when `sheetId` is empty. `complete` gets no text when it can't be had.
    static Routine DownloadSheet(std::string documentId, std::string sheetId, Kept<Delegate<float>> progress,
                                 Kept<Delegate<const std::string*>> complete,
                                 DownloadFormat format = DownloadFormat::TSV);
};

class DocumentReader {
public:
    /// The cells of each row.
    static std::vector<std::vector<std::string>> ParseTsv(const std::string& source);
};
