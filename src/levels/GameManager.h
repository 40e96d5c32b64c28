#pragma once

#include "engine/object/SceneObject.h"

/// Starts the game's managers, brings the player into each level, and holds the pause.
class GameManager : public Component {
public:
    /// Whether the game stands still: no level is ready, it is paused, or the camera shows something else. Everything
    /// that plays asks it each frame.
    static bool ShuldBePaused(bool respectCameraPanners = true);

    static bool isPaused();
    static void SetPaused(bool isPaused);

    void OnCreate() override;

private:
    void SpawnPlayer();
    void RemovePlayer();

    Ref<SceneObject> _player;
};
