/*
 * Lets a test write its own dialogues as files and load them the way the game's are loaded.
 * AuthorPlays writes settings, people and plays first and sets the content last; afterwards Get
 * finds a play by its file name.
 */
#pragma once

#include "dialogue/DialogueMasterSettings.h"
#include "engine/World.h"

/// A world with the dialogues of the test's own.
class DialogueWorld : public World {
protected:
    using Plays = std::vector<std::pair<const char*, const char*>>;

    void AuthorPlays(const Plays& plays) const
    {
        Author({{"Assets/6. Settings/Localisation Settings.asset.json", R"json({
                     "type": "LocalisationSettings",
                     "languageData": [{"languageCodes": "en"}]})json"},
                {"settings/Dialogues.asset.json", R"({"type": "DialogueMasterSettings"})"}});
        AuthorPeople();
        for (const auto& [name, text] : plays)
            Files::Write(folder / "content/dialogues" / (std::string(name) + ".dialogue"), text);
        Files::SetContent(folder / "content"); // read anew
    }

    /// Two who can speak, beside the hero.
    void AuthorPeople() const
    {
        // Tags can name a person by this number as well, and tests rely on 392 for Brannock. No
        // file has a name in it.
        for (const auto& [name, number] : {std::pair("Orvanel", 1), {"Brannock", 392}, {"Duck", 70}})
            Files::Write(folder / "content/people" / (std::string(name) + ".person.json"),
                         R"({"type": "Person", "number": )" + std::to_string(number) + "}");
    }

    static DialogueSettings& Get(const std::string& dialogue)
    {
        // Dereferenced unchecked, so the play must have been authored before. Changes to the
        // result stay in the loaded settings.
        return *DialogueMasterSettings::instance()->TryGetDialogue(dialogue);
    }
};
