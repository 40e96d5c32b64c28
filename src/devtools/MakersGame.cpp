#include "engine/object/Describe.h"
#include "engine/object/Scene.h"

/// The whole game as players have it, with its object beside it.
struct MakersGame : Component {
    void OnStart() override
    {
        Scene* own = Scenes::Named("Makers");
        Scenes::Keep(object());
        Scenes::Unload(own); // the splash has to be the scene that goes
        Scenes::Load("Main - Splash");
    }
};

COMPONENT(MakersGame);
