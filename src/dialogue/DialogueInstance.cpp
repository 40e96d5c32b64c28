/*
 * Carries one playing of a dialogue from its start to its end and turns the tags in its lines into
 * game actions. TriggerDialogue announces the start, TriggerDialogueOption records an answer, and
 * SetComplete or Cancel hands the collected _ending on through End. A tag's value may first have
 * an authored name replaced by a quest id or a camera's guid; then a table leads from the tag's
 * name to a function. Methods that notify listeners hold a shared pointer to the instance
 * meanwhile, in case a listener lets go of it.
 */
#include "dialogue/DialogueInstance.h"

#include "core/events/BlockingEventsManager.h"
#include "core/messages/DialogueMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "dialogue/DialogueManager.h"
#include "dialogue/LineView.h"
#include "engine/text/Strings.h"
#include "levels/LevelManager.h"
#include "presentation/pans/CameraPannerManager.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "text/richer/RicherTags.h"

#include <algorithm>

static constexpr float leastDistance = 1e-5f; // positions nearer than that are the same

DialogueInstance::DialogueInstance(DialogueSettings& dialogue, DialogueObjectReferences references,
                                   SceneObject* source, bool isForced, CharacterOverrides overrides)
    : _dialogueData(dialogue), _objectReferences(std::move(references)), _overrides(std::move(overrides)),
      _triggerSource(source), _isForced(isForced),
      _involvedCharacters(dialogue.involvedCharacters()), _ending{.importance = dialogue.importance}
{
}

// ---- Who speaks, and where ----

SceneObject* DialogueInstance::triggerSource() const
{
    return _triggerSource;
}

bool DialogueInstance::InvolvesCharacter(CharacterIds character) const
{
    return std::find(_involvedCharacters.begin(), _involvedCharacters.end(), character) !=
           _involvedCharacters.end();
}

Vector2 DialogueInstance::maxOffScreenDistance() const
{
    Vector2 authored = _dialogueData.maxOffScreenDistance;
    // An Important dialogue with (0.5, 0.5) gets (1, 1), while one with (0.3, 0.5) keeps that. A
    // 0.5 written by hand can't be told from the default. Other importances keep what was
    // authored.
    bool isDefault = glm::distance(authored, Vector2(0.5f)) < leastDistance;
    return importance() == DialogueImportance::Important && isDefault ? Vector2(1) : authored;
}

static CharacterPlace PlaceOf(const DialogueObjectReferences::CharacterOverride& override)
{
    return {override.target ? &override.target->transform() : nullptr, override.useCharacterHeight,
            override.isForFullscreenCutscene};
}

CharacterPlace DialogueInstance::TryGetCharacterOverrideTransform(CharacterIds character) const
{
    // These overrides win, but only with a target; one without falls through to _objectReferences.
    // There the first entry for the character is taken even without a target, which gives a null
    // transform together with the entry's two flags.
    for (const auto& each : _overrides)
        if (each.character == character && each.target)
            return PlaceOf(each);
    for (const auto& each : _objectReferences.characterOverrides)
        if (each.character == character)
            return PlaceOf(each);
    return {};
}

// ---- From the beginning to the end ----

void DialogueInstance::StartDialogue()
{
    // shared_from_this throws std::bad_weak_ptr unless a shared_ptr owns the instance, so one made
    // on the stack, as in DialogueCheck.cpp, can be asked but not started.
    DialogueManager::StartDialogue(shared_from_this());
}

void DialogueInstance::StopDialogue()
{
    DialogueManager::StopDialogue(*this);
}

/// Where the scene ties something to it, it counts as begun and cut short at once. Else it can be said another time.
void DialogueInstance::OnOutranked()
{
    if (_objectReferences.onTriggerDialogueEffects.empty())
        return;
    std::shared_ptr<DialogueInstance> kept = weak_from_this().lock();
    TriggerDialogue();
    LineView::SkipToEnd(*this, false);
    SetComplete();
}

void DialogueInstance::TriggerDialogue()
{
    // Keeps the instance alive should a listener drop the last other owner. Unlike
    // shared_from_this, lock gives null instead of throwing where no shared_ptr owns it.
    std::shared_ptr<DialogueInstance> kept = weak_from_this().lock();
    for (CharacterIds character : _involvedCharacters) {
        NDialogueStarted message;
        message.dialogue = this;
        message.character = character;
        Messenger::Dispatch(message, character);
    }
    OnStart(*this);
    for (const Ref<ITriggerEffect>& effect : _objectReferences.onTriggerDialogueEffects)
        if (effect)
            effect->Trigger();
}

void DialogueInstance::TriggerDialogueOption(int optionIndex)
{
    std::shared_ptr<DialogueInstance> kept = weak_from_this().lock();
    // Stored before anyone is told, so that an ending given from within a listener already holds
    // the answer.
    _ending.answer = optionIndex;
    OnCompleteWithChoice(*this, optionIndex);
    const std::vector<Ref<ITriggerEffect>>& effects = _objectReferences.optionEffects;
    // The list of effects may be shorter than that of the answers or have gaps, hence both checks.
    if (optionIndex >= 0 && optionIndex < int(effects.size()) && effects[optionIndex])
        effects[optionIndex]->Trigger();

    std::string name = _dialogueData.ReplyTo(optionIndex);
    if (name.empty())
        return;
    // The reply takes over the panners and character overrides but not the effects, which belong
    // to this dialogue.
    DialogueReference reply(name, {.cameraPanners = _objectReferences.cameraPanners,
                                   .characterOverrides = _objectReferences.characterOverrides});
    // In a cutscene the reply isn't said from here but travels in _ending, so it has to be set
    // before End gives that away.
    if (isInCutscene)
        _ending.reply = reply;
    else // it waits for the end of this one, before all others
        DialogueManager::Say(reply, _triggerSource,
                             {.isForced = true, .isAnswer = true, .overrides = _overrides});
}

/// Nothing that they do is wrong when it is done twice.
bool DialogueInstance::HasOnlyWords(int lines) const
{
    // The count must lie between 0 and the number of entries, as begin() + lines isn't checked.
    // With 0, the trigger effects alone decide.
    auto isRepeatable = [](const MigratedDialogueEntryData* line) {
        return std::none_of(line->entryEffects().begin(), line->entryEffects().end(),
                            [](const auto& effect) { return effect && effect->isOnlyOnce(); });
    };
    const auto& all = _dialogueData.entries();
    return _objectReferences.onTriggerDialogueEffects.empty() &&
           std::all_of(all.begin(), all.begin() + lines, isRepeatable);
}

bool DialogueInstance::TryPutOff(int lines)
{
    bool isLeaving = LevelManager::isReady() && BlockingEventsManager::isClearing();
    // canBeAskedAgain is tested before it is called, since it may be unset. The result stays in
    // _isPutOff for SetComplete, and a later call overwrites it.
    _isPutOff = isLeaving && canBeAskedAgain && canBeAskedAgain() && HasOnlyWords(lines);
    return _isPutOff;
}

// _isCompleting turns back a call made from within End or OnComplete. _hasCompleted becomes true
// only after the listeners have run, so during them it is still false.
void DialogueInstance::SetComplete()
{
    // Who hears of it may begin the next dialogue, for which a view completes this one again.
    if (_hasCompleted || std::exchange(_isCompleting, true))
        return;
    std::shared_ptr<DialogueInstance> kept = weak_from_this().lock();
    // The player leaves before its end, so nobody has heard the rest.
    bool isLeft = !LevelManager::isReady() || BlockingEventsManager::isClearing();
    // A dialogue put off was judged by the lines given to TryPutOff. One that is merely left is
    // judged by all its lines, and a single effect that is only once makes it count as heard.
    bool isToBeHeardAgain = _isPutOff || (isLeft && HasOnlyWords(int(_dialogueData.entries().size())));
    End(isToBeHeardAgain ? DialogueEnding::How::Gone : DialogueEnding::How::Heard);
    OnComplete(*this);
    OnComplete.Clear();
    _hasCompleted = true;
}

void DialogueInstance::Cancel()
{
    std::shared_ptr<DialogueInstance> kept = weak_from_this().lock();
    // Listeners hear of it before the ending is given; SetComplete does it the other way round.
    OnCancelled(*this);
    End(DialogueEnding::How::Gone);
}

void DialogueInstance::End(DialogueEnding::How how)
{
    _ending.how = how;
    ending.Give(_ending);
}

void DialogueInstance::WhenEnded(Delegate<> onComplete, Delegate<> onCancelled)
{
    // This also runs when SetComplete ends the dialogue as Gone, so it doesn't prove that the
    // dialogue was heard.
    OnComplete.Add(nullptr, [onComplete](DialogueInstance&) { onComplete(); });
    OnCancelled.Add(nullptr, [onCancelled](DialogueInstance&) { onCancelled(); });
}

// ---- Names in the values of tags ----

/// With the first part of the value replaced.
static std::string WithFirst(const std::string& first, const std::string& value)
{
    // "q7" put into "bakery,now" gives "q7,now"; without a comma the whole value is replaced.
    size_t rest = value.find(',');
    return rest == value.npos ? first : first + value.substr(rest);
}

const QuestAndTaskReference* DialogueInstance::FindQuestReference(const std::string& value) const
{
    std::string name = value.substr(0, value.find(','));
    for (const DialogueQuestReference& each : _dialogueData.questReferences)
        if (each.dialogueId == name)
            return &each.questReference;
    return nullptr;
}

bool DialogueInstance::FindQuestReference(std::string& value, bool includeTask) const
{
    const QuestAndTaskReference* found = FindQuestReference(value);
    if (!found)
        return false;
    // With includeTask one name grows into two parts: "bakery" becomes "q1,t2", the form that
    // CompleteTask splits again.
    value = WithFirst(includeTask ? found->questId + "," + found->questTaskId : found->questId, value);
    return true;
}

bool DialogueInstance::FindCameraReference(std::string& value) const
{
    std::string name = value.substr(0, value.find(','));
    for (const auto& each : _objectReferences.cameraPanners) {
        // An entry of the right name without a panner is passed over, so a later one of the same
        // name can still serve.
        if (each.name != name || !each.cameraPanner)
            continue;
        value = WithFirst(each.cameraPanner->guid(), value);
        return true;
    }
    return false;
}

// ---- Tags ----

static std::vector<std::string> Parts(const std::string& value)
{
    std::vector<std::string> parts = Split(value, ',');
    // Empty parts vanish and the rest move up: "a,,b" gives a and b, so positions can differ from
    // those in the text.
    std::erase(parts, "");
    return parts;
}

static void UnlockQuest(const std::string& value)
{
    QuestSaveDataManager::UnlockQuest(value);
}

static void CompleteTask(const std::string& value)
{
    std::vector<std::string> parts = Parts(value);
    if (parts.size() >= 2)
        QuestSaveDataManager::SetQuestTaskStatus(parts[0], parts[1], QuestTaskStatus::Completed);
}

// The function is a template argument, so that each pan becomes a plain function of the form
// EventTag::act needs, with no room for captures.
template <void (*act)(const std::string& id, Delegate<> callback)>
static void Pan(const std::string& value)
{
    act(value, {});
}

/// Sends a command that takes the tag's value as it is.
template <class Command, std::string Command::*text>
static void Send(const std::string& value)
{
    Command command;
    command.*text = value;
    Messenger::Dispatch(command);
}

static void RunToPark(const std::string&)
{
    Messenger::Dispatch(CTriggerQuellipRunToPark{});
}

static void OpenEndPanel(const std::string& value)
{
    CShowEndPanel command;
    // A value that isn't a number sends no command at all, rather than one with a default delay.
    if (std::optional<float> delay = ReadNumber(value)) {
        command.delay = *delay;
        Messenger::Dispatch(command);
    }
}

struct EventTag {
    const char* name;
    void (*act)(const std::string& value);
};

// A tag missing from this table does nothing when its line is played. What its value may be is
// checked by the table in DialogueCheck.cpp, so a new tag may need a row in both.
static const EventTag eventTags[] = {
    {"quest-unlock", UnlockQuest},
    {"quest-task-complete", CompleteTask},
    {"quest-task-give-items", QuestManager::OnQuestTaskGiveItemsComplete},
    {"camera-pan", Pan<CameraPannerManager::TriggerPann>},
    {"camera-pan-begin", Pan<CameraPannerManager::StartPann>},
    {"camera-pan-end", Pan<CameraPannerManager::EndPann>},
    {"receive-item", Send<CTriggerReceiveItem, &CTriggerReceiveItem::optionalValue>},
    {"give-item", Send<CTriggerGiveItem, &CTriggerGiveItem::optionalValue>},
    {"open-instructions-popup",
     Send<CTriggerOpenInstructionPopup, &CTriggerOpenInstructionPopup::optionalValue>},
    {"trigger-spawn", Send<CTriggerSpawn, &CTriggerSpawn::spawnId>},
    {"ql-run-to-park", RunToPark},
    {"open-end-panel", OpenEndPanel},
};

void DialogueInstance::TriggerRicherEvent(const TagEventData& tag)
{
    std::string value = tag.value;
    // Works on a copy of the value. Where no reference has the name, the value goes on as written,
    // so a real id can also stand in the tag.
    if (tag.eventName.starts_with("quest-"))
        FindQuestReference(value, tag.eventName.starts_with("quest-task-"));
    else if (tag.eventName == "camera-pan")
        FindCameraReference(value);

    for (const EventTag& each : eventTags)
        if (each.name == tag.eventName)
            return each.act(value);
}

std::optional<CharacterIds> FindCharacter(const std::string& target, bool isInAnyCase)
{
    // A target can be a name or a number: "3" finds the character whose enum value is 3. Ignoring
    // case is left to the caller.
    for (const auto& [value, name] : EnumNames<CharacterIds>::all)
        if (target == name || target == std::to_string(int(value)) ||
            (isInAnyCase && Lowered(target) == Lowered(name)))
            return value;
    return {};
}

static std::optional<CharacterMoodsUi> FindMood(const std::string& animation)
{
    for (const auto& [value, name] : EnumNames<CharacterMoodsUi>::all)
        if (Lowered(animation) == Lowered(name))
            return value;
    return {};
}

void DialogueInstance::OnRicherTriggerCharacterAnim(const std::vector<TagCharacterAnimationData>& tags)
{
    for (const TagCharacterAnimationData& tag : tags) {
        std::optional<CharacterIds> character = FindCharacter(tag.target, false);
        if (!character)
            continue;
        RicherParameters parameters = RicherParseParameters(tag.animationParameters);
        // Here the string parameter is the sound's name, and the continue keeps the tag from also
        // going out as an animation.
        if (tag.animation == "play-sound") {
            Messenger::Dispatch(
                NDialoguePlayCharacterSound{.character = *character, .soundName = parameters.stringParameter},
                *character);
            continue;
        }
        Messenger::Dispatch(CDialogueSetCharacterAnimation{.animationName = tag.animation,
                                                           .animationBool = parameters.boolParameter,
                                                           .animationFloat = parameters.floatParameter,
                                                           .animationString = parameters.stringParameter},
                            *character);
    }
}

void DialogueInstance::OnRicherTriggerCharacterAnimUI(const std::vector<TagCharacterAnimationData>& tags)
{
    for (const TagCharacterAnimationData& tag : tags) {
        std::optional<CharacterIds> character = FindCharacter(tag.target, true);
        std::optional<CharacterMoodsUi> mood = FindMood(tag.animation);
        // Both must be known; otherwise this tag is dropped silently and the next one is read.
        if (character && mood)
            Messenger::Dispatch(NDialogueCharacterMoodSet{.characterId = *character, .mood = *mood},
                                *character);
    }
}

RicherParameters RicherParseParameters(const std::string& parameters)
{
    // Parts are sorted by what they look like, not by position: "true, 0.5, Wave" gives the bool
    // true, the float 0.5 and the string "Wave" in its own case. Of two parts of one kind the last
    // wins.
    RicherParameters read;
    for (const std::string& each : Parts(parameters)) {
        std::string part(Trimmed(each));
        std::string word = Lowered(part);
        if (std::optional<float> number = ReadNumber(part))
            read.floatParameter = number;
        else if (word == "true" || word == "false")
            read.boolParameter = word == "true";
        else
            read.stringParameter = part;
    }
    return read;
}
