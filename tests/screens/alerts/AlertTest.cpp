#include "ui/UIWorld.h"

#include "engine/assets/ObjectBuilder.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "screens/alerts/AlertPanel.h"

class AlertTest : public UIWorld {
protected:
    AlertTest()
    {
        Files::SetContent(CONTENT_DIR);
        ObjectBuilder builder("test");
        SceneObject& made = builder.Add(Json::Parse(R"({ "name": "Alert",
            "components": { "StandardButton": {}, "AlertPanel": { "panelType": "Modal",
                "txtTitle": "Title", "txtBody": "Body", "btnConfirm": "Confirm", "txtConfirm": "Confirm",
                "btnCancel": "Cancel", "txtCancel": "Cancel" } },
            "children": [
                { "name": "Title", "components": { "Label": {} } },
                { "name": "Body", "components": { "Label": {} } },
                { "name": "Confirm", "components": { "StandardButton": {}, "Label": {} } },
                { "name": "Cancel", "components": { "StandardButton": {}, "Label": {} } } ] })"),
                                        root);
        builder.Finish();
        made.Awaken();
        alert = made.Get<AlertPanel>();
        alert->Initialise();
        Frames();
    }

    void Raise(AlertTypes type, const std::string& confirm = "")
    {
        alert->TriggerAlert(type, {nullptr, [this] { answer = "yes"; }}, {nullptr, [this] { answer = "no"; }},
                            "", "", confirm);
    }

    /// What the buttons say; "-" for one that isn't there.
    std::string Buttons()
    {
        std::string text;
        for (const char* name : {"Confirm", "Cancel"}) {
            SceneObject* button = alert->object().Find(name);
            text += button->activeSelf() ? button->Get<Label>()->text() : "-";
        }
        return text;
    }

    void Click(const char* name)
    {
        Play(0.5f);
        alert->ToggleButtons(true);
        alert->object().Find(name)->Get<StandardButton>()->InvokeClick();
        Frames(2);
    }

    Ref<AlertPanel> alert;
    std::string answer;
};

TEST_F(AlertTest, HasTheTextsOfItsType)
{
    Raise(AlertTypes::Set_Resolution);
    EXPECT_EQ(Buttons(), "YesBack");
    Raise(AlertTypes::Rebind);
    EXPECT_EQ(Buttons(), "-Back");
    Raise(AlertTypes::Rebind, "Swap");
    EXPECT_EQ(Buttons(), "SwapBack");
    Raise(AlertTypes::Internet_Lost);
    EXPECT_EQ(Buttons(), "Try again-");
}

TEST_F(AlertTest, ImportantOnesAreNotReplaced)
{
    using enum AlertTypes;
    struct Case {
        AlertTypes shown, raised;
        bool isReplaced;
    };
    for (const Case& each : std::initializer_list<Case>{{Quit, Rebind, true},
                                                        {Save_Failure, Quit, false},
                                                        {Save_Failure, Internet_Required, true},
                                                        {Internet_Recommended, Internet_Required, false}}) {
        alert->HideForced();
        Raise(each.shown);
        Raise(each.raised);
        EXPECT_EQ(alert->currentAlertType(), each.isReplaced ? each.raised : each.shown);
    }
}

TEST_F(AlertTest, AnswersOnceAndGoes)
{
    for (auto [button, expected] : {std::pair("Confirm", "yes"), {"Cancel", "no"}}) {
        Raise(AlertTypes::Quit);
        Click(button);
        EXPECT_EQ(answer, expected);
        EXPECT_FALSE(alert->isShowing());
        Play(0.5f);
    }
    answer = "";
    Raise(AlertTypes::Quit);
    Play(0.5f);
    alert->ToggleButtons(true);
    alert->Get<StandardButton>()->InvokeClick(); // beside the alert
    Frames(2);
    EXPECT_FALSE(alert->isShowing());
    EXPECT_EQ(answer, "");
}

TEST_F(AlertTest, ADoubleClickLosesNothing)
{
    Raise(AlertTypes::Overwrite_Save_Slot);
    Click("Confirm");
    EXPECT_EQ(answer, "");
    Click("Confirm");
    EXPECT_EQ(answer, "yes");
}
