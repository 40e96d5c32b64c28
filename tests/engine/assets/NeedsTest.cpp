/*
 * Checks what happens to components whose needed parts are missing. Crane needs Claw and Claw
 * needs Rope, and both reach through these references in OnCreate without looking, so neither may
 * be created with a gap. The tests leave out one part at a time, in a scene, in a placed template
 * and in a clone made by code, and count the reports as well as the survivors.
 */
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"

struct Rope : Component {};

struct Knot {
    Ref<Rope> rope;
};

struct Claw : Component {
    Ref<Rope> rope;
    std::vector<Knot> knots;
    std::vector<Ref<SceneObject>> holds;
    // Follows both references unchecked, which holds only because they are registered as needed.
    // The new name also leaves a trace that a test can search for.
    void OnCreate() override { rope->object().SetName("held by " + holds[0]->name()); }
};

struct Crane : Component {
    Ref<Claw> claw;
    // Goes through the claw to its rope, so a crane without a complete claw must not get this far
    // either.
    void OnCreate() override { claw->rope->object().SetActive(true); }
};

COMPONENT(Rope);
RECORD(Knot).needs("rope", &Knot::rope);
// The list of knots may be missing, but each knot in it needs its rope. For the needed list
// "holds", being empty counts as missing.
COMPONENT(Claw).field("knots", &Claw::knots).needs("rope", &Claw::rope).needs("holds", &Claw::holds);
COMPONENT(Crane).needs("claw", &Crane::claw);

class NeedsTest : public World {
protected:
    // The rope is left open on purpose. "Crane" in "holds" means the template's root, whatever
    // name it gets when placed.
    static constexpr const char* crane =
        R"({"name": "Crane", "components": {"Crane": {"claw": "Claw"}}, "children": [
        {"name": "Claw", "components": {"Claw": {"rope": null, "holds": ["Crane"]}}}]})";
};

TEST_F(NeedsTest, WhatLacksAPartIsReportedOnceAndNeverComesToLifeNorDoesWhatNeedsIt)
{
    struct Case {
        const char* claw;
        const char* report;
    };
    // The same need fails by being absent, null, misspelt, an empty list, an empty entry and a gap
    // inside a list of records. Each report names the exact place, down to the index in
    // "knots[1].rope".
    for (const Case& each : std::initializer_list<Case>{
             {R"({"holds": ["Claw"]})", "Claw, Claw.rope: is needed"},
             {R"({"holds": ["Claw"], "rope": null})", "Claw, Claw.rope: is needed"},
             {R"({"holds": ["Claw"], "rope": "Rpoe"})", "Claw, Claw.rope: refers to \"Rpoe\""},
             {R"({"holds": [], "rope": "Rope"})", "Claw, Claw.holds: is needed"},
             {R"({"holds": [""], "rope": "Rope"})", "Claw, Claw.holds: is needed"},
             {R"({"holds": ["Claw"], "rope": "Rope", "knots": [{"rope": "Rope"}, {}]})",
              "Claw, Claw.knots[1].rope: is needed"},
         }) {
        PerRunBase::ResetAll();
        std::string scene =
            std::string(R"({"objects": [{"name": "Crane", "components": {"Crane": {"claw": "Claw"}}},
            {"name": "Rope", "components": {"Rope": {}}}, {"name": "Claw", "components": {"Claw": )") +
            each.claw + "}}]}";
        Author({{"S.scene.json", scene.c_str()}});
        Log::Capture log;
        Scenes::Load("S");
        Frames(3);
        EXPECT_TRUE(log.Has(std::string("S.scene.json, ") + each.report)) << log.text;
        // Claw and Crane both fall away, but only the cause is reported. The rope needs nothing
        // and stays.
        EXPECT_EQ(Log::contentProblems(), 1) << log.text;
        EXPECT_TRUE(Scenes::Get<Rope>());
        EXPECT_FALSE(Scenes::Get<Claw>());
        EXPECT_FALSE(Scenes::Get<Crane>());
    }
}

TEST_F(NeedsTest, ATemplateCanLeaveAPartToThoseWhoPlaceIt)
{
    // Whole fills the rope through its parts and Bare doesn't. Reading the template reports
    // nothing; the gap counts only where the template is placed, under the path "Bare/Claw".
    Author({{"Crane.template.json", crane}, {"S.scene.json", R"({"objects": [
        {"name": "Rope", "components": {"Rope": {}}},
        {"name": "Whole", "template": "Crane", "parts": {"Claw": {"components": {"Claw": {"rope": "Rope"}}}}},
        {"name": "Bare", "template": "Crane"}]})"}});
    Log::Capture log;
    Scenes::Load("S");
    Frames(3);
    EXPECT_TRUE(Scenes::FindObject("Whole")->Get<Crane>());
    // The claw was created and has renamed its rope. The name shows that "Crane" led to the placed
    // root, called Whole.
    EXPECT_TRUE(Scenes::FindObject("held by Whole"));
    EXPECT_FALSE(Scenes::FindObject("Bare")->Get<Crane>());
    EXPECT_TRUE(log.Has("S.scene.json, Bare/Claw, Claw.rope: is needed"));
    EXPECT_EQ(Log::contentProblems(), 1) << log.text;

    // A clone made by code is a placement like any other, so it loses its crane and adds the
    // second problem.
    EXPECT_FALSE(Clone(*Assets::Load<SceneObject>("Crane")).Get<Crane>()); // by code that doesn't fill it
    EXPECT_EQ(Log::contentProblems(), 2) << log.text;
}
