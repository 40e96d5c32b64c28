/*
 * Switches between prompts that differ by console family, of which each object may have only some.
 * Both components hide their prompts when they are created. The second one also listens for a
 * message that names a console, hides everything again and then shows the matching prompt, so that
 * the one shown before doesn't stay beside it.
 */
#include "core/messages/ScreenMessages.h"
#include "engine/object/Describe.h"
#include "engine/object/SceneObject.h"
#include "input/prompts/PromptPaths.h"

// Prompts of which there is one for each family of consoles.

static void Hide(const Ref<SceneObject>& prompt)
{
    // A prompt may be left unassigned, so callers can pass their fields unchecked.
    if (prompt)
        prompt->SetActive(false);
}

/// Hides them until somebody shows one.
struct ConsoleNavPromptController : Component {
    void OnCreate() override
    {
        for (const Ref<SceneObject>& each : {_xboxPrompt, _playstationPrompt, _nintendoPrompt})
            Hide(each);
    }

    Ref<SceneObject> _xboxPrompt;
    Ref<SceneObject> _playstationPrompt;
    Ref<SceneObject> _nintendoPrompt;
};

COMPONENT(ConsoleNavPromptController)
    .field("xboxPrompt", &ConsoleNavPromptController::_xboxPrompt)
    .field("playstationPrompt", &ConsoleNavPromptController::_playstationPrompt)
    .field("nintendoPrompt", &ConsoleNavPromptController::_nintendoPrompt);

/// Shows the one of the player's console when it is told to.
struct PromptByConsoleDisplayer : Component {
    void OnCreate() override
    {
        HideAll();
        Messenger::AddPersistentListener<CUpdatePromptByConsoletype, &PromptByConsoleDisplayer::Update>(this);
    }

    void Update(CUpdatePromptByConsoletype& command)
    {
        // A message that arrives while this object or one above it is inactive is dropped and not
        // made up for later; the prompts then stay as they were until the next message.
        if (!object().activeInHierarchy())
            return;
        HideAll();
        // There are two ways to have no prompt: a null pointer for a console that isn't handled,
        // and an empty reference for a field that wasn't assigned. Both leave everything hidden.
        const Ref<SceneObject>* prompt = PromptOf(command.consoleType());
        if (prompt && *prompt)
            (*prompt)->SetActive(true);
    }

    void HideAll()
    {
        // The list holds copies of the references, but they lead to the same objects.
        for (const Ref<SceneObject>& each : {_promptXbox, _promptPlaystation, _promptNintendo, _promptPC})
            Hide(each);
    }

    // Returns the address of a field, so the result is valid only as long as this component.
    const Ref<SceneObject>* PromptOf(ConsoleType console) const
    {
        switch (console) {
        case ConsoleType::Xbox:
            return &_promptXbox;
        case ConsoleType::Playstation:
            return &_promptPlaystation;
        case ConsoleType::Nintendo:
            return &_promptNintendo;
        case ConsoleType::PC:
            return &_promptPC;
        default:
            return nullptr;
        }
    }

    Ref<SceneObject> _promptXbox;
    Ref<SceneObject> _promptPlaystation;
    Ref<SceneObject> _promptNintendo;
    Ref<SceneObject> _promptPC;
};

COMPONENT(PromptByConsoleDisplayer)
    .field("promptXbox", &PromptByConsoleDisplayer::_promptXbox)
    .field("promptPlaystation", &PromptByConsoleDisplayer::_promptPlaystation)
    .field("promptNintendo", &PromptByConsoleDisplayer::_promptNintendo)
    .field("promptPC", &PromptByConsoleDisplayer::_promptPC);
