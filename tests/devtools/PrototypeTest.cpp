#include "devtools/prototype/OrvanelRigidbodyCharacterController.h"

#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/input/InputAction.h"
#include "engine/input/InputFeed.h"
#include "engine/physics/RigidBody.h"
#include "engine/run/Time.h"
#include "engine/window/Screen.h"

/// The early way to move the hero, high in the air.
class PrototypeTest : public World {
protected:
    PrototypeTest() { Screen::SetSize(200, 200); }

    static void PointAt(float degrees)
    {
        float angle = glm::radians(degrees);
        InputFeed::PointAt({100 + 80 * std::sin(angle), 100 + 80 * std::cos(angle)});
        InputFeed::Press("<Mouse>/leftButton");
    }

    float heading() const { return Math::SignedAngle(Math::forward, hero.velocity(), Math::up); }

    RigidBody& hero = *Make(R"({"name": "Hero", "components": {
        "RigidBody": {"usesGravity": false},
        "SphereCollider": {},
        "OrvanelRigidbodyCharacterController": {"actions": ["./Run", "./Fall", "./Leap"]}
    }, "children": [
        {"name": "Run", "components": {"Move": {}}},
        {"name": "Fall", "active": false, "components": {"Gravity": {}}},
        {"name": "Leap", "components": {"Jump": {}}}
    ]})")
                           .Get<RigidBody>();
};

TEST_F(PrototypeTest, RunsToItsFullSpeedAndBrakesStraightAhead)
{
    PointAt(90);
    Play(2);
    EXPECT_NEAR(hero.velocity().x, 5, 0.01f);
    InputFeed::Release("<Mouse>/leftButton");
    Play(0.3f);
    EXPECT_NEAR(hero.velocity().x, 2.5f, 0.3f);
    Play(0.4f);
    EXPECT_NEAR(glm::length(hero.velocity()), 0, 0.01f);
}

TEST_F(PrototypeTest, TurnsStepByStepAndOnlyBrakesToTurnBack)
{
    PointAt(0);
    Play(2);
    PointAt(60);
    Frames(2);
    float before = heading();
    Frames();
    EXPECT_NEAR(heading() - before, 15, 0.5f);
    Play(1);
    EXPECT_NEAR(heading(), 60, 0.5f);

    PointAt(-140);
    Play(0.1f);
    EXPECT_NEAR(heading(), 60, 0.5f);
    EXPECT_LT(glm::length(hero.velocity()), 4.8f);
}

TEST_F(PrototypeTest, ATapOfTheButtonLeapsWithoutGravityForHalfASecond)
{
    hero.object().Find("Fall")->SetActive(true);
    Move::GetTime(Curve::Line(0, 0, 1, 1), 7, 0, 1, 0.0001f); // ends, though the curve never gets there
    InputAction jump("Jump", "<Keyboard>/space");
    jump.Enable();
    InputFeed::Press("<Keyboard>/space");
    Frames(2);
    InputFeed::Release("<Keyboard>/space");
    float start = hero.velocity().y;
    EXPECT_NEAR(start, std::sqrt(2 * 9.81f), 0.3f);
    Play(0.4f);
    EXPECT_NEAR(hero.velocity().y, start, 0.01f);
    Play(0.3f);
    EXPECT_LT(hero.velocity().y, start - 1);
}
