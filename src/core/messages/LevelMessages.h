#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"
#include "engine/object/Ref.h"

#include <vector>

class IOrvanelBehaviour;
class LevelSpawnPoint;
class Scene;

/// The level is about to go. `saving` tells that its state is written into the save tree.
struct NLevelUnloading : IMessage {
    bool saving = false;
};

/// The old level's scenes are gone, the next one's come.
struct NLoadingLevel : IMessage {};

/// One scene of the level is loaded and in its place.
struct NLevelSceneLoaded : IMessage {
    Scene* scene = nullptr;
};

/// The scenes in which the level starts are there; the hero appears.
struct NStartChunkLoaded : IMessage {};

struct NLevelChunkLoaded : IMessage {};

/// Sent to a scene before it goes.
struct NLevelChunkUnload : IMessageTo<Scene*> {
    Scene* scene = nullptr;
    glm::ivec2 chunkPosition{0};
};

/// Everything has started: the game may play.
struct NLevelReady : IMessage {};

/// Other ground took the place of the level's.
struct NNavMeshUpdated : IMessage {};

/// Everything that saves writes into the save tree now.
struct CLevelSave : IMessage {};

struct CLevelUnload : IMessage {};

/// Asks for the spawn point of a name.
struct QGetSpawnPoint : IMessageTo<std::string> {
    LevelSpawnPoint* result = nullptr;
};

/// A door has begun to change the level.
struct NWaitForLevelLoad : IMessage {};

struct NNewGame : IMessage {};

/// A save can't be played: it is damaged, or of a level that isn't there. The player stays where he is.
struct NLoadingSaveFailed : IMessage {};

/// The game was written into a slot, or should have been: on a full disk, what happened since the last time is lost.
struct NGameSaved : IMessage {
    bool isLost = false;
};

/// Components that want to be started in stages, and those that don't any more.
struct NLevelChunkBehavioursAdd : IMessage {
    std::vector<IOrvanelBehaviour*> behaviours;
};
struct NLevelChunkBehavioursRemove : IMessage {
    std::vector<IOrvanelBehaviour*> behaviours;
};
