#pragma once

#include "engine/Authored.h"
#include "player/HeroWorld.h"

/// The hero before a terrace, 3 m high, with the game's ivy wall and a rope ladder that hangs.
class TerraceWorld : public HeroWorld {
protected:
    explicit TerraceWorld(float size, const std::map<std::string, std::string>& files = {}) : HeroWorld(files)
    {
        NavigationSurface& land = AddFloor({0, 0, 0}, size, size);
        AddBlock(land.object(), {0, 1.5f, 4.5f}, {14, 3, 4});
        Make(R"({"name": "Ivy Wall", "template": "templates/climbing/Ivy Wall", "position": [-3, 0, 2.4]})")
            .SetParent(&land.object());
        land.Bake();
    }

    SceneObject* ladder = &Make(
        R"({"name": "Rope Ladder", "template": "templates/climbing/Rope Ladder", "position": [3, 3, 2.95],
        "components": {"ClimbSpot": {"requirements": []}}})");
    SceneObject* eye = &Make(
        R"({"name": "Eye", "tag": "MainCamera", "rotation": [15, 0, 0], "components": {"Camera": {}}})");
};
