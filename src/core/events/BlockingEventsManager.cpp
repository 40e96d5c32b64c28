#include "core/events/BlockingEventsManager.h"

#include "core/bus/Messenger.h"
#include "core/lifetime/RoutineHelper.h"
#include "core/messages/LevelMessages.h"
#include "engine/object/Scene.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"

using EventPtr = std::shared_ptr<EventQueueElement>;

static constexpr float breath = 0.2f; // real seconds between two things that cover the game

// ---- The queues ----

namespace {
enum Line {
    Cutscenes,
    CriticalDialogues,
    ImportantPopups,
    InsignificantPopups,
    InsignificantDialogues,
    lineCount
};
constexpr int criticalLines = InsignificantPopups; // those before it, the most urgent first

struct Arbiter {
    EventQueue queues[lineCount];
    // What runs.
    EventPtr critical;
    EventPtr insignificantPopup;
    EventPtr insignificantDialogue;

    std::vector<std::shared_ptr<IBlockingDialogue>> outranked; // and don't know it yet
    bool isClearing = false;

    Arbiter() { Messenger::AddPersistentListener<NLevelUnloading, &BlockingEventsManager::Clear>(); }
};
} // namespace

static PerRun<Arbiter> arbiter;

/// The first of these in which something waits; none when nothing does.
static EventQueue* NextQueue(int firstLine, int endLine)
{
    for (int line = firstLine; line < endLine; ++line)
        if (arbiter->queues[line].Peek())
            return &arbiter->queues[line];
    return nullptr;
}

static EventQueue* NextCriticalQueue()
{
    return NextQueue(0, criticalLines);
}

static EventPtr PeekNextCritical()
{
    EventQueue* queue = NextCriticalQueue();
    return queue ? queue->Peek() : nullptr;
}

template <class Check>
static void DropTalk(EventQueue& queue, const Check& check)
{
    queue.RemoveAll([&](const EventQueueElement& each) {
        auto* event = dynamic_cast<const DialogueEvent*>(&each);
        if (!event || !check(*event->dialogue))
            return false;
        arbiter->outranked.push_back(event->dialogue);
        return true;
    });
}

/// Only once the next event has its place: they may ask for others.
static void TellOutranked()
{
    for (const auto& dialogue : std::exchange(arbiter->outranked, {}))
        dialogue->OnOutranked();
}

namespace {
enum class Place { Back, Front };
} // namespace

/// Idle talk that waits is pointless once something is to come that it can't go on beside.
static void Put(EventPtr event, Line line, Place place = Place::Back)
{
    EventQueue& queue = arbiter->queues[line];
    place == Place::Front ? queue.QueueFront(std::move(event)) : queue.Queue(std::move(event));
    if (line < ImportantPopups)
        DropTalk(arbiter->queues[InsignificantDialogues], [](const IBlockingDialogue& each) {
            return each.importance() < DialogueImportance::Important;
        });
}

// ---- What runs next ----

static void TryTriggerNextEvent();

static void Run(EventPtr Arbiter::*slot, const EventPtr& event)
{
    // An event may end long after it was interrupted, or while it waits to be shown again.
    event->onCompleted.Add(nullptr, [slot, ended = event.get()] {
        if ((*arbiter).*slot && ((*arbiter).*slot).get() == ended) {
            ((*arbiter).*slot).reset();
            TryTriggerNextEvent();
        } else {
            for (EventQueue& queue : arbiter->queues)
                queue.RemoveAll([&](const EventQueueElement& each) { return &each == ended; });
        }
    });
    event->Start();
}

/// Stopping an event may complete it, and so already put another in its place.
static void InterruptIn(EventPtr Arbiter::*slot)
{
    EventPtr event = (*arbiter).*slot;
    if (!event)
        return;
    event->Interupt();
    if ((*arbiter).*slot == event)
        ((*arbiter).*slot).reset();
}

static void RunNextCritical()
{
    EventQueue* queue = NextCriticalQueue();
    bool isPopup = queue == &arbiter->queues[ImportantPopups];
    EventPtr next = queue->Pop();
    // It has its place before the others are told, since what they do may ask for the next event again.
    EventPtr last = std::exchange(arbiter->critical, next);
    if (last)
        last->Interupt();
    if (!isPopup)
        InterruptIn(&Arbiter::insignificantDialogue);
    InterruptIn(&Arbiter::insignificantPopup);
    if (arbiter->critical == next)
        Run(&Arbiter::critical, next);
}

static void RunNextInsignificant(EventPtr Arbiter::*slot, Line line)
{
    if ((*arbiter).*slot)
        return;
    EventPtr next = arbiter->queues[line].Pop();
    if (!next)
        return;
    (*arbiter).*slot = next;
    Run(slot, next);
}

static bool LeavesRoomForBubbles(const EventPtr& critical);

static void TryTriggerNextEvent()
{
    EventPtr next = PeekNextCritical(), running = arbiter->critical;
    if (next && (!running || running->canBeInterupted(next.get())))
        RunNextCritical();
    if (!arbiter->critical && !PeekNextCritical())
        RunNextInsignificant(&Arbiter::insignificantPopup, InsignificantPopups);
    if (LeavesRoomForBubbles(arbiter->critical) && LeavesRoomForBubbles(PeekNextCritical()))
        RunNextInsignificant(&Arbiter::insignificantDialogue, InsignificantDialogues);
    TellOutranked();
}

// ---- Cutscenes ----

class IngameCutsceneEvent : public EventQueueElement {
public:
    explicit IngameCutsceneEvent(IBlockingCutscene& cutscene) : cutscene(&cutscene) {}

    const Ref<IBlockingCutscene> cutscene;

    void Start() override
    {
        if (!cutscene)
            return Complete();
        cutscene->onCompleted().Add(this, &IngameCutsceneEvent::Complete);
        RoutineHelper::instance().Start(EndWithCutscene(this));
        cutscene->StartCutscene();
    }

    void OnRemoved() const override
    {
        if (cutscene)
            cutscene->OnRemovedFromQueue();
    }

private:
    /// One that is destroyed says no more.
    static Routine EndWithCutscene(Ref<IngameCutsceneEvent> event)
    {
        co_await Until{[&] { return !event || !event->cutscene; }};
        if (event)
            event->Complete();
    }
};

bool BlockingEventsManager::isInCutscene()
{
    return dynamic_cast<const IngameCutsceneEvent*>(arbiter->critical.get());
}

bool BlockingEventsManager::TryQueueIngameCutscene(IBlockingCutscene& cutscene)
{
    if (HasAny<IngameCutsceneEvent>([&](const auto& each) { return each.cutscene == &cutscene; }))
        return false;
    Put(std::make_shared<IngameCutsceneEvent>(cutscene), Cutscenes);
    TryTriggerNextEvent();
    return true;
}

// ---- Dialogues ----

static bool IsCritical(const IBlockingDialogue& dialogue)
{
    return dialogue.importance() == DialogueImportance::Critical;
}

bool DialogueEvent::canBeInterupted(const EventQueueElement* next) const
{
    if (dialogue->hasCompleted() || dialogue->importance() < DialogueImportance::Important)
        return true;
    if (IsCritical(*dialogue))
        return false;
    auto* other = dynamic_cast<const DialogueEvent*>(next);
    return dynamic_cast<const IngameCutsceneEvent*>(next) || (other && IsCritical(*other->dialogue));
}

static bool ShareCharacter(const IBlockingDialogue& a, const IBlockingDialogue& b)
{
    const std::vector<CharacterIds>& others = b.involvedCharacters();
    return std::any_of(a.involvedCharacters().begin(), a.involvedCharacters().end(), [&](CharacterIds each) {
        return std::find(others.begin(), others.end(), each) != others.end();
    });
}

void DialogueEvent::Start()
{
    if (dialogue->hasCompleted())
        return Complete();
    auto onComplete = [event = Ref(this), isCritical = IsCritical(*dialogue)] {
        if (isCritical)
            BlockingEventsManager::QueueEndOfCriticalDialogue();
        if (event)
            event->Complete();
    };
    dialogue->WhenEnded({nullptr, onComplete}, {this, &DialogueEvent::Complete});

    // Who is about to speak doesn't chatter afterwards.
    for (EventQueue& queue : arbiter->queues)
        DropTalk(queue, [&](const IBlockingDialogue& each) {
            return each.importance() == DialogueImportance::Insignificant && ShareCharacter(each, *dialogue);
        });
    dialogue->StartDialogue();
}

void DialogueEvent::Interupt()
{
    bool isBubble = !IsCritical(*dialogue);
    if (isBubble)
        dialogue->StopDialogue();
    if (dialogue->importance() >= DialogueImportance::Important && !dialogue->hasCompleted())
        Put(shared_from_this(), isBubble ? InsignificantDialogues : CriticalDialogues, Place::Front);
}

bool BlockingEventsManager::QueueDialogue(std::shared_ptr<IBlockingDialogue> dialogue)
{
    if (HasAny<DialogueEvent>([&](const auto& each) { return each.dialogue == dialogue; }))
        return false;
    Line line = IsCritical(*dialogue) ? CriticalDialogues : InsignificantDialogues;
    Put(std::make_shared<DialogueEvent>(std::move(dialogue)), line);
    TryTriggerNextEvent();
    return true;
}

void BlockingEventsManager::QueueOrMoveDialogueToCriticalFront(std::shared_ptr<IBlockingDialogue> dialogue)
{
    EventPtr event;
    for (Line line : {CriticalDialogues, InsignificantDialogues}) {
        auto isIt = [&](const EventQueueElement& each) {
            auto* waiting = dynamic_cast<const DialogueEvent*>(&each);
            return waiting && waiting->dialogue == dialogue;
        };
        if (!event)
            event = arbiter->queues[line].Find(isIt);
        arbiter->queues[line].RemoveAll(isIt);
    }
    if (!event)
        event = std::make_shared<DialogueEvent>(std::move(dialogue));
    Put(std::move(event), CriticalDialogues, Place::Front);
    TryTriggerNextEvent();
}

/// The first component with a contract, also while its panel is hidden.
template <class T>
static T* FindScreen()
{
    std::vector<T*> all = Scenes::GetAll<T>(true);
    return all.empty() ? nullptr : all.front();
}

class CriticalDialoguePanelClosing : public EventQueueElement {
public:
    void Start() override
    {
        if (canBeInterupted(PeekNextCritical().get()))
            Complete();
        else
            _wait = Tween::Call(this, breath, [this] { ClosePanel(); }).SetRealTime();
    }

    /// The panel stays open for the next dialogue.
    bool canBeInterupted(const EventQueueElement* next) const override
    {
        auto* dialogue = dynamic_cast<const DialogueEvent*>(next);
        return dynamic_cast<const CriticalDialoguePanelClosing*>(next) ||
               (dialogue && IsCritical(*dialogue->dialogue));
    }

    void Interupt() override { _wait.Kill(); }

private:
    void ClosePanel()
    {
        if (auto* screen = FindScreen<ICriticalDialogueScreen>())
            screen->Close({this, &CriticalDialoguePanelClosing::Complete});
        else
            Complete();
    }

    Tween _wait;
};

void BlockingEventsManager::QueueEndOfCriticalDialogue()
{
    // Put there directly: it is no reason to drop idle talk.
    arbiter->queues[CriticalDialogues].QueueFront(std::make_shared<CriticalDialoguePanelClosing>());
    TryTriggerNextEvent();
}

// ---- Popups ----

class PopupEvent : public EventQueueElement {
public:
    PopupEvent(PopupType popup, std::string optionalValue, bool stopPlayerInput, Line line)
        : _popup(popup), _optionalValue(std::move(optionalValue)), _stopPlayerInput(stopPlayerInput),
          _line(line)
    {
    }

    bool Is(PopupType popup, const std::string& optionalValue) const
    {
        return _popup == popup && _optionalValue == optionalValue;
    }

    void Start() override
    {
        _isWaiting = true;
        _wait = Tween::Call(this, breath, [this] { Show(); }).SetRealTime();
    }

    /// Whoever talks to somebody needn't close it before, unless it holds him.
    bool canBeInterupted(const EventQueueElement* next) const override
    {
        return _isWaiting || _line == InsignificantPopups ||
               (next && !_stopPlayerInput && !dynamic_cast<const PopupEvent*>(next));
    }

    /// One that nobody had time to read gets another turn.
    void Interupt() override
    {
        constexpr float readingTime = 3; // real seconds
        EventPtr self = shared_from_this();
        bool isRead = !_isWaiting && Time::realNow() - _shownAt > readingTime;
        _wait.Kill();
        if (auto* screen = std::exchange(_isWaiting, false) ? nullptr : FindScreen<IPopupScreen>())
            screen->HidePopup(_popup);
        if (!isRead)
            Put(self, _line, Place::Front);
    }

private:
    void Show()
    {
        EventPtr self = shared_from_this();
        auto* screen = FindScreen<IPopupScreen>();
        bool isShown = screen && screen->ShowPopup(_popup, _optionalValue, _stopPlayerInput,
                                                   {this, &PopupEvent::Complete});
        _isWaiting = false; // only now: until it is shown it can be interrupted
        _shownAt = Time::realNow();
        if (!isShown)
            Complete();
    }

    const PopupType _popup;
    const std::string _optionalValue;
    const bool _stopPlayerInput;
    const Line _line;
    Tween _wait;
    bool _isWaiting = false;
    double _shownAt = 0;
};

static bool LeavesRoomForBubbles(const EventPtr& critical)
{
    return !critical || dynamic_cast<const PopupEvent*>(critical.get());
}

static bool QueuePopup(PopupType popup, const std::string& optionalValue, bool stopPlayerInput, Line line)
{
    auto isSame = [&](const PopupEvent& each) { return each.Is(popup, optionalValue); };
    if (BlockingEventsManager::HasAny<PopupEvent>(isSame))
        return false;
    Put(std::make_shared<PopupEvent>(popup, optionalValue, stopPlayerInput, line), line);
    TryTriggerNextEvent();
    return true;
}

bool BlockingEventsManager::QueueImportantPopup(PopupType popup, const std::string& optionalValue,
                                                bool stopPlayerInput)
{
    return QueuePopup(popup, optionalValue, stopPlayerInput, ImportantPopups);
}

bool BlockingEventsManager::QueueInsignificantPopup(PopupType popup, const std::string& optionalValue,
                                                    bool stopPlayerInput)
{
    return QueuePopup(popup, optionalValue, stopPlayerInput, InsignificantPopups);
}

// ---- Questions and clearing ----

EventPtr BlockingEventsManager::PeekNext()
{
    EventQueue* queue = NextQueue(0, lineCount);
    return queue ? queue->Peek() : nullptr;
}

EventPtr BlockingEventsManager::TryPopNextInsignificant()
{
    EventQueue* queue = NextQueue(criticalLines, lineCount);
    return queue ? queue->Pop() : nullptr;
}

static constexpr EventPtr Arbiter::*slots[] = {&Arbiter::critical, &Arbiter::insignificantDialogue,
                                               &Arbiter::insignificantPopup};

bool BlockingEventsManager::isInActiveEvent()
{
    return std::any_of(std::begin(slots), std::end(slots), [](auto slot) { return bool((*arbiter).*slot); });
}

bool BlockingEventsManager::HasAnyEvent(const EventCheck& check)
{
    for (auto slot : slots)
        if (const EventPtr& event = (*arbiter).*slot; event && check(*event))
            return true;
    return std::any_of(std::begin(arbiter->queues), std::end(arbiter->queues),
                       [&](const EventQueue& queue) { return bool(queue.Find(check)); });
}

void BlockingEventsManager::RemoveAllEvents(const EventCheck& check)
{
    for (EventQueue& queue : arbiter->queues)
        queue.RemoveAll([&](const EventQueueElement& each) {
            bool isRemoved = check(each);
            if (isRemoved)
                each.OnRemoved();
            return isRemoved;
        });
}

void BlockingEventsManager::RemoveAllEventsIncludingActive(const EventCheck& check)
{
    RemoveAllEvents(check); // so that none of them takes the place of one that is stopped
    for (auto slot : slots)
        if (const EventPtr& event = (*arbiter).*slot;
            event && check(*event) && event->canBeInterupted(nullptr))
            InterruptIn(slot);
    RemoveAllEvents(check);
    TryTriggerNextEvent();
}

void BlockingEventsManager::Clear()
{
    arbiter->isClearing = true;
    for (EventQueue& queue : arbiter->queues)
        queue.Clear();
    arbiter->outranked.clear();
    for (auto slot : slots)
        InterruptIn(slot);
    for (EventQueue& queue : arbiter->queues) // some went back into theirs
        queue.Clear();
    arbiter->isClearing = false;
}

bool BlockingEventsManager::isClearing()
{
    return arbiter->isClearing;
}
