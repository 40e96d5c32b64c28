/*
 * Checks fields that hold one of several kinds of object, chosen by "type" in the content and
 * nested to any depth. A small family of wishes is registered under its base class and used both
 * in a component, which is cloned, and in an asset, which is read with mistakes in it. Asking
 * whether a wish is granted shows from outside whether its nested parts and references came
 * through.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"

// Owned through pointers to this base, so the virtual destructor is needed to destroy the derived
// wishes properly.
struct Wish {
    virtual ~Wish() = default;
    virtual bool isGranted() const = 0;
};

struct Never : Wish {
    bool isGranted() const override { return false; }
};

struct SomeOf : Wish {
    std::vector<std::unique_ptr<Wish>> wishes;
    int least = 1;
    bool isGranted() const override
    {
        int granted = 0;
        // An empty entry, written as null, counts as not granted. With "least" at 0 the wish is
        // granted even with no wishes in it.
        for (const auto& wish : wishes)
            granted += wish && wish->isGranted();
        return granted >= least;
    }
};

struct NearWish : Wish {
    Ref<SceneObject> place;
    // True only while the place exists: the reference turns empty when the object is destroyed.
    bool isGranted() const override { return place; }
};

struct Fairy : Component {
    std::unique_ptr<Wish> wish;
};

struct Tale : Asset {
    std::vector<std::unique_ptr<Wish>> wishes;
};

RECORD(Never).base<Wish>();
RECORD(SomeOf).base<Wish>().field("wishes", &SomeOf::wishes).field("least", &SomeOf::least);
// Content calls this kind "Near", and so does the list of choices in a report. Without a place the
// wish isn't built at all.
RECORD(NearWish).base<Wish>().called("Near").needs("place", &NearWish::place);
COMPONENT(Fairy).field("wish", &Fairy::wish);
ASSET(Tale).field("wishes", &Tale::wishes);

using KindsTest = World;

TEST_F(KindsTest, NestedKindsAreCopiedWithWhatTheyReferTo)
{
    // Two of three must be granted. Near counts while the well stands, null never does, and the
    // inner SomeOf always does as it asks for 0. That makes 2 with the well and 1 without it.
    SceneObject& glade =
        Make(R"({"name": "Glade", "children": [{"name": "Well"}], "components": {"Fairy": {"wish":
        {"type": "SomeOf", "least": 2, "wishes": [
            {"type": "Near", "place": "Well", "note": "by day"}, null, {"type": "SomeOf", "least": 0}]}}}})");
    SceneObject& copy = Clone(glade);
    // Only the original loses its well. The copy's wish must refer to the well that was copied
    // along, or it would fail here too.
    DestroyNow(glade.Find("Well"));
    EXPECT_FALSE(glade.Get<Fairy>()->wish->isGranted());
    EXPECT_TRUE(copy.Get<Fairy>()->wish->isGranted());
    DestroyNow(copy.Find("Well"));
    EXPECT_FALSE(copy.Get<Fairy>()->wish->isGranted());
    EXPECT_EQ(Log::contentProblems(), 0);
}

TEST_F(KindsTest, WhatIsWrongIsFoundAtAnyDepth)
{
    struct Case {
        const char* wish;
        const char* report;
    };
    for (const Case& each : std::initializer_list<Case>{
             {R"({"type": "Often"})", R"(wishes[0]: needs a "type" out of Never, SomeOf, Near)"},
             {R"({"least": 2})", R"(wishes[0]: needs a "type")"},
             {R"("Never")", R"(wishes[0]: needs a "type")"},
             {R"({"type": "SomeOf", "wishes": [{"type": "Never"}, {"type": "SomeOf", "least": "2"}]})",
              "wishes[0].wishes[1].least: needs a whole number"},
             {R"({"type": "SomeOf", "wishes": [{"type": "Never", "often": 2}]})",
              "wishes[0].wishes[0].often: is not known"},
             {R"({"type": "SomeOf", "wishes": [{"type": "Near"}, {"type": "Never"}]})",
              "wishes[0].wishes[0].place: is needed"},
         }) {
        // Each case starts with no problems counted and with nothing loaded, although all of them
        // use the same address.
        PerRunBase::ResetAll();
        std::string tale = std::string(R"({"type": "Tale", "wishes": [)") + each.wish + "]}";
        Author({{"T.asset.json", tale.c_str()}});
        Log::Capture log;
        auto* read = Assets::Load<Tale>("T");
        // A mistake in one wish doesn't cost the whole asset.
        ASSERT_TRUE(read);
        for (const auto& wish : read->wishes)
            EXPECT_TRUE(!wish || !wish->isGranted()); // one without its place isn't there to ask
        EXPECT_TRUE(log.Has(std::string("T.asset.json, ") + each.report)) << log.text;
        // Exactly one report for one mistake: the outer wishes that hold the bad one add none of
        // their own.
        EXPECT_EQ(Log::contentProblems(), 1);
    }
}
