/*
 * Spreads the start of announced behaviours over many frames. Messages fill _awakeBehaviours; a
 * endless routine runs ManualAwake on that list until it is empty, then ManualStart on those that
 * came through. RunPhase gives each behaviour one step per turn and yields when the time budget is
 * spent. Since steps may themselves announce or withdraw behaviours, the lists can change in the
 * middle of a turn.
 */
#include "levels/loading/BehaviourInitializer.h"

#include "core/lifetime/RoutineHelper.h"
#include "core/messages/LevelMessages.h"
#include "engine/run/Log.h"
#include "engine/run/Stopwatch.h"

static constexpr float budget = 0.01f; // seconds of work a frame

void OrvanelBehaviourInitializer::AddListeners()
{
    Messenger::AddPersistentListener<NLevelChunkBehavioursAdd,
                                     &OrvanelBehaviourInitializer::OnOrvanelBehaviourAdd>(this);
    Messenger::AddPersistentListener<NLevelChunkBehavioursRemove,
                                     &OrvanelBehaviourInitializer::OnOrvanelBehaviourRemove>(this);
}

void OrvanelBehaviourInitializer::OnOrvanelBehaviourAdd(NLevelChunkBehavioursAdd& message)
{
    // The insert comes last in the condition, so objects being destroyed don't enter the set. Ids
    // stay in it even after a removal or Clear, so announcing something twice doesn't start it
    // twice.
    for (IOrvanelBehaviour* behaviour : message.behaviours)
        if (behaviour && !ObjectOf(behaviour)->destroyRequested() &&
            _addedBehaviours.insert(ObjectOf(behaviour)->instanceId()).second)
            _awakeBehaviours.push_back({behaviour, {}});
}

void OrvanelBehaviourInitializer::OnOrvanelBehaviourRemove(NLevelChunkBehavioursRemove& message)
{
    // Marked only: one of them may be taking its step right now.
    for (IOrvanelBehaviour* behaviour : message.behaviours)
        for (BehaviourInfo& info : _awakeBehaviours)
            if (info.behaviour == behaviour)
                info.behaviour = nullptr;
}

void OrvanelBehaviourInitializer::StartChunkInitialisation()
{
    _routineIniter = RoutineHelper::instance().Start(ChunkBehaviourInitialisation());
}

Routine OrvanelBehaviourInitializer::ChunkBehaviourInitialisation()
{
    while (true) {
        // While idle the lists are looked at once a second, so a new behaviour may wait that long.
        if (_awakeBehaviours.empty() && _startBehaviours.empty()) {
            onAllBehavioursInitialized();
            co_await Seconds{1};
            continue;
        }
        co_await RunPhase(_awakeBehaviours, &IOrvanelBehaviour::ManualAwake);
        co_await NextFrame{};
        co_await RunPhase(_startBehaviours, &IOrvanelBehaviour::ManualStart);
    }
}

/// One step of a behaviour's routine; false when it has ended. What it throws ends it too.
static bool MoveEnumerator(Routine& routine)
{
    try {
        return routine.Step();
    } catch (const std::exception& error) {
        Log::Error(std::string("a behaviour failed to start: ") + error.what());
        return false;
    }
}

/// Serves the list in turns, a step each, until it is empty.
Routine OrvanelBehaviourInitializer::RunPhase(std::vector<BehaviourInfo>& behaviours, Phase phase)
{
    Stopwatch spent;
    // A behaviour that goes on moves the index forward; one that ended is erased and the next
    // slides into its place. With A, B, C and A ending, index 0 now means B.
    for (size_t index = 0; !behaviours.empty();) {
        if (index >= behaviours.size())
            index = 0;
        BehaviourInfo info = std::move(behaviours[index]); // the step may add to the list
        bool continues = false;
        if (info.behaviour) {
            behaviours[index].behaviour = info.behaviour; // so that it can be removed meanwhile
            if (!info.enumerator)
                info.enumerator = (info.behaviour->*phase)();
            continues = MoveEnumerator(*info.enumerator);
            // The step may have cleared the list or marked this entry as removed; either way the
            // behaviour isn't carried on.
            bool isWithdrawn = behaviours.size() <= index || !behaviours[index].behaviour;
            if (!continues && !isWithdrawn && &behaviours == &_awakeBehaviours)
                _startBehaviours.push_back({info.behaviour, {}});
            continues = continues && !isWithdrawn;
        }
        if (continues)
            behaviours[index++] = std::move(info);
        else if (index < behaviours.size())
            behaviours.erase(behaviours.begin() + ptrdiff_t(index));

        // Checked between steps, so a single long step can still overrun the 0.01 seconds.
        if (spent.seconds() > budget) {
            co_await NextFrame{};
            spent = {};
        }
    }
}
