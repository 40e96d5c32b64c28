#include "core/authoring/HierarchyCustomiser.h"
#include "core/authoring/TodoListComponent.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/object/FieldAttributes.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/run/Log.h"

using AuthoringTest = World;

TEST_F(AuthoringTest, TasksAndLooksStandInScenes)
{
    Files::SetContent(CONTENT_DIR);
    SceneObject& bell = Make(Example("scenes.md", "Old Bell").c_str());
    const TodoTask& task = bell.Get<TodoListComponent>()->tasks().at(0);
    EXPECT_EQ(int(task.department), 5);
    EXPECT_TRUE(task.HasStatus(2));
    EXPECT_FALSE(task.HasStatus(5));
    EXPECT_EQ(bell.Get<HierarchyCustomiser>()->textStyle(), FontStyle::Bold);
    EXPECT_FALSE(Make(R"({"name": "Guide", "components": {"DeactivateInPlayMode": {}}})").activeSelf());
}

TEST_F(AuthoringTest, PresetsThatCanBeChosen)
{
    Author({{"settings/Hierarchy Presets.asset.json", R"({"type": "HierarchyCustomiserPresets", "presets": [
        {"presetID": "B", "activeState": {"textStyle": "Italic"}}, {"presetID": "A"}, {"presetID": "A"}, {}]})"}});
    EXPECT_EQ(HierarchyCustomiserPresets::presetIDs(), (std::vector<std::string>{"None", "A", "B"}));
    auto& presets = *HierarchyCustomiserPresets::instance();
    EXPECT_FALSE(presets.GetPresetData("A")->isShowingPresetIdWarning);
    EXPECT_EQ(presets.GetPresetData("")->GetPresetVariableColour(), (Color{1, 0.5f, 0.5f, 1}));

    HierarchyCustomiser look;
    look.SetData("Unknown");
    EXPECT_EQ(look.presetID, "None");
    look.SetData("B");
    look.presetID = "Unknown";
    look.OnPresetIdChanged();
    EXPECT_EQ(look.textStyle(), FontStyle::Italic);
}

TEST_F(AuthoringTest, AFigureBecomesOneMesh)
{
    SceneObject& figure = Make(
        R"({"name": "Figure", "position": [5, 0, 0], "components": {"BakeIntoStaticMesh": {"rigToRemove": "./Rig"}},
        "children": [{"name": "Rig", "position": [0, 2, 0], "components": {"MeshRenderer": {"mesh": "meshes/Box"}},
                      "children": [{"name": "Hat", "position": [0, 1, 0], "components": {"MeshRenderer": {"mesh": "meshes/Box"}}}]}]})");
    const Type& type = *Type::Named("BakeIntoStaticMesh");
    Component* baker = nullptr;
    for (Component* each : figure.components())
        if (&each->type() == &type)
            baker = each;
    type.FindCall("Bake")->call(static_cast<Object*>(baker), Json());
    EXPECT_TRUE(figure.children().empty());
    Bounds bounds = figure.Get<MeshRenderer>()->mesh->bounds();
    EXPECT_NEAR(bounds.center.y, 2.5f, 1e-4f);
    EXPECT_NEAR(bounds.center.x, 0, 1e-4f);
}

struct Signboard : Component {
    bool isWide = true;
    bool isHigh = false;
    int words = 0;
    int lamps = 0;
};
COMPONENT(Signboard)
    .field("isWide", &Signboard::isWide)
    .field("isHigh", &Signboard::isHigh)
    .field("words", &Signboard::words)
    .showIf("isWide")
    .field("lamps", &Signboard::lamps)
    .hideIf("isHigh");

TEST_F(AuthoringTest, AFieldThatDoesNotCountIsReported)
{
    FieldReader::isChecking() = true;
    Log::Capture log;
    Make(R"({"components": {"Signboard": {"words": 3, "lamps": 1}}})");
    EXPECT_EQ(log.text, "");
    Make(R"({"components": {"Signboard": {"isWide": false, "words": 3}}})");
    EXPECT_NE(log.text.find("Signboard.words: only counts with isWide"), std::string::npos) << log.text;
    Make(R"({"components": {"Signboard": {"lamps": 1, "isHigh": true}}})");
    EXPECT_NE(log.text.find("Signboard.lamps: doesn't count with isHigh"), std::string::npos) << log.text;
}

TEST_F(AuthoringTest, WhatIsSaidOfFields)
{
    const Type& type = Type::Of<Signboard>();
    Object* sign = &SceneObject::Create("Sign").Add<Signboard>();
    EXPECT_TRUE(ShowIfAttribute::Validate(type, sign, {"isWide", "isAnywhere"}));
    EXPECT_FALSE(ShowIfAttribute::Validate(type, sign, {"isWide", "isHigh"}));
    EXPECT_TRUE(HideIfAttribute::Validate(type, sign, {"isHigh"}));
    EXPECT_EQ(TableEditAttribute(type, "door.hinge.size").FieldNames,
              (std::vector<std::string>{"door", "hinge", "size"}));
    ColoredFoldoutGroupAttribute foldout("Look/Colours", 0.2f, 0.5f, 0, 1);
    foldout.CombineValuesWith({"Look/Colours", 0.4f, 0.1f, 0, 1});
    EXPECT_EQ((Color{foldout.r, foldout.g, foldout.b, foldout.a}), (Color{0.4f, 0.5f, 0, 1}));
    foldout.CombineValuesWith({"Look/Colours", "tint"});
    EXPECT_EQ(foldout.GetColor, "");
    ColoredBoxGroupAttribute box("Look/Colours");
    box.CombineValuesWith({"Look/Colours", "tint"});
    EXPECT_EQ(box.GetColor, "tint");
}
