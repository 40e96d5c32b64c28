#include "engine/object/Describe.h"
#include "engine/object/Scene.h"

/// The whole game as players have it, with its object beside it.
struct MakersGame : Component {
    void OnStart() override
    {
        Scenes::Keep(object());
        Scenes::Load("Main - Splash");
    }
};

COMPONENT(MakersGame);
