/*
 * Draws red lines and words before a camera and measures the red in a saved picture, once while
 * they should be seen and once after they should be gone.
 */
#include "core/utils/DrawUtils.h"
#include "engine/World.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/render/Texture.h"
#include "engine/window/Screen.h"

class DrawUtilsTest : public World {
protected:
    /// The brightest red of the next frame.
    float Redness() const
    {
        // The order matters: the picture is asked for first, Frames then draws it, and only after
        // that is there a file to read.
        Drawing::SavePicture(folder / "picture.png");
        Frames();
        std::string problem;
        auto picture = Texture::FromPng(Files::Read(folder / "picture.png").value_or(""), problem);
        EXPECT_TRUE(picture) << problem;
        float most = 0;
        for (int x = 0; picture && x < picture->width(); ++x)
            for (int y = 0; y < picture->height(); ++y)
                most = std::max(most, picture->Pixel(x, y).r);
        return most;
    }
};

TEST_F(DrawUtilsTest, LinesAndWordsAreSeenAsLongAsTheyWereToldTo)
{
    Screen::SetSize(200, 100);
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.background = Camera::Background::Color;
    // 0 and 1 are lines with the last argument off and on, 2 is text at a point, 3 is text tied to
    // an object.
    for (int kind = 0; kind < 4; ++kind) {
        SceneObject& thing = SceneObject::Create("Thing");
        thing.transform().SetPosition({0, 0, 5});
        if (kind < 2)
            DrawUtils::DrawLine({-2, 0, 5}, {2, 0.3f, 5}, {1, 0, 0}, 0.1f, kind == 1);
        else if (kind == 2)
            DrawUtils::DrawText({0, 0, 5}, "Here", 0.1f, {1, 0, 0}, 40);
        else
            DrawUtils::DrawText(thing, "Here", 100, {1, 0, 0}, 40);
        EXPECT_GT(Redness(), 0.5f) << kind;
        // Outlasts the 0.1 seconds of the first three kinds. The last was given 100, so it must
        // vanish with its object instead.
        Play(0.2f);
        DestroyNow(&thing);
        Frames();
        EXPECT_LT(Redness(), 0.1f) << kind;
    }
}
