/*
 * Checks how characters bend the direction they are asked to face before it reaches the part that
 * shows it. AskedDirection takes the place of a real direction controller and records what
 * arrives; a test sends a mark to put the character into a state, then sets speed and direction
 * and compares the record. The mark has to come before the move, since the state decides how the
 * direction is changed. The last test has no such controller and reads the rotation of the body
 * instead.
 */
#include "core/messages/ParkMessages.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "figures/BodyMotion.h"
#include "figures/DirectionControllers.h"
#include "figures/drivers/OrvanelCharacterAnimation.h"

/// Tells what it is asked to show.
struct AskedDirection : BaseCharacterDirectionController {
    void UpdateDirection(Direction) override {}
    // Giving back the last direction keeps the shown side unchanged, so the test sees the request
    // and not a choice made from it.
    Direction GetDirection(Vector3 direction, Vector3, Direction lastDirection) const override
    {
        asked = direction;
        return lastDirection;
    }
    // Mutable because GetDirection is const and still has to write down what it was asked.
    mutable Vector3 asked{0};
};
COMPONENT(AskedDirection).base<BaseCharacterDirectionController>();

class FacingTest : public World {
protected:
    FacingTest() { SceneObject::Create("Camera").Add<Camera>(); }

    static BaseCharacterAnimation& MakeCharacter(const std::string& kind)
    {
        // The kind is pasted in as the component's name, so it must be the name under which that
        // class is registered.
        std::string authored =
            R"({"name": "Actor", "components": {"AskedDirection": {"flipTransform": "Actor"}, ")" + kind +
            R"(": {"directionController": "Actor", "updateMovementSpeed": true}}})";
        return *Make(authored.c_str()).Get<BaseCharacterAnimation>();
    }

    static void Mark(SceneObject& target, const char* name)
    {
        NAnimationEvent message;
        message.target = &target;
        message.eventName = name;
        Messenger::Dispatch(message, &target);
    }
};

TEST_F(FacingTest, EachCharacterTurnsAsItSuitsWhatItDoes)
{
    struct Case {
        const char* kind;
        const char* mark;
        Vector3 asked;
        Vector3 shown; // before it is made as long as one
    };
    // Marks turn a character towards or away from the viewer, who is on the side of -z. While
    // collecting, (1, 0, 1) becomes (1, 0, -2), about 153 degrees clockwise from the view; while
    // cranking it becomes (1, 0, 4), about 14 degrees. Without z he is seen from the side.
    const Case cases[] = {
        {"OrvanelCharacterAnimation", "", {1, 0, 1}, {1, 0, 1}},
        {"OrvanelCharacterAnimation", "JUMP_ENTER", {1, 0, 1}, {1, 0, 0}},
        {"OrvanelCharacterAnimation", "JUMP_ENTER", {0, 0, 1}, {1, 0, 0}},
        {"OrvanelCharacterAnimation", "COLLECT_START", {1, 0, 1}, {1, 0, -2}},
        {"OrvanelCharacterAnimation", "CRANK_START", {1, 0, 1}, {1, 0, 4}},
        {"BatCharacterAnimation", "", {-1, 0, 1}, {-1, 0, -1}},
        {"BatCharacterAnimation", "FLY_ENTER", {-1, 0, 1}, {-1, 0, 3}},
        {"CreepCharacterAnimation", "JUMP_ENTER", {1, 0, 1}, {1, 0, 0}},
        {"CreepCharacterAnimation", "CLIMB_ENTER", {1, 0, 1}, {1, 0, 1}},
        {"CreepCharacterAnimation", "CLIMB_ENTER", {1, 0, -1}, {1, 0, 0}},
        {"PoliceOfficerCharacterAnimation", "SIGN_PLACE_ENTER", {1, 0, 1}, {1, 0, 0}},
        {"PoliceOfficerCharacterAnimation", "SLEEP_ENTER", {0, 0, 0}, {0, 0, -1}},
        {"RumbelowCharacterAnimation", "IDLE_ENTER", {1, 0, 1}, {1, 0, -1}},
        {"TurtleCharacterAnimation", "SUBMERSION_STARTED", {1, 0, 0}, {1, 0, -1}},
    };
    for (const Case& each : cases) {
        BaseCharacterAnimation& actor = MakeCharacter(each.kind);
        Frames();
        Mark(actor.object(), each.mark);
        actor.SetMoveSpeedAndDirection(1, each.asked, false);
        auto& direction = *actor.Get<AskedDirection>();
        // Turns that are small enough are damped: ask until it has arrived.
        for (int i = 0; i < 40; ++i)
            actor.SetMoveSpeedAndDirection(1, each.asked, false);
        // The angle is compared, so the lengths in the table don't matter. Damping may leave him
        // up to five degrees behind, hence the limit slightly above that.
        EXPECT_LT(Math::Angle(direction.asked, each.shown), 5.1f) << each.kind << " " << each.mark;
    }
}

TEST_F(FacingTest, ACreepThatStandsLooksAtTheViewer)
{
    BaseCharacterAnimation& creep = MakeCharacter("CreepCharacterAnimation");
    creep.SetMoveSpeedAndDirection(1, {1, 0, 0}, false);
    EXPECT_NEAR(creep.Get<AskedDirection>()->asked.z, 0, 1e-3f);
    Play(0.2f);
    for (int i = 0; i < 20; ++i)
        creep.SetMoveSpeedAndDirection(0, {1, 0, 0}, false);
    // The wish is still to the right, but at speed 0 the look must go well towards -z, where the
    // viewer is.
    EXPECT_LT(creep.Get<AskedDirection>()->asked.z, -0.6f);
}

TEST_F(FacingTest, ASolidHeroTurnsHisBodyWhileHeStandsAndForgetsItAsHeWalks)
{
    // There is no direction controller here, so the facing shows in the transform of the hero.
    SceneObject& body = Make(R"({"name": "Body", "children": [
        {"name": "Hero", "components": {"TurningBody": {}, "OrvanelCharacterAnimation": {}}}]})");
    auto& hero = *body.GetInChildren<OrvanelCharacterAnimation>();
    Frames();
    Mark(hero.object(), "COLLECT_START");
    hero.SetMoveSpeedAndDirection(0, {0, 0, 1}, false);
    Play(2);
    // Collecting turns him to the viewer although he was asked to look away. DeltaAngle brings the
    // angle, which may be read as 0 to 360, to a signed one, so either way round counts.
    EXPECT_GT(std::abs(Math::DeltaAngle(0, hero.transform().euler().y)), 150);
    hero.SetMoveSpeedAndDirection(1, {0, 0, 1}, false);
    Play(2);
    // Walking along z takes him back to 0. If the turn from collecting stayed, he would walk
    // backwards.
    EXPECT_LT(std::abs(Math::DeltaAngle(0, hero.transform().euler().y)), 5);
}
