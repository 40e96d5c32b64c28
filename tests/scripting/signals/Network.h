#pragma once

#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "scripting/signals/ValueElements.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

/// A trigger network as designers write it, with what a test does to it and hears of it.
class Network : public World {
protected:
    ~Network() override { Scenes::Quit(); }

    void Begin(const std::string& children)
    {
        root = &Make(("{\"name\": \"Network\", \"children\": [" + children + "]}").c_str());
        Frames();
    }

    template <class T = IValueTrigger>
    T& The(const char* child)
    {
        return *root->Find(child)->Get<T>();
    }
    float ValueOf(const char* child) { return The(child).value(); }
    void Set(const char* child, float value)
    {
        The<TriggersRecieversBase>(child).SetValue(value, true, true, true);
    }

    /// Notes the changes of a value; those that aren't live are raised by `snap`.
    std::vector<float>& Hear(const char* child)
    {
        std::vector<float>& heard = *notes.emplace_back(std::make_unique<std::vector<float>>());
        The(child).onValueChanged().Add(root, [&heard](IValueTrigger&, float value, bool isAnimating, bool) {
            heard.push_back(isAnimating ? value : snap + value);
        });
        return heard;
    }

    int& CountPulses(const char* child)
    {
        int& count = *counts.emplace_back(std::make_unique<int>(0));
        The<ITrigger>(child).onTrigger().Add(root, [&count](ITriggerBase&) { ++count; });
        return count;
    }

    static constexpr float snap = 100;

    SceneObject* root = nullptr;
    std::vector<std::unique_ptr<std::vector<float>>> notes;
    std::vector<std::unique_ptr<int>> counts;
};
