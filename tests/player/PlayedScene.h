#pragma once

#include "engine/object/Describe.h"
#include "player/HeroWorld.h"
#include "scripting/Scripted.h"

/// A piece of a level as designers write it, on ground with the hero at some distance.
class PlayedScene : public HeroWorld {
protected:
    PlayedScene(Vector2 ground, Vector3 heroPlace, const std::map<std::string, std::string>& files = {})
        : HeroWorld(files)
    {
        AddFloor({0, 0, 0}, ground.x, ground.y).Bake();
        HeroWorld::Begin(heroPlace);
    }

    void Begin(const char* authored, const Json& saved = {})
    {
        scene = &Make(authored);
        Frames(3); // who walks comes to the ground
        BeginLevel(*scene, saved);
        Frames(3);
    }
    /// The game is left, and goes on later.
    void GoOn(const char* authored)
    {
        Json saved = SavedState(*scene);
        DestroyNow(scene);
        Begin(authored, saved);
    }

    template <class T>
    T& On(const char* object) const
    {
        return *scene->Find(object)->Get<T>();
    }
    Vector3 PlaceOf(const char* object) const { return scene->Find(object)->transform().position(); }
    bool isShown(const char* object) const { return scene->Find(object)->activeInHierarchy(); }

    /// As a designer's event does.
    void Call(const char* object, const char* call, const Json& with = {}) const
    {
        for (Component* each : scene->Find(object)->components())
            if (const auto* known = each->type().FindCall(call))
                known->call(static_cast<Object*>(each), with);
    }

    SceneObject* scene = nullptr;
};
