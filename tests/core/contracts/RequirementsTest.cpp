/*
 * Compares how empty entries count: in a RequirementsList read from JSON they fail the whole, in a
 * plain vector of references they are passed over.
 */
#include "core/contracts/Requirements.h"

#include "engine/World.h"
#include "engine/object/Describe.h"

using RequirementsTest = World;

struct Condition : Component, IInteractionRequirement {
    bool isSatisfied() const override { return true; }
};

TEST_F(RequirementsTest, EmptyEntriesFailTheStrictListOnly)
{
    Condition& met = SceneObject::Create("Met").Add<Condition>();
    struct Reader : FieldReader {
        void Report(const std::string&) override {}
        // Finds the object under any name, so the empty entry has to be told apart by its text,
        // before anyone looks it up.
        SceneObject* FindObject(const std::string&) override { return object; }
        Object* FindAsset(const std::string&) override { return nullptr; }
        SceneObject* object = nullptr;
    } reader;
    reader.object = &met.object();

    RequirementsList strict;
    // An empty list is satisfied.
    EXPECT_TRUE(strict.IsAllSatisfied());
    Value::Kind<RequirementsList>::Read(Json::Parse(R"({"_rq": ["Met", ""]})"), strict, reader);
    EXPECT_FALSE(strict.IsAllSatisfied());
    EXPECT_TRUE(strict.IsAnySatisfied());

    std::vector<Ref<IInteractionRequirement>> lenient = {&met, nullptr};
    EXPECT_TRUE(IsAllSatisfied(lenient));
    EXPECT_TRUE(HasAny(lenient));
    DestroyNow(&met);
    // The destroyed condition now counts as an empty entry, so nothing is left that could fail.
    EXPECT_TRUE(IsAllSatisfied(lenient));
    EXPECT_FALSE(HasAny(lenient));
    EXPECT_TRUE(IsNoneSatisfied(lenient));
}
