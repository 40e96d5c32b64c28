/*
 * Runs DeadEnds over small authored scenes, templates, minds and levels, and checks what it
 * reports about content that can never work. Files are handed to Look one by one, then
 * LookAtLevels judges the levels, and the captured log is compared with the expected message. The
 * number of content problems is checked too, so a surplus report fails a test just as a missing
 * one does.
 */
#include "game/DeadEnds.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/run/Log.h"

using DeadEndsTest = World;

TEST_F(DeadEndsTest, WhatCanNeverHappenIsTold)
{
    // The cases come mostly as neighbours that differ in one detail: a collider with and without
    // isTrigger, or a requirement that names Once or Tune. Asking for Tune is told, unless Tune
    // itself has a GuidComponent and a TuneMover, as in the sixth case.
    struct Case {
        const char* objects;
        const char* level; // its map
        const char* report;
    } cases[] = {
        {R"({"name": "A", "components": {"PlayerZone": {}, "BoxCollider": {"isTrigger": true}}})", "", ""},
        {R"({"name": "A", "components": {"PlayerZone": {}, "BoxCollider": {}}})", "",
         "A: PlayerZone never notices anybody: its collider is no trigger"},
        {R"({"name": "A", "components": {"TuneTarget": {}}})", "", "A: TuneTarget never hears music"},
        {R"({"name": "Tune", "components": {"TuneEffect": {}, "BoxCollider": {}}},
            {"name": "Once", "components": {"SavedEffectController": {"trigger": "Tune"}, "GuidComponent": {}}},
            {"name": "A", "components": {"PartialRequirementList": {"requirements": ["Once"]}}})",
         "", ""},
        {R"({"name": "Tune", "components": {"TuneEffect": {}, "BoxCollider": {}}},
            {"name": "Once", "components": {"SavedEffectController": {"trigger": "Tune"}, "GuidComponent": {}}},
            {"name": "A", "components": {"PartialRequirementList": {"requirements": ["Tune"]}}})",
         "", "A: PartialRequirementList asks \"Tune\", which is never complete again after a load; \"Once:"},
        {R"({"name": "Tune", "components": {"TuneEffect": {}, "BoxCollider": {}, "GuidComponent": {},
                                            "TuneMover": {"movingObject": ".", "startPoint": ".", "endPoint": "."}}},
            {"name": "Once", "components": {"SavedEffectController": {"trigger": "Tune"}, "GuidComponent": {}}},
            {"name": "A", "components": {"PartialRequirementList": {"requirements": ["Tune"]}}})",
         "", ""},
        {R"({"name": "A", "template": "Map"})", R"("mapType": "Map", "overrideMapPosition": "Hut")", ""},
        {R"({"name": "A"})", R"("mapType": "Mop")", "One.asset.json, mapType: there is no map \"Mop\""},
        {R"({"name": "A"})", R"("mapType": "Map", "overrideMapPosition": "Hat")",
         "the map has no place \"Hat\""},
        {R"({"name": "Hat", "components": {"MapReferenceLocation": {}}})", R"("mapType": "Map")",
         "Hat: the map \"Map\" has no place that is called so"},
    };
    for (const Case& each : cases) {
        PerRunBase::ResetAll();
        std::string scene =
            R"({"objects": [{"name": "Start", "components": {"Camera": {}, "LevelSpawnPoint": {}}}, )" +
            std::string(each.objects) + "]}";
        // The comma is added only when the case brings fields of its own, because a trailing one
        // would break the JSON.
        std::string level = R"({"type": "SingleLevelSettings", "scene": "One")" +
                            std::string(*each.level ? "," : "") + each.level + "}";
        // The texts are passed as pointers into scene and level, which therefore have to stay
        // alive and unchanged here.
        Author({{"One.scene.json", scene.c_str()},
                {"One.asset.json", level.c_str()},
                {"Map.template.json",
                 R"({"name": "Map", "components": {"MapUI": {"locationMarkerParent": "./Places"}},
                    "children": [{"name": "Places", "children": [{"name": "Hut"}]}]})"},
                {"Calm.mind", "begins: Walks\nWalks:\n    waits there\n    then -> Walks\n"}});
        Log::Capture log;
        DeadEnds deadEnds;
        for (const char* file : {"One.scene.json", "Map.template.json", "Calm.mind"})
            CheckFile(file, [&](const auto& roots) { deadEnds.Look(file, roots); });
        // This follows the loop because a level joins what lies in several files: the message
        // about Hat takes an object of the scene, the map named by the level and the places in the
        // template.
        deadEnds.LookAtLevels();
        // A report may be just a part of the message; the one about Tune breaks off after "Once:".
        EXPECT_TRUE(log.Has(each.report)) << log.text;
        EXPECT_EQ(Log::contentProblems(), *each.report ? 1 : 0) << log.text;
    }
}

TEST_F(DeadEndsTest, AStateThatNothingLeadsToIsTold)
{
    // Walks needs nothing that leads to it, as the mind begins there. Sleeps is led to only by its
    // own transition, which must not count as a way in.
    Author({{"Calm.mind",
             "begins: Walks\nWalks:\n    waits there\nSleeps:\n    waits there\n    then -> Sleeps\n"}});
    Log::Capture log;
    DeadEnds deadEnds;
    CheckFile("Calm.mind", [&](const auto& roots) { deadEnds.Look("Calm.mind", roots); });
    EXPECT_TRUE(log.Has("Calm.mind: nothing leads to \"Sleeps\"")) << log.text;
    EXPECT_EQ(Log::contentProblems(), 1) << log.text;
}
