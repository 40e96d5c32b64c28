/*
 * Shows or hides an object at once, or leaves the hiding to a routine that looks each frame
 * whether a character in it is in view or a dialogue is on. One handle keeps the pending wait, so
 * a newer call replaces an older one.
 */
#include "scripting/Leaving.h"

#include "core/events/BlockingEventsManager.h"
#include "engine/object/SceneObject.h"
#include "levels/culling/CullingSystem.h"
#include "movement/mover/CharacterAnimation.h"

static bool IsSeen(const CharacterAnimation& body)
{
    constexpr Vector3 roomAround{1.5f}; // also for a shadow
    return CullingSystem::IsVisible({body.transform().position() + Math::up, roomAround});
}

static bool IsMissed(const SceneObject& object)
{
    auto bodies = object.GetAllInChildren<CharacterAnimation>();
    return !bodies.empty() && (BlockingEventsManager::HasAny<DialogueEvent>([](auto&) { return true; }) ||
                               std::any_of(bodies.begin(), bodies.end(),
                                           [](const CharacterAnimation* each) { return IsSeen(*each); }));
}

static Routine LeaveUnseen(SceneObject* object)
{
    while (object->activeInHierarchy() && IsMissed(*object))
        co_await NextFrame{};
    object->SetActive(false);
}

void Leaving::SetThere(SceneObject& object, bool isThere, bool isBeginning)
{
    // Must come first: a wait left running could hide the object after this call has shown it.
    std::exchange(_wait, {}).Stop();
    if (isThere || isBeginning || BlockingEventsManager::isInCutscene())
        object.SetActive(isThere);
    else
        _wait = Routines::Start(&object, LeaveUnseen(&object));
}
