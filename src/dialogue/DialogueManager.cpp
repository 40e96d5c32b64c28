#include "dialogue/DialogueManager.h"

#include "core/events/BlockingEventsManager.h"
#include "core/messages/LevelMessages.h"
#include "core/save/SaveManager.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/DialogueViews.h"
#include "engine/object/Scene.h"
#include "engine/run/PerRun.h"
#include "levels/LevelManager.h"
#include "levels/screens/UIController.h"
#include "text/settings/SettingsManager.h"

struct Views {
    Ref<IDialogueBubbles> bubbles;
    Ref<ICriticalDialogueView> critical;
};

static PerRun<Views> views;

/// Looked for again once it has gone. None where the scenes have none.
template <class View>
static View* Find(Ref<View>& known)
{
    if (!known)
        if (std::vector<View*> all = Scenes::GetAll<View>(true); !all.empty())
            known = all.front();
    return known;
}

static void StopAllBubbles()
{
    if (IDialogueBubbles* bubbles = Find(views->bubbles))
        bubbles->StopAllDialogues();
}

void DialogueManager::Initialise()
{
    // Before another saved game may take the place of this one: what they still do belongs to this one.
    Messenger::AddPersistentListener<NLevelUnloading, StopAllBubbles>();
}

// ---- Which may run ----

static DialogueSettings* SettingsOf(const DialogueReference& dialogue)
{
    DialogueMasterSettings* all = DialogueMasterSettings::instance();
    return all && !dialogue.dialogueId().empty() ? all->TryGetDialogue(dialogue.dialogueId()) : nullptr;
}

/// None for one that doesn't exist or in which nobody says anything.
static DialogueSettings* WithLines(const DialogueReference& dialogue)
{
    DialogueSettings* settings = SettingsOf(dialogue);
    return settings && !settings->entries().empty() ? settings : nullptr;
}

static bool IsSkipped(const DialogueSettings& dialogue)
{
    return SettingsManager::skipNonImportantTalk && dialogue.importance < DialogueImportance::Important &&
           !dialogue.HasAnyImportantEffects();
}

static const DialogueInstance* InstanceOf(const DialogueEvent& event)
{
    return dynamic_cast<const DialogueInstance*>(event.dialogue.get());
}

/// None when it neither waits nor runs.
static const DialogueInstance* FindQueuedOrRunning(const DialogueReference& dialogue)
{
    const DialogueInstance* found = nullptr;
    BlockingEventsManager::HasAny<DialogueEvent>([&](const DialogueEvent& each) {
        const DialogueInstance* instance = InstanceOf(each);
        if (instance && instance->guid() == dialogue.dialogueId())
            found = instance;
        return found != nullptr;
    });
    return found;
}

bool DialogueManager::IsQueuedOrRunning(const DialogueReference& dialogue)
{
    return FindQueuedOrRunning(dialogue);
}

bool DialogueManager::isAnyQueuedOrRunning()
{
    return BlockingEventsManager::HasAny<DialogueEvent>([](const DialogueEvent&) { return true; });
}

/// The hero is about to say something that matters more.
static bool IsOutranked(const DialogueInstance& dialogue)
{
    return BlockingEventsManager::HasAny<DialogueEvent>([&](const DialogueEvent& each) {
        const DialogueInstance* instance = InstanceOf(each);
        return instance && instance->InvolvesCharacter(CharacterIds::Orvanel) &&
               instance->importance() > dialogue.importance();
    });
}

// ---- Requests ----

void DialogueManager::ProtectSave(DialogueInstance& dialogue, bool isStarting)
{
    auto isProtected = std::make_shared<bool>(false);
    auto begin = [isProtected](DialogueInstance& dialogue) {
        if (std::exchange(*isProtected, true))
            return;
        SaveManager::Save();
        SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::Dialogue,
                                               "dialogue '" + dialogue.dialogueName() + "'");
    };
    auto end = [isProtected](DialogueInstance&) {
        if (!std::exchange(*isProtected, false))
            return;
        SaveManager::ReEnableSaving(SaveManager::SaveBlocker::Dialogue);
        if (LevelManager::isReady())
            SaveManager::Save();
    };
    if (isStarting)
        begin(dialogue);
    else
        dialogue.OnStart.Add(nullptr, begin);
    dialogue.OnComplete.Add(nullptr, end);
    dialogue.OnCancelled.Add(nullptr, end);
}

static std::shared_ptr<DialogueInstance> CreateDialogueInstance(DialogueSettings& dialogue,
                                                                const DialogueObjectReferences& references,
                                                                SceneObject* source, bool isForced,
                                                                DialogueManager::CharacterOverrides overrides)
{
    auto instance =
        std::make_shared<DialogueInstance>(dialogue, references, source, isForced, std::move(overrides));
    if (dialogue.importance == DialogueImportance::Critical || dialogue.HasAnyImportantEffects())
        DialogueManager::ProtectSave(*instance, false);
    return instance;
}

static void InternalTryTriggerDialogue(const std::shared_ptr<DialogueInstance>& dialogue)
{
    if (dialogue->isForced())
        BlockingEventsManager::QueueOrMoveDialogueToCriticalFront(dialogue);
    else
        BlockingEventsManager::QueueDialogue(dialogue);
}

/// One that waits or runs already does by itself what the scene ties to it.
static Answer<DialogueEnding> Refuse(const DialogueReference& dialogue, const DialogueSettings* settings,
                                     const Delegate<>& onRefused = {},
                                     DialogueEnding::How how = DialogueEnding::How::Refused)
{
    DialogueEnding refusal{.how = how};
    if (settings) {
        refusal.importance = settings->importance;
        if (IsSkipped(*settings))
            refusal.how = DialogueEnding::How::Skipped;
        if (!FindQueuedOrRunning(dialogue))
            TriggerAll(dialogue.objectReferences().onTriggerDialogueEffects);
    }
    Answer<DialogueEnding> ending;
    ending.Give(refusal);
    onRefused();
    return ending;
}

Answer<DialogueEnding> DialogueManager::Say(const DialogueReference& dialogue, SceneObject* source,
                                            DialogueRequest request)
{
    DialogueSettings* settings = WithLines(dialogue);
    if (!settings || (IsSkipped(*settings) && !request.isAnswer))
        return Refuse(dialogue, settings, request.onRefused);
    if (const DialogueInstance* known = FindQueuedOrRunning(dialogue))
        return known->ending;

    auto instance = CreateDialogueInstance(*settings, dialogue.objectReferences(), source, request.isForced,
                                           std::move(request.overrides));
    // What gives him something waits for its turn.
    if (!request.isForced && !request.isAnswer && !settings->HasAnyImportantEffects() &&
        IsOutranked(*instance))
        return Refuse(dialogue, settings, request.onRefused, DialogueEnding::How::Outranked);
    instance->OnStart.Add(request.onStarted);
    InternalTryTriggerDialogue(instance);
    return instance->ending;
}

void DialogueManager::TryTriggerDialogue(const DialogueReference& dialogue, SceneObject* source,
                                         Started onStartedDialogue, Delegate<> onFailedDialogue,
                                         bool isForced, CharacterOverrides overrides)
{
    Say(dialogue, source,
        {.onStarted = std::move(onStartedDialogue),
         .onRefused = std::move(onFailedDialogue),
         .isForced = isForced,
         .overrides = std::move(overrides)});
}

Answer<DialogueEnding> DialogueManager::StartDialogue(const DialogueReference& dialogue, SceneObject* source,
                                                      bool isAnswer)
{
    DialogueSettings* settings = WithLines(dialogue);
    if (!settings || (IsSkipped(*settings) && !isAnswer) || IsQueuedOrRunning(dialogue))
        return Refuse(dialogue, settings);

    auto instance = CreateDialogueInstance(*settings, dialogue.objectReferences(), source, true, {});
    instance->isInCutscene = true;
    StartDialogue(instance);
    return instance->ending;
}

void DialogueManager::StartDialogue(std::shared_ptr<DialogueInstance> dialogueInstance)
{
    if (dialogueInstance->importance() == DialogueImportance::Critical) {
        StopAllBubbles();
        if (ICriticalDialogueView* view = Find(views->critical))
            return view->TriggerDialogue(dialogueInstance);
    } else if (IDialogueBubbles* bubbles = Find(views->bubbles)) {
        if (bubbles->TriggerDialogue(dialogueInstance))
            return;
    }
    dialogueInstance->Cancel();
}

DialogueManager::CutsceneDialogue
DialogueManager::TryTriggerCutsceneDialogue(const DialogueReference& dialogue)
{
    DialogueSettings* settings = WithLines(dialogue);
    if (!settings)
        return {};
    bool useSpeechBubbles = settings->importance != DialogueImportance::Critical;
    for (ICutsceneDialogueView* view : Scenes::GetAll<ICutsceneDialogueView>(true)) {
        if (view->usesSpeechBubbles() != useSpeechBubbles)
            continue;
        auto instance = std::make_shared<DialogueInstance>(*settings, dialogue.objectReferences());
        view->TriggerDialogue(instance);
        return {instance, useSpeechBubbles};
    }
    return {};
}

void DialogueManager::StopDialogueByCharacterID(CharacterIds id)
{
    BlockingEventsManager::RemoveAllIncludingActive<DialogueEvent>([&](const DialogueEvent& each) {
        const DialogueInstance* instance = InstanceOf(each);
        return instance && instance->InvolvesCharacter(id) &&
               instance->importance() != DialogueImportance::Critical;
    });
}

void DialogueManager::StopDialogue(DialogueInstance& instance)
{
    if (IDialogueBubbles* bubbles = Find(views->bubbles))
        bubbles->StopDialogue(instance);
}

// ---- Questions ----

bool DialogueManager::isInCriticalDialogue()
{
    return UIController::isInCriticalDialogue();
}

DialogueImportance DialogueManager::GetDialogueImportance(const DialogueReference& dialogue)
{
    DialogueSettings* settings = SettingsOf(dialogue);
    return settings ? settings->importance : DialogueImportance::Insignificant;
}

std::string DialogueManager::GetDialogueName(const DialogueReference& dialogue)
{
    DialogueSettings* settings = SettingsOf(dialogue);
    return settings ? settings->dialogueName : "Missing dialogue: " + dialogue.dialogueId();
}
