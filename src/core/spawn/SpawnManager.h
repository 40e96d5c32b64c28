#pragma once

#include "core/lifetime/SceneSingleton.h"
#include "core/spawn/Spawnable.h"

/// The templates that can be spawned, by their key.
namespace Spawnables {
/// Finds every template with the label "Spawnables".
void Initialize();
/// None for a key that is unknown or out of use.
Spawnable* GetSpawnableTemplate(const std::string& spawnableID);
/// Out of use, but still in old saves.
bool IsDeprecated(const std::string& spawnableID);
} // namespace Spawnables

/// Makes and removes saved objects, and remembers which of them must not come back.
class SpawnManager : public SceneSingletonNoTemp<SpawnManager> {
public:
    /// An empty identifier becomes a new one. None when the identifier was despawned before. The position is
    /// in the world; `parent` may be none.
    static Spawnable* Spawn(Spawnable* original, Vector3 position, Quaternion rotation,
                            std::string identifier = "", SceneObject* parent = nullptr);
    static Spawnable* Spawn(const std::string& spawnableID, Vector3 position, Quaternion rotation,
                            std::string identifier = "", SceneObject* parent = nullptr);
    /// The same at a place within the parent.
    static Spawnable* SpawnLocal(const std::string& spawnableID, Vector3 localPosition, Quaternion rotation,
                                 std::string identifier, SceneObject* parent);

    /// Keeps an authored object for the next spawn with its identifier, which brings this one in place of a copy of
    /// the template: who refers to it still does. False when another one is kept under that identifier.
    static bool Expect(Spawnable& authored);
    /// The one that waits for that; none when there is none.
    static Spawnable* GetExpected(const std::string& identifier);

    /// One that doesn't exist now is refused the next time that it would appear.
    static void Despawn(const std::string& identifier);
    static void Despawn(Spawnable& spawnable);

    void Initialise() override;

private:
    void OnLoadingLevel();
    void OnSave();
};
