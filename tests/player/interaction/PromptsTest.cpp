/*
 * Drives the interact button through highlights on lamps and a static hold duration, and reads the
 * outcome from the button's scale, place and ring. The fixture builds the prompt, the tests make
 * their own lamps, and Play lets time pass before animated values are read. The last test checks
 * instead how a relay switches material values.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/canvas/Image.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "player/interaction/ButtonPrompt.h"
#include "player/interaction/Highlights.h"

/// The interact button, and a lamp that it floats over.
class PromptsTest : public World {
protected:
    PromptsTest()
    {
        lens.fieldOfView = 38;
        SceneObject& prompt =
            Make(R"({"name": "Prompt", "components": {"ButtonPrompt": {"countdown": "Prompt/Ring"}},
            "children": [{"name": "Ring", "components": {"Image": {}}}]})");
        button = &prompt;
        ring = prompt.Find("Ring")->Get<Image>();
    }

    static Highlight& MakeLamp(float x)
    {
        SceneObject& lamp = Make(R"({"name": "Lamp", "components": {"InteractionPromptPosition": {}}})");
        lamp.transform().SetPosition({x, 0, 0});
        return *lamp.Get<Highlight>();
    }

    // Member initialisers run before the constructor's body, so the camera exists by the time the
    // prompt is made.
    Camera& lens = SceneObject::Create("Camera").Add<Camera>();
    SceneObject* button = nullptr;
    Image* ring = nullptr;
};

TEST_F(PromptsTest, TheButtonGoesWithTheChosenOne)
{
    Highlight &first = MakeLamp(1), &second = MakeLamp(2);
    EXPECT_FALSE(button->activeSelf());
    first.SetHighlight(true);
    Play(0.5f);
    EXPECT_FLOAT_EQ(button->transform().localScale().x, 1.4f);
    first.SetHighlight(false);
    Play(0.1f);
    // The old shrinking must not hide the button once the second lamp has taken it over.
    second.SetHighlight(true); // while it still shrinks
    Play(0.5f);
    EXPECT_TRUE(button->activeSelf());
    EXPECT_FLOAT_EQ(button->transform().localScale().x, 1.4f);
    EXPECT_FLOAT_EQ(button->transform().position().x, 2);
    first.SetHighlight(false); // not its own any more
    Play(0.5f);
    EXPECT_TRUE(button->activeSelf());
    // Nothing switches this highlight off first, so losing the lamp must itself put the button
    // away.
    DestroyNow(&second.object());
    Play(0.5f);
    EXPECT_FALSE(button->activeSelf());
}

TEST_F(PromptsTest, TheRingFillsWhileTheButtonIsHeld)
{
    Highlight& lamp = MakeLamp(0);
    lamp.SetHighlight(true);
    ButtonPrompt::SetDuration(-1);
    Play(0.5f);
    EXPECT_FLOAT_EQ(ring->fillAmount(), 0);
    ButtonPrompt::SetDuration(2);
    // One second of a two-second hold gives 1 / 2 = 0.5.
    Play(1);
    EXPECT_NEAR(ring->fillAmount(), 0.5f, 0.02f);
    ButtonPrompt::SetDuration(-1);
    Play(0.3f);
    EXPECT_FLOAT_EQ(ring->fillAmount(), 0);
}

TEST_F(PromptsTest, SurfacesChangeTheValuesThatTheyHave)
{
    SceneObject& lamp = Make(R"({"name": "Lamp",
        "components": {"MeshRenderer": {}, "MaterialHighlight": {"renderer": "Lamp",
            "floatProperties": [{"name": "_Glow", "onValue": 2}, {"name": "_Other", "onValue": 2}]}},
        "children": [{"name": "Switch", "components": {"HighlightRellay": {"target": "Lamp"}}}]})");
    auto& relay =
        *lamp.Find("Switch")->Get<Highlight>(); // it is below its target, and doesn't go round in a circle
    Material& look = lamp.Get<Renderer>()->OwnMaterial();
    // _Glow is there beforehand and _Other is not, so the highlight must change the one without
    // adding the other.
    look.values.SetFloat("_Glow", 1);
    relay.SetHighlight(true);
    EXPECT_FLOAT_EQ(look.values.Float("_Glow"), 2);
    EXPECT_FALSE(look.values.Has("_Other"));
    relay.SetHighlight(false);
    // With no off value authored the result is 0, not the 1 from before the highlight.
    EXPECT_FLOAT_EQ(look.values.Float("_Glow"), 0);
}
