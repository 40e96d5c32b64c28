/*
 * Lets notes dance in turn, sends each to the inspiration bar and gives the items after the last.
 * OnStart begins Dance; the end mark of a note's clip leads to FlyToBar, and its tween to
 * OnNoteArrived. Flights may overlap, so _doneDances counts arrivals, and the payout, the agent
 * and the object's end wait for the full number.
 */
#include "interactables/collectables/InspirationPickup.h"

#include "ai/agents/Agent.h"
#include "core/messages/CharacterMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "engine/tween/Tween.h"
#include "progress/inventory/InventorySaveDataManager.h"

COMPONENT(InspirationPickup)
    .field("inspirationItem", &InspirationPickup::_inspirationItem)
    .field("inspirationCount", &InspirationPickup::_inspirationCount)
    .field("agent", &InspirationPickup::_agent)
    .field("animators", &InspirationPickup::_animators)
    .check(&InspirationPickup::Check);

void InspirationPickup::Check(FieldReader& reader) const
{
    // Each arrival counts one: 3 notes with 2 animators would stop at 2 and never pay out.
    if (int(_animators.size()) < _inspirationCount)
        reader.Problem("would never end: it needs an animator for each note");
}

void InspirationPickup::OnStart()
{
    // Listens before the dance starts, so that no end mark is missed.
    Messenger::AddListener<NAnimationEvent, &InspirationPickup::OnAnimationEvent>(this, &object());
    Start(Dance());
}

void InspirationPickup::OnDestroy()
{
    // The flights are tweens on this transform, although they move the notes, so this one call
    // reaches them all.
    Tween::KillAll(transform());
}

Routine InspirationPickup::Dance()
{
    for (const Ref<Animator>& note : _animators)
        if (note)
            note->object().SetActive(false);
    for (size_t i = 0; i < size_t(_inspirationCount) && i < _animators.size(); ++i) {
        if (_animators[i]) {
            _animators[i]->object().SetActive(true);
            _animators[i]->SetTrigger("dance");
        }
        co_await Seconds{0.1f + 0.2f * Random::Range(0.0f, 1.0f)};
    }
}

void InspirationPickup::OnAnimationEvent(NAnimationEvent& message)
{
    if (message.eventName == "DANCE_COMPLETE" && message.source)
        FlyToBar(message.source->object());
}

void InspirationPickup::FlyToBar(SceneObject& note)
{
    // The camera may move meanwhile, and the bar with it.
    auto fly = [note = Ref(&note), from = note.transform().position()](float share) {
        // A note that is gone no longer moves, but its tween still ends and counts as an arrival.
        if (!note)
            return;
        note->transform().SetPosition(Math::Lerp(
            from, Messenger::Ask(QInspirationBarPosition{.t = &note->transform()}).position, share));
    };
    Tween::Between(transform(), 0.0f, 1.0f, 0.33f, fly)
        .SetEase(Ease::InQuart)
        .OnComplete(this, &InspirationPickup::OnNoteArrived);
}

void InspirationPickup::OnNoteArrived()
{
    Messenger::Dispatch(NInspirationNotePickedUp{});
    // With 3 notes the first two arrivals return here and the third goes on to the payout.
    if (++_doneDances != _inspirationCount)
        return;
    InventorySaveDataManager::AddItem(_inspirationItem, _inspirationCount);
    if (_agent)
        _agent->Complete();
    Destroy(&object());
}
