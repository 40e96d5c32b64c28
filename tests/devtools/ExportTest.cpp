#include "devtools/DialogueRtfSerialiser.h"
#include "devtools/DocumentDownloader.h"
#include "dialogue/DialogueMasterSettings.h"
#include "engine/World.h"
#include "engine/web/LocalServer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

class ExportTest : public World {
protected:
    std::string answer = "nothing yet";

    /// Fetches a sheet into `answer`.
    void Fetch(const std::string& document, const std::string& sheet)
    {
        Delegate<float> progress;
        Delegate<const std::string*> complete{
            nullptr, [this](const std::string* text) { answer = text ? *text : "none"; }};
        answer = "nothing yet";
        Object owner;
        Routines::Start(&owner, DocumentDownloader::DownloadSheet(document, sheet, progress, complete));
        for (int i = 0; i < 3000 && answer == "nothing yet"; ++i, usleep(1000))
            Frames();
    }
};

TEST_F(ExportTest, DialoguesBecomeAScreenplay)
{
    Author(
        {{"Assets/6. Settings/Localisation Settings.asset.json",
          R"({"type": "LocalisationSettings", "languageData": [{"languageCodes": "en"}, {"languageCodes": "ru"}]})"},
         {"settings/Dialogues.asset.json", R"({"type": "DialogueMasterSettings"})"},
         {"people/Orvanel.person.json", R"({"type": "Person", "number": 1})"},
         {"people/GrovletAunt.person.json", R"({"type": "Person", "number": 392})"},
         {"dialogues/At the bridge.dialogue", R"(GrovletAunt:
    A {fine} day \ é
    День.

GrovletAunt:
    Well?
    Ну?

Orvanel:
    Well.
    Ну.

Answers:
    - Yes
      Да
    - No
      Нет
)"}});
    std::string all = DialogueRtfSerialiser::Serialise(
        {DialogueMasterSettings::instance()->TryGetDialogue("At the bridge")});
    size_t from = 0;
    for (const char* part :
         {"Lirrowand\\par", "EXT. AT THE BRIDGE\\par", "Missing description\\par", " GROVLET AUNT\\par",
          "A \\{fine\\} day \\\\ \\u233?\\par", " GROVLET AUNT (CONT'D)\\par", "Well?\\par", " ORVANEL\\par",
          "Well.\\par", " ORVANEL\\par", "(options; ", " 1. Yes\\par", "(None)\\par", " 2. No\\par",
          "(None)\\par\r\n}"}) {
        size_t place = all.find(part, from);
        ASSERT_NE(place, std::string::npos) << part << " in " << all.substr(from);
        from = place + 1;
    }
}

TEST_F(ExportTest, SheetsAreFetchedAndSignInPagesAreNot)
{
    std::string head = "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n";
    LocalServer sheets(head + "\tnumber\nfish\t3\n");
    DocumentDownloader::baseAddress() = sheets.url;
    Fetch("a/b?c", "1&2");
    EXPECT_THAT(sheets.asked, HasSubstr("GET /spreadsheets/d/a%2Fb%3Fc/export?format=tsv&gid=1%262 "));
    EXPECT_THAT(DocumentReader::ParseTsv(answer),
                ElementsAre(ElementsAre("", "number"), ElementsAre("fish", "3"), ElementsAre("")));

    LocalServer page(head + "\n <!DOCTYPE html>");
    DocumentDownloader::baseAddress() = page.url;
    Fetch("a", "");
    EXPECT_EQ(answer, "none");
}
