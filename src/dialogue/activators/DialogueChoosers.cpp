#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "dialogue/DialogueManager.h"
#include "dialogue/activators/PossibleDialogue.h"
#include "dialogue/activators/TalkPage.h"
#include "dialogue/activators/Talking.h"
#include "engine/object/Describe.h"

// What characters have to say, depending on what has happened: the first entry of a list that may begin does. Code
// never asks for these components, so they have no header.

class DialogueChooserEntry : public PossibleDialogue {
public:
    std::vector<DialogueChooserEntry>& directResponses() { return _directResponses; }
    bool triggerNext() const { return _triggerNext; }
    bool skipAbove() const { return _skipAbove; }
    bool noTriggerOnEnter() const { return _noTriggerOnEnter; }

private:
    friend struct Description<DialogueChooserEntry>;

    bool _triggerNext = false; // after it another one follows at once
    bool _skipAbove = false;   // out of those below it
    bool _noTriggerOnEnter =
        false; // not just because the hero comes, but when something changes while he is there
    std::vector<DialogueChooserEntry> _directResponses; // may follow before all others
};

RECORD(DialogueChooserEntry)
    .base<PossibleDialogue>()
    .field("triggerNext", &DialogueChooserEntry::_triggerNext)
    .field("skipAbove", &DialogueChooserEntry::_skipAbove)
    .field("noTriggerOnEnter", &DialogueChooserEntry::_noTriggerOnEnter)
    .field("directResponses", &DialogueChooserEntry::_directResponses);

/// In order: the first that may begin does. Authored as a list, or by the address of a page; see TalkPage.h.
struct DialogueChooserEntries : std::vector<DialogueChooserEntry> {};

template <>
struct Value::Kind<DialogueChooserEntries> {
    using List = Kind<std::vector<DialogueChooserEntry>>;

    static void Read(const Json& json, DialogueChooserEntries& value, FieldReader& reader)
    {
        if (!json.isText())
            return List::Read(json, value, reader);
        auto* talk = dynamic_cast<Talk*>(reader.FindAsset(json.AsText()));
        if (!talk)
            return;
        value.clear();
        for (const Json& entry : talk->entries().items()) {
            FieldReader::Part place(reader, json.AsText() + ", " + entry["note"].AsText());
            Kind<DialogueChooserEntry>::Read(entry, value.emplace_back(), reader);
        }
    }
    static Json Write(const DialogueChooserEntries& value) { return List::Write(value); }
    static void Copy(const DialogueChooserEntries& from, DialogueChooserEntries& to, const CopyMap& copies)
    {
        List::Copy(from, to, copies);
    }
    static Form Tell()
    {
        Form form = List::Tell();
        form.text = "address of a talk, or " + form.text;
        return form;
    }
};

class BaseDialogueChooser : public Saver, public IChangeNotifier {
public:
    bool isInDialogue() const { return _currentDialogueInstance; }
    void StartDialogue() { QueueDialogue(TryGetDialogue(), false); }
    /// A dialogue was to be followed by another one, and there is none.
    Event<>& onChanged() override { return _onChanged; }

    void Save(SaveData& data) override { SaveTriggered(data, _entries); }
    void Load(const SaveData& data) override { LoadTriggered(data, _entries); }

protected:
    using Entry = DialogueChooserEntry;

    virtual bool CanStartEntry(const Entry& entry) const;
    /// What may begin now, or follow `lastEntry`; none when nothing may.
    Entry* TryGetDialogue(Entry* lastEntry = nullptr);
    /// The hero has spoken to it.
    virtual bool isAnswering() const { return false; }

private:
    friend struct Description<BaseDialogueChooser>;

    void Check(FieldReader& reader) const;
    void QueueDialogue(Entry* entry, bool queueFirst);
    void OnStarted(Entry& entry, DialogueInstance& instance);
    bool CanBeAskedFor(const Entry& entry) const;
    void OnRefused(Entry& entry, DialogueEnding::How how);
    void OnComplete(Entry& entry, const DialogueEnding& ending);

    DialogueRequirements _commonRequirements; // of all entries
    // Something that stands in for a character.
    CharacterIds _dialogueCharacterOverrider = CharacterIds::None;
    Ref<SceneObject> _characterOverriderTransform;
    DialogueChooserEntries _entries; // the most urgent first

    Event<> _onChanged;
    Ref<DialogueInstance> _currentDialogueInstance;
};

COMPONENT(BaseDialogueChooser)
    .base<Saver>()
    .field("commonRequirements", &BaseDialogueChooser::_commonRequirements)
    .field("dialogueCharacterOverrider", &BaseDialogueChooser::_dialogueCharacterOverrider)
    .field("characterOverriderTransform", &BaseDialogueChooser::_characterOverriderTransform)
    .field("entries", &BaseDialogueChooser::_entries)
    .check(&BaseDialogueChooser::Check);

void BaseDialogueChooser::Check(FieldReader& reader) const
{
    for (size_t i = 0; i < _entries.size(); ++i)
        for (size_t k = 0; k < i; ++k)
            if (_entries[k].CanStartBefore(_entries[i]) && !_entries[k].triggerNext() &&
                !_entries[k].noTriggerOnEnter())
                return reader.Problem(
                    "\"" + _entries[i].dialogueReference().dialogueId() + "\" is never reached: \"" +
                    _entries[k].dialogueReference().dialogueId() + "\" before it can always begin" +
                    (_entries[k].canAlwaysStart() ? "" : " then"));
}

// ---- The choice ----

bool BaseDialogueChooser::CanStartEntry(const Entry& entry) const
{
    const DialogueReference& dialogue = entry.dialogueReference();
    if (!object().activeInHierarchy() || DialogueManager::IsQueuedOrRunning(dialogue))
        return false;
    bool canWait = DialogueManager::GetDialogueImportance(dialogue) < DialogueImportance::Important;
    return !(canWait && DialogueManager::isAnyQueuedOrRunning()) && entry.CanStartDialogue();
}

DialogueChooserEntry* BaseDialogueChooser::TryGetDialogue(Entry* lastEntry)
{
    if (!IsAllSatisfied(_commonRequirements))
        return nullptr;
    if (lastEntry)
        for (Entry& response : lastEntry->directResponses())
            if (response.CanStartDialogue())
                return &response;

    // The last one may have been such a response, which isn't in the list.
    auto last =
        std::find_if(_entries.begin(), _entries.end(), [&](Entry& each) { return &each == lastEntry; });
    bool isBelowLast = last != _entries.end() && last->skipAbove();
    for (auto entry = isBelowLast ? last + 1 : _entries.begin(); entry != _entries.end(); ++entry)
        if (entry != last && CanStartEntry(*entry))
            return &*entry;
    return nullptr;
}

// ---- One dialogue after the other ----

void BaseDialogueChooser::QueueDialogue(Entry* entry, bool queueFirst)
{
    if (!entry)
        return;
    const DialogueReference& dialogue = entry->dialogueReference();
    if (_currentDialogueInstance &&
        (_currentDialogueInstance->guid() == dialogue.dialogueId() ||
         DialogueManager::GetDialogueImportance(dialogue) < _currentDialogueInstance->importance()))
        return;

    DialogueManager::CharacterOverrides overrides;
    if (_dialogueCharacterOverrider != CharacterIds::None)
        overrides.push_back({_dialogueCharacterOverrider, _characterOverriderTransform});
    auto onStarted = [this, entry](DialogueInstance& instance) { OnStarted(*entry, instance); };
    Answer<DialogueEnding> ending =
        DialogueManager::Say(dialogue, &object(),
                             {.onStarted = {this, onStarted},
                              .isForced = queueFirst || entry->isForcingDialogueToPlay(),
                              .isAnswer = isAnswering(),
                              .overrides = std::move(overrides)});
    if (ending.isGiven() && ending.value().wasRefused())
        OnRefused(*entry, ending.value().how);
}

/// It counts as said, and one that comes after it has its turn. Nothing above it is looked at again, so this has an end.
void BaseDialogueChooser::OnRefused(Entry& entry, DialogueEnding::How how)
{
    entry.PassOver();
    if (how == DialogueEnding::How::Outranked)
        return; // so would the next one be
    if (entry.triggerNext())
        for (Entry& response : entry.directResponses())
            if (response.CanStartDialogue())
                return QueueDialogue(&response, false);
    auto isIt = [&](Entry& each) { return &each == &entry; };
    auto next = std::find_if(_entries.begin(), _entries.end(), isIt);
    while (next != _entries.end() && ++next != _entries.end())
        if (CanStartEntry(*next))
            return QueueDialogue(&*next, false);
    if (entry.triggerNext())
        _onChanged();
}

void BaseDialogueChooser::OnStarted(Entry& entry, DialogueInstance& instance)
{
    if (_currentDialogueInstance == &instance)
        return; // it was interrupted, and goes on
    entry.Track(instance);
    if (entry.hasDialogueCompleteTracker())
        DialogueManager::ProtectSave(instance, true);
    entry.SetTriggered(true); // only now: a game that was saved before lets it be heard again
    _currentDialogueInstance = &instance;
    instance.canBeAskedAgain = [chooser = Ref(this), &entry] {
        return chooser && chooser->CanBeAskedFor(entry);
    };
    instance.OnComplete.Add(
        this, [this, &entry](DialogueInstance& dialogue) { OnComplete(entry, dialogue.ending.value()); });
}

/// The hero just speaks to it again.
bool BaseDialogueChooser::CanBeAskedFor(const Entry& entry) const
{
    bool isListed = std::any_of(_entries.begin(), _entries.end(),
                                [&](const Entry& each) { return &each == &entry; });
    return isAnswering() && isListed && IsAllSatisfied(_commonRequirements) && entry.AreRequirementsMet();
}

void BaseDialogueChooser::OnComplete(Entry& entry, const DialogueEnding& ending)
{
    _currentDialogueInstance = nullptr;
    entry.SetTriggered(ending.isSettled());
    if (!ending.isSettled() || !entry.triggerNext())
        return;
    if (Entry* next = TryGetDialogue(&entry))
        QueueDialogue(next, DialogueManager::GetDialogueImportance(next->dialogueReference()) >=
                                DialogueImportance::Important);
    else
        _onChanged();
}

// ---- When it begins ----

/// The hero talks to it.
struct InteractionDialogueChooser : BaseDialogueChooser, Talking {
    SceneObject& sceneObject() override { return object(); }
    void OnStart() override { WidenReach(object()); }

    bool CanTalk() override { return !isInDialogue() && TryGetDialogue(); }
    void Talk() override { StartDialogue(); }
    bool isAnswering() const override { return true; }
};

COMPONENT(InteractionDialogueChooser).base<BaseDialogueChooser>();

/// The hero comes near, or something that it watches changes while he is there.
struct TriggerDialogueChooser : HeroVolume<BaseDialogueChooser>, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        for (const Ref<IChangeNotifier>& notifier : _notifiers)
            if (notifier)
                notifier->onChanged().Add(this, &TriggerDialogueChooser::OnNotifiedChange);
        co_return;
    }

    Routine ManualStart() override
    {
        _started = true;
        if (isHeroHere())
            StartDialogueFromTrigger();
        co_return;
    }

    void OnHeroEnter() override
    {
        if (_started)
            StartDialogueFromTrigger();
    }

    void OnNotifiedChange()
    {
        if (isHeroHere())
            StartDialogue();
    }

    void StartDialogueFromTrigger()
    {
        _startingFromTrigger = true;
        StartDialogue();
        _startingFromTrigger = false;
    }

    bool CanStartEntry(const Entry& entry) const override
    {
        return !(_startingFromTrigger && entry.noTriggerOnEnter()) &&
               BaseDialogueChooser::CanStartEntry(entry);
    }

    std::vector<Ref<IChangeNotifier>> _notifiers;
    bool _started = false;
    bool _startingFromTrigger = false;
};

COMPONENT(TriggerDialogueChooser)
    .base<BaseDialogueChooser>()
    .field("notifiers", &TriggerDialogueChooser::_notifiers);

/// A designer's trigger lets it begin.
struct TriggerEffectDialogueChooser : BaseDialogueChooser, ITriggerEffect {
    void Trigger() override { StartDialogue(); }
};

COMPONENT(TriggerEffectDialogueChooser).base<BaseDialogueChooser>();
