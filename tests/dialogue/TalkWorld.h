/*
 * Gives tests a hero, a set of authored dialogues and two simple views that record what they are
 * asked to show. The bubbles keep a list of running dialogues, while the full screen remembers
 * just the latest one. Both start a dialogue as soon as they get it, but nothing here ends one by
 * itself: a test has to stop a bubble or complete the full screen's dialogue. The text from
 * shown() sums up both views, so a test can compare it in one step.
 */
#pragma once

#include "dialogue/DialogueManager.h"
#include "dialogue/DialogueViews.h"
#include "engine/Authored.h"
#include "engine/object/Scene.h"
#include "player/HeroWorld.h"

using Shown = std::vector<std::shared_ptr<DialogueInstance>>;

struct TestBubbles : Component, IDialogueBubbles {
    bool TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue) override
    {
        // A refused dialogue is neither recorded nor started, so it leaves no trace in the list.
        if (isRefusing)
            return false;
        // Recorded before it is started, so that whatever reacts to the start already finds it in
        // the list.
        shown.push_back(dialogue);
        dialogue->TriggerDialogue();
        return true;
    }
    void StopDialogue(DialogueInstance& dialogue) override
    {
        auto found =
            std::find_if(shown.begin(), shown.end(), [&](auto& each) { return each.get() == &dialogue; });
        if (found == shown.end())
            return;
        // The list may hold the last reference, so this copy keeps the dialogue alive past the
        // erase. It leaves the list before it completes, so that whoever reacts to its end no
        // longer sees it as shown.
        std::shared_ptr<DialogueInstance> stopped = *found;
        shown.erase(found);
        stopped->SetComplete();
    }
    void StopAllDialogues() override
    {
        // Asks the list anew in each round instead of iterating over it, since StopDialogue erases
        // from it and completing a dialogue may change it further.
        while (!shown.empty())
            StopDialogue(*shown.back());
    }

    Shown shown;
    bool isRefusing = false;
};

struct TestFullScreen : Component, ICriticalDialogueView {
    void TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue) override
    {
        shown = dialogue;
        dialogue->TriggerDialogue();
    }
    // The pointer stays set after the dialogue has ended, so completion has to be checked as well.
    bool isOnScreen() const { return shown && !shown->hasCompleted(); }

    std::shared_ptr<DialogueInstance> shown;
};

/// The hero among people who have something to say, and panels that show it until the test ends it.
class TalkWorld : public HeroWorld {
protected:
    /// With files of the test's own, too.
    explicit TalkWorld(const std::map<std::string, std::string>& files = {}) : HeroWorld(Plays(files))
    {
        Files::SetContent(Files::content());
        DialogueManager::Initialise();
        SceneObject& panels = SceneObject::Create("Panels");
        bubbles = &panels.Add<TestBubbles>();
        fullScreen = &panels.Add<TestFullScreen>();
        AddFloor({0, 0, 0}, 30, 30).Bake();
        Begin({0, 0, 0});
    }

    /// What the bubbles and the full screen show.
    std::string shown() const
    {
        // Two bubbles a and b with c on the full screen give "a b c!". A full screen dialogue that
        // has completed is left out.
        std::string names;
        for (const auto& each : bubbles->shown)
            names += each->guid() + " ";
        return names + (fullScreen->isOnScreen() ? fullScreen->shown->guid() + "!" : "");
    }
    // Ends the bubble that has been up longest. At least one must be showing, as front() of an
    // empty list is undefined.
    void EndBubble() const { bubbles->StopDialogue(*bubbles->shown.front()); }

    TestBubbles* bubbles = nullptr;
    TestFullScreen* fullScreen = nullptr;

private:
    // Static because its result is passed to the base class, before this object is constructed.
    static std::map<std::string, std::string> Plays(const std::map<std::string, std::string>& more)
    {
        std::map<std::string, std::string> files = {
            {"facts/Greeted.asset.json", R"({"type": "SavedBoolReference", "guid": "greeted"})"},
            {"dialogues/Hello.dialogue", "Brannock:\n    Hello!\n    Привет!\n"},
            {"dialogues/Weather.dialogue", "Brannock:\n    Rain.\n    Дождь.\n"},
            {"dialogues/Thoughts.dialogue", "importance: Important\nOrvanel:\n    Hm.\n    Хм.\n"},
            {"dialogues/Pear.dialogue", "Brannock:\n    Here.\n    Вот.\n    [receives Harmonica]\n"},
            {"dialogues/Secret.dialogue", "importance: Critical\nBrannock:\n    It was me.\n    Это я.\n"},
            {"dialogues/Question.dialogue",
             "importance: Critical\nBrannock:\n    Tea?\n    Чаю?\nAnswers:\n"
             "    - Yes.\n      Да.\n      -> Weather\n"
             "    - No.\n      Нет.\n      Brannock:\n        Oh.\n        О.\n"},
            {"dialogues/Vow.dialogue", "importance: Critical\nOrvanel:\n    I will.\n    Да.\n"},
            {"dialogues/Warning.dialogue", "importance: Important\nBrannock:\n    Wolves!\n    Волки!\n"},
            {"dialogues/Nobody.dialogue", "importance: Critical\n"},
            {"quests/Water.quest.json",
             R"({"type": "QuestSettings", "tasks": [{"taskName": "Draw", "isEntry": true}]})"},
            {"facts/Miller Fed.asset.json", R"({"type": "SavedBoolReference", "guid": "fed"})"},
            {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "pear"})"},
        };
        for (const char* name : {"greets", "has pears", "is hungry", "on the weather"})
            files["dialogues/Miller " + std::string(name) + ".dialogue"] = "Brannock:\n    Hm.\n    Хм.\n";
        // Inserting keeps entries that exist: a test can add files, but one under a path used
        // above is ignored.
        files.insert(more.begin(), more.end());
        return files;
    }
};
