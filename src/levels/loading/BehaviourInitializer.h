#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/event/Event.h"
#include "engine/object/Ref.h"

#include <optional>
#include <unordered_set>
#include <vector>

struct NLevelChunkBehavioursAdd;
struct NLevelChunkBehavioursRemove;

/// Starts the announced behaviours of a level, some 10 ms of work a frame, also those of chunks that come
/// later.
class OrvanelBehaviourInitializer : public Object {
public:
    void AddListeners();

    void StartChunkInitialisation();
    void StopRoutineIniter() { _routineIniter.Stop(); }
    /// Forgets those that wait for their awakening.
    void Clear() { _awakeBehaviours.clear(); }

    /// Raised whenever nothing is left to start, and again each second while that is so.
    Event<> onAllBehavioursInitialized;

private:
    struct BehaviourInfo {
        Ref<IOrvanelBehaviour> behaviour;
        std::optional<Routine> enumerator;
    };
    using Phase = Routine (IOrvanelBehaviour::*)();

    void OnOrvanelBehaviourAdd(NLevelChunkBehavioursAdd& message);
    void OnOrvanelBehaviourRemove(NLevelChunkBehavioursRemove& message);
    Routine ChunkBehaviourInitialisation();
    Routine RunPhase(std::vector<BehaviourInfo>& behaviours, Phase phase);

    std::vector<BehaviourInfo> _awakeBehaviours;
    std::vector<BehaviourInfo> _startBehaviours;
    std::unordered_set<int64_t> _addedBehaviours;
    RoutineHandle _routineIniter;
};
