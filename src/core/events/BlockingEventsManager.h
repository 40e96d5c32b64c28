#pragma once

#include "core/events/BlockingEvents.h"

#include <functional>

/// Decides which cutscene, dialogue or popup the player sees next.
///
/// Critical ones run alone: cutscenes first, then critical dialogues, then important popups. A running one
/// yields only when it says that it can. While none runs or waits, one insignificant popup and one other
/// dialogue may run side by side; the next critical event interrupts both. Speech bubbles and popups don't mind
/// each other, whatever their importance. Every request and every end of an event takes the next step at once,
/// within the call. When the level goes, everything is dropped.
class BlockingEventsManager {
public:
    // False when the same is queued or running already.
    static bool TryQueueIngameCutscene(IBlockingCutscene& cutscene);
    static bool QueueDialogue(std::shared_ptr<IBlockingDialogue> dialogue);
    static bool QueueImportantPopup(PopupType popup, const std::string& optionalValue, bool stopPlayerInput);
    static bool QueueInsignificantPopup(PopupType popup, const std::string& optionalValue,
                                        bool stopPlayerInput);

    /// For a forced dialogue: it is the next critical one, whatever its importance.
    static void QueueOrMoveDialogueToCriticalFront(std::shared_ptr<IBlockingDialogue> dialogue);
    /// Closes the panel of critical dialogues, unless another one comes next.
    static void QueueEndOfCriticalDialogue();

    /// Whether any event runs.
    static bool isInActiveEvent();
    static bool isInCutscene();

    /// What waits in front of all others; none when nothing waits.
    static EventQueue::Element PeekNext();
    /// Takes the next insignificant popup out of its queue, or else the next dialogue that isn't critical. Whoever has
    /// it runs it.
    static EventQueue::Element TryPopNextInsignificant();

    /// Whether an event of that class, running or queued, passes: `HasAny<DialogueEvent>([&](const auto&
    /// each) ...)`.
    template <class T, class Check>
    static bool HasAny(const Check& check)
    {
        return HasAnyEvent(Only<T>(check));
    }
    /// Takes them out of the queues; those that run go on.
    template <class T, class Check>
    static void RemoveAll(const Check& check)
    {
        RemoveAllEvents(Only<T>(check));
    }
    /// Also stops those that run and can be interrupted.
    template <class T, class Check>
    static void RemoveAllIncludingActive(const Check& check)
    {
        RemoveAllEventsIncludingActive(Only<T>(check));
    }

    /// Drops everything that waits and interrupts what runs.
    static void Clear();
    /// Whoever ends now was cut short, since the player leaves.
    static bool isClearing();

private:
    using EventCheck = std::function<bool(const EventQueueElement&)>;

    template <class T, class Check>
    static EventCheck Only(const Check& check)
    {
        return [&check](const EventQueueElement& event) {
            auto* wanted = dynamic_cast<const T*>(&event);
            return wanted && check(*wanted);
        };
    }

    static bool HasAnyEvent(const EventCheck& check);
    static void RemoveAllEvents(const EventCheck& check);
    static void RemoveAllEventsIncludingActive(const EventCheck& check);
};
