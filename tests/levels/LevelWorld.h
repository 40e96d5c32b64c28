#pragma once

#include "core/levels/LevelSettings.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/ISaveDataContainer.h"
#include "core/save/SaveManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/World.h"
#include "engine/run/Log.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"

/// Stands for the hero: goes where it is told.
struct Wanderer : Component {
    void OnCreate() override
    {
        Messenger::AddPersistentListener<CPlayerLoadPosition, &Wanderer::OnLoad>(this);
        Messenger::AddPersistentListener<CTeleportPlayer, &Wanderer::OnTeleport>(this);
        Messenger::AddPersistentListener<QPlayerPosition, &Wanderer::OnAsk>(this);
    }
    void OnLoad(CPlayerLoadPosition& message) { Walk(message.position); }
    void OnTeleport(CTeleportPlayer& message) { Walk(message.position); }
    void OnAsk(QPlayerPosition& query) { query.safeSavePosition = transform().position(); }
    void Walk(Vector3 position)
    {
        transform().SetPosition(position);
        Messenger::Dispatch(NPlayerPositionChange{.position = position});
    }
};

struct Counting : Saver, IOrvanelBehaviour, ICriticalAwake {
    int count = 0, awakes = 0, criticalAwakes = 0;
    Vector3 loadedAt{0}; // where it was when it got its saved state

    void Save(SaveData& data) override { data.SetInt("count", count); }
    void Load(const SaveData& data) override
    {
        count = data.GetInt("count");
        loadedAt = transform().position();
    }
    Routine ManualAwake() override
    {
        ++awakes;
        co_return;
    }
    void CriticalAwake() override { ++criticalAwakes; }
};

/// A small game: the open world "Valley" of three chunks in a row, and the house "Hut".
class LevelWorld : public World {
protected:
    LevelWorld();

    /// Makes what the scenes that stay would bring.
    static void Begin();
    /// The program ends and is started again.
    static void Restart();

    static void UntilReady()
    {
        for (int i = 0; i < 2000 && !LevelManager::isReady(); ++i)
            Frames();
        ASSERT_TRUE(LevelManager::isReady());
        Frames(5);
    }

    /// Through the first door of the level into the other one.
    static void GoThroughDoor();

    static Counting& Find(const char* name) { return *Scenes::FindObject(name)->Get<Counting>(); }
    static bool IsOpen(const char* scene) { return Scenes::Named(scene) != nullptr; }
};
