#include "engine/World.h"
#include "engine/canvas/controls/Button.h"
#include "engine/canvas/controls/Dropdown.h"
#include "engine/canvas/controls/InputField.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/run/Time.h"
#include "engine/web/LocalServer.h"
#include "levels/screens/UIController.h"
#include "screens/alerts/AlertPanel.h"
#include "screens/feedback/OrvanelUserFeedback.h"
#include "screens/feedback/UserFeedbackPanel.h"
#include "screens/pause/PausePanel.h"
#include "ui/buttons/StandardButton.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

/// The game's own form, opened from the pause menu.
class FeedbackTest : public World {
protected:
    FeedbackTest()
    {
        for (const char* scene : {"Main - Managers", "Main - Interface"}) {
            Scenes::Load(scene);
            while (Scenes::isLoading())
                Frames();
        }
        form = UIController::Find<UserFeedbackPanel>();
        alert = UIController::Find<AlertPanel>();
        UIController::instance()->TriggerPause();
        Play(0.5f);
        EXPECT_FALSE(Scenes::FindObject("To Feedback")) << "the game has no address of its own";
    }

    void Open(const std::string& address)
    {

        const Field* field = Type::Of<UserFeedbackPanel>().FindField("address");
        field->read(static_cast<Object*>(form), address, Value::LoggingReader());
        UIController::Find<PausePanel>()->object().Find("Sheet/Box/To Feedback")->SetActive(true);
        Click("To Feedback");
    }

    static void Click(const char* button)
    {
        Scenes::FindObject(button)->Get<StandardButton>()->InvokeClick();
        Play(0.8f);
    }

    /// A request runs in real time.
    void WaitForAnswer() const
    {
        for (int i = 0; i < 3000 && !alert->isShowing(); ++i, usleep(1000))
            Frames();
        Play(0.5f);
        ASSERT_TRUE(alert->isShowing());
    }

    static InputField& Text(const char* name) { return *Scenes::FindObject(name)->Get<InputField>(); }

    UserFeedbackPanel* form;
    AlertPanel* alert;
};

TEST_F(FeedbackTest, ALetterArrivesWithAllThatWasChosen)
{
    LocalServer makers("HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    Open(makers.url);
    EXPECT_TRUE(Text("Sender").isWriting());
    InputFeed::Type("Pim & Co");
    Frames();
    Text("Email").SetText("pim@mill.example");
    Text("Message").SetText("The kettle sings");
    Scenes::FindObject("Type")->Get<Dropdown>()->SetValue(4);
    Scenes::FindObject("Category")->Get<Dropdown>()->SetValue(3);
    Scenes::FindObject("Is Here")->Get<Toggle>()->SetIsOn(false);
    Click("Send");
    WaitForAnswer();
    for (const char* part : {"name=Pim%20%26%20Co", "email=pim%40mill.example",
                             "message=The%20kettle%20sings.%20", "type=Suggestion", "category=Story"})
        EXPECT_THAT(makers.asked, HasSubstr(part));
    Click("Yes");
    EXPECT_TRUE(UIController::Find<PausePanel>()->isShowing());
    EXPECT_EQ(Time::scale(), 0) << "the game still rests";

    Click("To Feedback"); // knows the sender, and has a new sheet
    EXPECT_EQ(Text("Sender").text(), "Pim & Co");
    EXPECT_EQ(Text("Message").text(), "");
    EXPECT_TRUE(Text("Message").isWriting());
    EXPECT_EQ(Scenes::FindObject("Type")->Get<Dropdown>()->value(), 0);
    EXPECT_TRUE(Scenes::FindObject("Is Here")->Get<Toggle>()->isOn());
}

TEST_F(FeedbackTest, ALetterThatDoesntGetThroughIsKept)
{
    Open("http://127.0.0.1:1/");
    Text("Message").SetText("The kettle sings");
    Click("Send");
    WaitForAnswer();
    Click("Yes"); // once more
    WaitForAnswer();
    Click("No");
    Open("http://127.0.0.1:1/");
    EXPECT_EQ(Text("Message").text(), "The kettle sings");
}

TEST_F(FeedbackTest, IsFilledInWithTheKeyboardAloneAndClosedStepByStep)
{
    Open("http://127.0.0.1:1/");
    auto press = [](std::initializer_list<const char*> keys) {
        for (const char* key : keys) {
            std::string path = "<Keyboard>/" + std::string(key);
            InputFeed::Press(path);
            Frames();
            InputFeed::Release(path);
            Play(0.5f);
        }
    };
    InputFeed::Type("Pimsey");
    press({"i"}); // opens no bag
    press({"enter", "downArrow", "enter", "downArrow", "enter"});
    EXPECT_EQ(Text("Sender").text(), "Pimsey");
    EXPECT_EQ(Scenes::FindObject("Type")->Get<Dropdown>()->value(), 1);
    press({"downArrow", "enter"});
    EXPECT_TRUE(Text("Message").isWriting());
    for (bool isStillOpen : {true, false}) {
        press({"escape"});
        EXPECT_EQ(form->isShowing(), isStillOpen);
    }
    EXPECT_TRUE(UIController::Find<PausePanel>()->isShowing());
}

TEST(OrvanelUserFeedbackTest, SaysWhoReportsWhat)
{
    using Feedback = OrvanelUserFeedback;
    EXPECT_STREQ(Feedback().what(), ". ");
    EXPECT_TRUE(Feedback().IsLocationBased());
    Feedback feedback("It rains", "Pim", "pim@mill.example", Feedback::FeedbackType::Major,
                      Feedback::FeedbackCategory::Other, false);
    EXPECT_EQ(feedback.Message(), "It rains. ");
    EXPECT_EQ(feedback.TypeEmoji(), "\u203C\uFE0F");
    EXPECT_EQ(feedback.CateogryEmoji(), "");
    EXPECT_THAT(feedback.StackTrace(), HasSubstr("{ User Feedback  by pim@mill.example at "));
}
