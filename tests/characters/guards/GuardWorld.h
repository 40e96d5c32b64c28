#pragma once

#include "ai/minds/AIController.h"
#include "characters/guards/ParkGuardNewAI.h"
#include "core/messages/SomePark.h"
#include "engine/Authored.h"
#include "player/HeroWorld.h"
#include "scripting/Scripted.h"

#include <regex>

/// Guards, in a park that reaches to x = 20, and the hero. The test brings the pages of their minds.
class GuardWorld : public HeroWorld {
protected:
    explicit GuardWorld(const std::map<std::string, std::string>& minds) : HeroWorld(minds) {}

    void SetUp() override
    {
        Begin({0, 0, 0});
        AddFloor({0, 0, 0}, 60, 60).Bake();
        hero->Teleport(farAway);
        park = &SceneObject::Create("Park").Add<SomePark>();
        park->border = 20;
    }

    /// At a place in the park, looking forward; with other objects that the parts of his mind may name.
    ParkGuardNewAI& AddGuard(const char* mind, Vector3 place = {0, 0, 0}, const std::string& parts = "{}",
                             const std::string& others = "")
    {
        std::string name = "Guard " + std::to_string(park->guards.size() + 1);
        std::string authored = R"({"name": "Corner", "children": [OTHERS{"name": "NAME", "layer": "Guard", "components": {
            "CapsuleCollider": {"center": [0, 0.75, 0], "radius": 0.3, "height": 1.5},
            "NavigationAgent": {},
            "CharacterMoverNavmesh": {"walkMoveSpeed": 4, "rotationObject": "NAME"},
            "TuneRelay": {},
            "ParkGuardNewAI": {"ai": "NAME/Mind", "mover": "NAME", "fov": "NAME/Eyes", "stateBlob": "NAME/Blob"}},
            "children": [
                {"name": "Eyes", "components": {"FieldOfView": {"viewRadius": 8, "viewAngle": 90,
                    "targetMask": ["Player", "Guard"], "obstacleMask": ["Wall"]}}},
                {"name": "Blob"},
                {"name": "Mind", "template": "minds/MIND", "parts": PARTS}]}]})";
        authored = std::regex_replace(authored, std::regex("NAME"), name);
        authored = std::regex_replace(authored, std::regex("MIND"), mind);
        authored = std::regex_replace(authored, std::regex("PARTS"), parts);
        authored = std::regex_replace(authored, std::regex("OTHERS"), others);
        SceneObject& corner = Make(authored.c_str());
        corner.SetParent(&park->object());
        SceneObject& object = *corner.Find(name);
        object.transform().SetPosition(place);
        Frames(3); // it comes to the ground
        BeginLevel(object);
        return *object.Get<ParkGuardNewAI>();
    }

    /// What it is about.
    static std::string State(const ParkGuardNewAI& guard)
    {
        const AIState* state = guard.ai()->curentState();
        return state ? state->object().name() : "nothing";
    }

    static float Heading(const ParkGuardNewAI& guard) { return Math::ToEuler(guard.mover()->rotation()).y; }

    static void AddWall(Vector3 place, Vector3 size)
    {
        SceneObject& wall = SceneObject::Create("Wall");
        wall.SetLayer(Layers::Named("Wall"));
        wall.transform().SetPosition(place);
        wall.Add<BoxCollider>().SetSize(size);
    }

    static constexpr Vector3 farAway{-25, 0, -25};
    SomePark* park = nullptr;
};
