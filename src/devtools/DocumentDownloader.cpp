#include "devtools/DocumentDownloader.h"

#include "engine/run/Answer.h"
#include "engine/run/PerRun.h"
#include "engine/text/Strings.h"
#include "engine/web/WebRequest.h"

std::string& DocumentDownloader::baseAddress()
{
    static PerRun<std::string> address;
    return *address;
}

static const char* NameOf(DownloadFormat format)
{
    switch (format) {
    case DownloadFormat::TSV:
        return "tsv";
    }
    return "";
}

/// Such as the page on which one has to sign in.
static bool IsWebPage(const std::string& text)
{
    size_t begin = text.find_first_not_of(" \t\r\n");
    return begin != std::string::npos && text.compare(begin, 2, "<!") == 0;
}

Routine DocumentDownloader::DownloadSheet(std::string documentId, std::string sheetId,
                                          Kept<Delegate<float>> progress,
                                          Kept<Delegate<const std::string*>> complete, DownloadFormat format)
{
    std::string address = baseAddress() + "spreadsheets/d/" + WebRequest::Escaped(documentId) +
                          "/export?format=" + NameOf(format);
    if (!sheetId.empty())
        address += "&gid=" + WebRequest::Escaped(sheetId);

    Answer<WebResponse> answer;
    WebRequest::Get(address, answer, 0, *progress);
    WebResponse response = co_await answer;
    (*progress)(1);
    (*complete)(response.success() && !IsWebPage(response.text) ? &response.text : nullptr);
}

std::vector<std::vector<std::string>> DocumentReader::ParseTsv(const std::string& source)
{
    std::vector<std::vector<std::string>> rows;
    for (const std::string& line : Split(source, '\n'))
        rows.push_back(Split(line, '\t'));
    return rows;
}
