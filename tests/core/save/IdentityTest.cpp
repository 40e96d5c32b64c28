/*
 * Feeds small authored scenes and templates to IdentityCheck and reads from the log which objects
 * would lose their saved state, then checks where a GuidAsset takes its guid from. One checker
 * looks at all the files of a case, so it can compare identities between objects. Each case gets a
 * new checker and a new log.
 */
#include "core/save/Guid.h"
#include "core/save/IdentityCheck.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/run/Log.h"

using IdentityTest = World;

TEST_F(IdentityTest, WhatWouldLoseItsStateIsToldOnce)
{
    struct Case {
        const char* objects;
        const char* report; // none when all is well
    } cases[] = {
        {R"({"name": "A", "template": "Gate", "components": {"GuidComponent": {"guid": "a"}}},
            {"name": "B", "template": "Gate", "components": {"GuidComponent": {"guid": "b"}}})", ""},
        {R"({"name": "A", "template": "Gate"})", "One.scene.json, A: has no identity"},
        {R"({"name": "A", "template": "Chest"}, {"name": "B", "template": "Chest"})",
         "One.scene.json, B: has the identity of One.scene.json, A"},
        {R"({"name": "A", "components": {"DisableStateSaveable": {}}})", "A: DisableStateSaveable is never saved"},
        {R"({"name": "A", "components": {"GuidComponent": {"guid": "a"}, "DisableStateSaveable": [{}, {}]}})",
         "A: DisableStateSaveable shares its saved state"},
        {R"({"name": "A", "template": "Nut"}, {"name": "B", "template": "Nut"})", ""},
    };
    // The shared tail of the three templates. Lever's guid is empty even where nothing may be
    // reported, so an empty guid on a template's child is no problem by itself. Gate's own is
    // empty until the scene gives one, Chest's is the same in every copy, and Nut is Spawnable,
    // which excuses it.
    std::string inside = R"("DisableStateSaveable": {}}, "children": [{"name": "Lever", "components": {"GuidComponent": {}, "DisableStateSaveable": {}}}]})";
    for (const Case& each : cases) {
        // Clears what is kept once per run, so that no case is affected by the one before.
        PerRunBase::ResetAll();
        Author({{"Gate.template.json", (R"({"components": {"GuidComponent": {}, )" + inside).c_str()},
                {"Chest.template.json", (R"({"components": {"GuidComponent": {"guid": "chest"}, )" + inside).c_str()},
                {"Nut.template.json", (R"({"components": {"Spawnable": {}, "GuidComponent": {}, )" + inside).c_str()},
                {"One.scene.json", (R"({"objects": [)" + std::string(each.objects) + "]}").c_str()}});
        Log::Capture log;
        IdentityCheck identities;
        for (const std::string& file : Assets::WithEnding(".json"))
            CheckFile(file, [&](const auto& roots) { identities.Look(file, roots); });
        EXPECT_TRUE(log.Has(each.report)) << log.text;
        // One line for a case with a report, none for the others. A problem told twice, or told
        // for Lever as well, fails here.
        EXPECT_EQ(std::count(log.text.begin(), log.text.end(), '\n'), *each.report ? 1 : 0) << log.text;
    }
}

TEST_F(IdentityTest, AFileIsKnownByItsNameUnlessItHasAGuid)
{
    Author({{"Bell.asset.json", R"({"type": "SavedBoolReference"})"},
            {"Gate.asset.json", R"({"type": "SavedBoolReference"})"},
            {"Old Gate.asset.json", R"({"type": "SavedBoolReference", "guid": "a0000000-0000-4000-8000-000000000000"})"}});
    auto* bell = Assets::Load<GuidAsset>("Bell");
    EXPECT_EQ(bell->guid(), "Bell");
    EXPECT_FALSE(AreSame(bell, Assets::Load<GuidAsset>("Gate")));
    // A guid in the file wins over the name, so such an asset can be renamed and still be found in
    // old saves.
    EXPECT_EQ(Assets::Load<GuidAsset>("Old Gate")->guid(), "a0000000-0000-4000-8000-000000000000");
}
