#pragma once

#include "engine/object/Scene.h"
#include "engine/run/PerRun.h"

/// A component of which one serves the whole game. `class MusicHall : public
/// SceneSingletonNoTemp<MusicHall>`. The first that is created, or the first active one that somebody asks
/// for, is adopted; others stay inert.
template <class T, class Base = Component>
class SceneSingletonNoTemp : public Base {
public:
    /// None when there is none in the scenes; ask `hasInstance` where that may be.
    static T* instance()
    {
        if (T* known = *_instance)
            return known;
        if (T* found = Scenes::isQuitting() ? nullptr : Scenes::Get<T>())
            Adopt(*found);
        return *_instance;
    }

    /// Never searches and never makes one.
    static bool hasInstance() { return bool(*_instance); }

    /// Runs when the instance is adopted, which may happen twice. Keeps its object over the unloading of
    /// scenes.
    virtual void Initialise() { Scenes::Keep(this->object()); }

    void OnCreate() override
    {
        if (!hasInstance() || *_instance == this)
            Adopt(static_cast<T&>(*this));
    }

    void OnApplicationQuit() override { *_instance = nullptr; }

protected:
    static void Adopt(T& found)
    {
        *_instance = &found;
        found.Initialise();
    }

private:
    static inline PerRun<Ref<T>> _instance;
};

/// The same, made when it is first asked for and no scene has one.
template <class T, class Base = Component>
class SceneSingleton : public SceneSingletonNoTemp<T, Base> {
public:
    /// None only while the program ends.
    static T* instance()
    {
        if (T* found = SceneSingletonNoTemp<T, Base>::instance())
            return found;
        if (Scenes::isQuitting())
            return nullptr;
        SceneObject::Create("Temp Instance of " + Type::Of<T>().name).template Add<T>();
        return SceneSingletonNoTemp<T, Base>::instance();
    }
};
