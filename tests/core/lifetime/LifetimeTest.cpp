/*
 * Checks the ways to reach a component or asset without holding a pointer to it: by one instance
 * per class, a registry keyed by object, or an address among the assets. It also checks calls
 * delayed by RoutineHelper. Each small struct derives from a template made for itself alone.
 * Frames steps the world where an answer comes later, and DestroyNow shows at once whether a
 * lookup has let go of what is gone.
 */
#include "core/lifetime/DisableNotifier.h"
#include "core/lifetime/RoutineHelper.h"
#include "core/lifetime/SceneSingleton.h"
#include "core/lifetime/SettingsAssetSingleton.h"
#include "core/lifetime/StringReferenceField.h"
#include "engine/World.h"
#include "engine/object/Describe.h"

#include <thread>

using LifetimeTest = World;

struct Hall : SceneSingleton<Hall> {
    int initialised = 0;
    void Initialise() override
    {
        SceneSingleton::Initialise();
        // Counts the runs, so that a second Hall can show it was not initialised on being added.
        ++initialised;
    }
};

struct Stage : SceneSingletonNoTemp<Stage> {};
struct Tagged : RegistryComponent<Tagged> {};

struct HallSettings : SettingsAssetSingleton<HallSettings> {
    static constexpr const char* assetPath = "Assets/Hall Settings.asset";
    int seats = 0;
};
ASSET(HallSettings).field("seats", &HallSettings::seats);

TEST_F(LifetimeTest, SingletonsAreMadeOnceAndSurviveScenes)
{
    EXPECT_FALSE(Hall::hasInstance());
    Hall* hall = Hall::instance();
    EXPECT_EQ(hall->name(), "Temp Instance of Hall");
    // The two frames let the unloading take effect; the same pointer afterwards shows that the
    // made instance does not go with the scene.
    Scenes::Unload(&Scenes::active());
    Frames(2);
    EXPECT_EQ(Hall::instance(), hall);

    // The first Hall still holds the place. Only once it is destroyed does instance() turn to this
    // one.
    Hall& second = SceneObject::Create("Second").Add<Hall>();
    EXPECT_EQ(second.initialised, 0);
    DestroyNow(hall);
    EXPECT_EQ(Hall::instance(), &second);

    // Unlike Hall, nothing is made on demand here: null until a scene object carries a Stage.
    EXPECT_EQ(Stage::instance(), nullptr);
    Stage& stage = SceneObject::Create("Stage").Add<Stage>();
    EXPECT_EQ(Stage::instance(), &stage);
}

TEST_F(LifetimeTest, RegistriesFollowTheEnabledComponent)
{
    SceneObject& object = SceneObject::Create("O");
    SceneObject& hand = SceneObject::Create("Hand");
    Tagged& tagged = object.Add<Tagged>();
    // A second key for the same component. Switching the object off drops the entry under its own
    // object but leaves this one, which lasts until the component is destroyed.
    Tagged::Register(&hand, &tagged);
    EXPECT_EQ(Tagged::FetchComponent(&object), &tagged);
    EXPECT_EQ(Tagged::FetchComponent(&hand), &tagged);
    object.SetActive(false);
    EXPECT_FALSE(Tagged::HasComponent(&object));
    EXPECT_TRUE(Tagged::HasComponent(&hand));
    DestroyNow(&object);
    EXPECT_FALSE(Tagged::HasComponent(&hand));
    EXPECT_TRUE(Tagged::GetAll().empty());
}

TEST_F(LifetimeTest, WhoIsSwitchedOffCanTell)
{
    SceneObject& object = SceneObject::Create("O");
    int told = 0;
    object.Add<DisableNotifier>().OnDisabled.Add(&object, [&](DisableNotifier& each) {
        // Adds one only if the registry has already dropped the component, so the order is checked
        // too: unregister first, then tell.
        told += &each.object() == &object && !DisableNotifier::HasComponent(&object);
    });
    object.SetActive(false);
    // The object is already off, so destroying it must not tell a second time.
    DestroyNow(&object);
    EXPECT_EQ(told, 1);
}

TEST_F(LifetimeTest, SettingsLoadFromTheirAddress)
{
    Author({{"Assets/Hall Settings.asset.json", R"({"type": "HallSettings", "seats": 12})"}});
    ASSERT_TRUE(HallSettings::instance());
    EXPECT_EQ(HallSettings::instance()->seats, 12);
    EXPECT_TRUE(HallSettings::instance()->hasInitialized());
}

TEST_F(LifetimeTest, DelayedCallsFromOtherThreadsStartOneAFrame)
{
    std::vector<int> order;
    RoutineHelper::WaitForSeconds(0, [&] { order.push_back(0); });
    Frames(3);
    EXPECT_EQ(order.size(), 1u);
    // All three requests are waiting before the next frame begins. If one starts in each frame and
    // is called in the frame after, two frames add only the 1, and two more add 2 and 3.
    std::thread([&] {
        for (int i = 1; i <= 3; ++i)
            RoutineHelper::WaitForSeconds(0, [&order, i] { order.push_back(i); });
    }).join();
    Frames(2);
    EXPECT_EQ(order.size(), 2u);
    Frames(2);
    EXPECT_EQ(order, (std::vector{0, 1, 2, 3}));
}

TEST_F(LifetimeTest, WhatIsNamedByItsAddressLoadsWhenItIsAskedFor)
{
    Author({{"halls/Old Hall.asset.json", R"({"type": "HallSettings", "seats": 3})"},
            {"scenes/Hall.scene.json", R"({"objects": []})"}});
    StringReferenceField<HallSettings> hall;
    int answers = 0;
    HallSettings* loaded = nullptr;
    auto answer = [&](HallSettings* each) {
        ++answers;
        loaded = each;
    };
    hall.isInResources = true; // but it names nothing
    // With no address there is nothing to wait for: the answer is null and comes within the call,
    // before any frame.
    hall.LoadFromResourcesAsync({nullptr, answer});
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(loaded, nullptr);

    // The address is read as authored data would be, without the ".asset.json" ending.
    Value::Kind<decltype(hall)>::Read("halls/Old Hall", hall, Value::LoggingReader());
    hall.LoadFromResourcesAsync({nullptr, answer});
    Frames(2);
    ASSERT_EQ(answers, 2);
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->seats, 3);
    EXPECT_EQ(hall.value(), loaded);

    StringReferenceScene scene;
    Value::Kind<StringReferenceScene>::Read("scenes/Hall", scene, Value::LoggingReader());
    // The name is the last part of the address; value() stays null although the scene's file
    // exists.
    EXPECT_EQ(scene.SceneName(), "Hall");
    EXPECT_EQ(scene.value(), nullptr);
}
