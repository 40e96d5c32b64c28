#include "devtools/TextTemplateShotter.h"

#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/render/Texture.h"
#include "engine/run/Log.h"

class TextTemplateShotterTest : public World {
protected:
    SceneObject& studio = Make(R"({"name": "Studio", "children": [
        {"name": "Wall", "position": [0, 0, 5], "components": {"Canvas": {"mode": "World"}}},
        {"name": "Eye", "components": {"Camera": {}}},
        {"name": "Sign", "active": false, "components": {
            "RectTransform": {"sizeDelta": [1, 1]}, "Image": {"color": [1, 0, 0, 1]}}}
    ], "components": {"TextTemplateShotter": {"templates": ["./Sign"], "canvas": "./Wall", "cam": "./Eye"}}})");
    TextTemplateShotter& shotter = *studio.Get<TextTemplateShotter>();
};

TEST_F(TextTemplateShotterTest, CutsATemplateOutOfItsBackground)
{
    Frames();
    Log::Capture log;
    shotter.DoSnapshots();
    EXPECT_TRUE(log.Has("no folder is set for it"));

    Type::Of<TextTemplateShotter>().FindField("path")->read(&static_cast<Object&>(shotter),
                                                            Json(folder.string()), Value::LoggingReader());
    std::string problem;
    shotter.DoSnapshots();
    auto picture = Texture::FromPng(Files::Read(folder / "Sign - templateShot.png").value_or(""), problem);
    ASSERT_TRUE(picture) << problem;
    EXPECT_EQ(picture->size(), Vector2(256));
    EXPECT_EQ(picture->Pixel(128, 128).a, 1);
    EXPECT_GT(picture->Pixel(128, 128).r, 0.9f);
    EXPECT_EQ(picture->Pixel(10, 10).a, 0);
}

TEST_F(TextTemplateShotterTest, NamesNeverLeaveTheFolder)
{
    const char* names[][2] = {
        {"Sign", "Sign"}, {"a//b", "a_b"}, {"..", "_"}, {"../../x", ".._.._x"}, {"end/..", "end_"}};
    for (auto [name, safe] : names)
        EXPECT_EQ(TextTemplateShotter::SanitizeFilename(name), safe);
}
