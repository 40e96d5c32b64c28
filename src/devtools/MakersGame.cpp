#include "core/lifetime/LoadManager.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"

/// The whole game as players have it, with its object beside it.
struct MakersGame : Component {
    void OnStart() override
    {
        Scenes::Keep(object());
        LoadManager::LoadStandaloneScene("Main - Splash");
    }
};

COMPONENT(MakersGame);
