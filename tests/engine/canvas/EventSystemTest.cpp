/*
 * Checks which object the event system tells of what, and in which order, for selection, presses,
 * drags and moves by direction. Handlers on the objects write lines into one shared list. Told
 * hands the list over and empties it, so an expectation covers just what has happened since the
 * last one. Pointer -1 goes on resting where it was last put, while pointer 0 is gone after its
 * release. Neighbours are also asked for directly, as they follow from the places of the buttons.
 */
#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/controls/Button.h"
#include "engine/run/Time.h"

// Shared by the handlers of different objects, so that the order between them is kept too. It
// outlives a test, which is why the fixture clears it.
static std::vector<std::string> told;

/// Tells of everything that reaches its object.
struct Witness : Component,
                 IPointerEnterHandler,
                 IPointerExitHandler,
                 IPointerDownHandler,
                 IPointerUpHandler,
                 IPointerClickHandler,
                 ISelectHandler,
                 IDeselectHandler,
                 ISubmitHandler {
    void Tell(const char* what) { told.push_back(name() + " " + what); }
    void OnPointerEnter(const PointerEvent&) override { Tell("enter"); }
    void OnPointerExit(const PointerEvent&) override { Tell("exit"); }
    void OnPointerDown(const PointerEvent&) override { Tell("down"); }
    void OnPointerUp(const PointerEvent&) override { Tell("up"); }
    void OnPointerClick(const PointerEvent&) override { Tell("click"); }
    void OnSelect() override { Tell("select"); }
    // The line is written before the nested selection starts, so the lines of that selection come
    // after it.
    void OnDeselect() override
    {
        Tell("deselect");
        if (selectsOnDeselect)
            EventSystem::current()->Select(selectsOnDeselect);
    }
    void OnSubmit() override { Tell("submit"); }

    // While this is null, OnDeselect just writes its line.
    Ref<SceneObject> selectsOnDeselect;
};

// Takes drags and nothing else, so presses and clicks stay with the objects inside it. The delta
// is written as a whole number, its fraction cut off.
struct Puller : Component, IDragHandler {
    void OnBeginDrag(const PointerEvent&) override { told.push_back("begin"); }
    void OnDrag(const PointerEvent& event) override
    {
        told.push_back("drag " + std::to_string(int(event.delta.x)));
    }
    void OnEndDrag(const PointerEvent&) override { told.push_back("end"); }
};

class EventSystemTest : public CanvasWorld {
protected:
    EventSystemTest() { told.clear(); }

    // The image gives the raycaster something to hit, and the witness writes its lines under the
    // given name.
    Witness& Add(const char* name, Rect place)
    {
        SceneObject& object = Box(name, canvas->object(), place);
        object.Add<Image>();
        return object.Add<Witness>();
    }

    // Takes the lines so far and leaves the list empty. A call that ignores the result serves to
    // drop what came before.
    static std::vector<std::string> Told() { return std::exchange(told, {}); }
};

TEST_F(EventSystemTest, SelectionTellsTheOldThenTheNewAndNothingTwice)
{
    Witness& a = Add("A", {0, 0, 10, 10});
    Witness& b = Add("B", {20, 0, 10, 10});
    events->Select(&a.object());
    events->Select(&a.object());
    events->Select(&b.object());
    EXPECT_THAT(Told(), ElementsAre("A select", "A deselect", "B select"));
    events->Submit();
    events->Select(nullptr);
    EXPECT_THAT(Told(), ElementsAre("B submit", "B deselect"));

    // A handler that wants something else has the last word, and everyone hears both ends.
    events->Select(&a.object());
    a.selectsOnDeselect = &a.object();
    // Selecting B makes A's OnDeselect select A again in the middle of the change. The inner call
    // wins: B hears neither a select nor a deselect.
    events->Select(&b.object());
    EXPECT_THAT(Told(), ElementsAre("A select", "A deselect", "A select"));
    EXPECT_EQ(events->selected(), &a.object());

    // A destroyed object must not linger as the selection.
    DestroyNow(&a.object());
    EXPECT_EQ(events->selected(), nullptr);
}

TEST_F(EventSystemTest, AClickNeedsPressAndReleaseOnTheSameObject)
{
    Add("A", {0, 0, 100, 100});
    Add("B", {200, 0, 100, 100});
    Click({50, 50});
    EXPECT_THAT(Told(), ElementsAre("A enter", "A down", "A up", "A click"));
    // The pointer still rests on A after the click, so no second enter comes. The release over B
    // ends the press on A with an up but no click, since B is not what was pressed.
    events->PressPointer(-1, {50, 50});
    events->ReleasePointer(-1, {250, 50});
    EXPECT_THAT(Told(), ElementsAre("A down", "A exit", "B enter", "A up"));

    events->PressPointer(0, {50, 50}); // a finger leaves when it lifts
    // Cancelling ends the press with an up and an exit, and without a click although the pointer
    // is still over A.
    events->CancelPointer(0);
    EXPECT_THAT(Told(), ElementsAre("A enter", "A down", "A up", "A exit"));
}

TEST_F(EventSystemTest, WhatMovesUnderARestingPointerIsEntered)
{
    Witness& a = Add("A", {0, 0, 100, 100});
    events->MovePointer(-1, {250, 50});
    // A now covers x 200 to 300 and so the pointer at 250, which has not moved itself. The frame
    // has to look again at what lies under it.
    a.transform().SetLocalPosition(a.transform().localPosition() + Vector3(200, 0, 0));
    Frames();
    EXPECT_THAT(Told(), ElementsAre("A enter"));
    // Going inactive tells A nothing, yet the pointer no longer counts as being on it, so the
    // return brings a fresh enter.
    a.object().SetActive(false);
    Frames();
    a.object().SetActive(true);
    Frames();
    EXPECT_THAT(Told(), ElementsAre("A enter"));
}

TEST_F(EventSystemTest, ADragTakesOverFromTheButtonInside)
{
    SceneObject& list = Box("List", canvas->object(), {0, 0, 400, 400});
    list.Add<Puller>();
    Witness& a = Add("A", {0, 0, 100, 100});
    a.object().SetParent(&list);
    events->PressPointer(0, {50, 50});
    // A way of 5 is too short to start a drag; at 20 from the press it begins. A then gets its up
    // without a click, and the list around it takes over. The delta is the last step, 70 - 55 =
    // 15, not the whole way.
    events->MovePointer(0, {55, 50});
    events->MovePointer(0, {70, 50});
    events->ReleasePointer(0, {70, 50});
    EXPECT_THAT(Told(), ElementsAre("A enter", "A down", "A up", "begin", "drag 15", "end", "A exit"));
}

TEST_F(EventSystemTest, ControlsAreSelectedByPressAndWorkOnlyWhileUsable)
{
    Button& button = Add("A", {0, 0, 100, 100}).object().Add<Button>();
    int clicks = 0;
    button.onClick.Add(&button, [&] { ++clicks; });
    Told();
    // The press also selects the button, so Submit reaches it: one click from each makes two.
    Click({50, 50});
    events->Submit();
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(events->selected(), &button.object());

    auto& group = canvas->object().Add<CanvasGroup>();
    // The group decides over the state but leaves the button's own flag alone, so interactable
    // stays true while the state is Disabled.
    group.SetInteractable(false);
    EXPECT_TRUE(button.interactable());
    EXPECT_EQ(button.state(), Selectable::State::Disabled);
    Told();
    Click({50, 50});
    EXPECT_EQ(clicks, 2);
    EXPECT_THAT(Told(),
                ElementsAre("A down", "A up", "A click")); // the others on the object hear it all the same
    group.SetInteractable(true);

    button.SetInteractable(false);
    EXPECT_EQ(events->selected(), nullptr);

    events->Select(&button.object());
    // A press that hits nothing leaves nothing selected.
    Click({500, 500}); // beside everything
    EXPECT_EQ(events->selected(), nullptr);
}

TEST_F(EventSystemTest, DirectionsLeadToNeighboursAndRepeat)
{
    // A wide one above two narrow ones.
    Button& wide = Add("Wide", {0, 100, 300, 50}).object().Add<Button>();
    Button& left = Add("Left", {0, 0, 100, 50}).object().Add<Button>();
    Button& right = Add("Right", {200, 0, 100, 50}).object().Add<Button>();
    Button& far = Add("Far", {500, 0, 100, 50}).object().Add<Button>();

    wide.Select();
    // Left and Right have their middles at 50 and 250, both 100 away from Wide's at 150, so either
    // is a good answer to a direction that points mostly down.
    events->SetMove({0.1f, -1});
    EXPECT_THAT((std::array{&left.object(), &right.object()}), testing::Contains(events->selected()));
    // Going back to zero ends the first hold before another direction begins.
    events->SetMove({0, 0});
    left.Select();
    events->SetMove({1, 0});
    EXPECT_EQ(events->selected(), &right.object());
    // Scaled time stands still from here, yet the held direction repeats: not within 0.4 seconds,
    // but by 0.6. The wait therefore runs on unscaled time, and a paused game can still be
    // steered.
    Time::SetScale(0);
    Play(0.4f);
    EXPECT_EQ(events->selected(), &right.object());
    Play(0.2f);
    EXPECT_EQ(events->selected(), &far.object());

    // Explicit links replace the search by place: left leads to Wide although Left lies there, and
    // right leads nowhere although Far does.
    right.SetNavigation({Navigation::Mode::Explicit, &wide, nullptr, nullptr, nullptr});
    EXPECT_EQ(right.FindSelectableOnLeft(), &wide);
    EXPECT_EQ(right.FindSelectableOnRight(), nullptr);
}

TEST_F(EventSystemTest, DirectionsSkipNoRow)
{
    // A small one at the upper left, two arrows at the right, and rows as wide as all of it.
    Button& tab = Add("Tab", {0, 300, 100, 50}).object().Add<Button>();
    Button& left = Add("Left", {500, 200, 50, 50}).object().Add<Button>();
    Button& right = Add("Right", {700, 200, 50, 50}).object().Add<Button>();
    Button& row = Add("Row", {0, 140, 760, 50}).object().Add<Button>();
    Button& last = Add("Last", {0, 80, 760, 50}).object().Add<Button>();

    // Left's top at 250 is nearer to Tab's lower edge at 300 than Row's top at 190, but Left lies
    // 400 to the side. Row is straight below and wins.
    EXPECT_EQ(tab.FindSelectableOnDown(), &row);
    // Row's middle is at x 380, far from Right's at 725, but it reaches under Right, and that is
    // enough.
    EXPECT_EQ(right.FindSelectableOnDown(), &row);
    EXPECT_EQ(row.FindSelectableOnDown(), &last);
    EXPECT_EQ(right.FindSelectableOnLeft(), &left);
    // Nothing lies further right, and the search does not wrap round to the left side.
    EXPECT_EQ(right.FindSelectableOnRight(), nullptr);
}

TEST_F(EventSystemTest, DirectionsStayInsideAGroupThatKeepsThem)
{
    SceneObject& page = Box("Page", canvas->object(), {0, 0, 800, 600});
    SceneObject& question = Box("Question", page, {0, 0, 800, 600});
    SceneObject& answers = Box("Answers", question, {0, 0, 800, 600}); // a group of its own
    for (SceneObject* each : {&page, &question, &answers})
        each->Add<CanvasGroup>();
    Button& behind = Box("Behind", page, {100, 300, 100, 50}).Add<Button>();
    Button& no = Box("No", question, {300, 100, 100, 50}).Add<Button>();
    Button& yes = Box("Yes", answers, {100, 100, 100, 50}).Add<Button>();
    // Groups that do not keep the selection are no bar to the search, however they are nested.
    EXPECT_EQ(yes.FindSelectableOnUp(), &behind);

    // Behind is outside Question and can't be reached from Yes any more, while No is inside it and
    // can. The way in stays open, from Behind down to Yes.
    question.Get<CanvasGroup>()->SetKeepingSelection(true);
    EXPECT_EQ(yes.FindSelectableOnUp(), nullptr);
    EXPECT_EQ(yes.FindSelectableOnRight(), &no);
    EXPECT_EQ(behind.FindSelectableOnDown(), &yes);
    // The inner group now keeps the selection too, so No, which is in Question but not in Answers,
    // is out of reach.
    answers.Get<CanvasGroup>()->SetKeepingSelection(true);
    EXPECT_EQ(yes.FindSelectableOnRight(), nullptr);
}

TEST_F(EventSystemTest, NothingStaysPressedWhenTheWindowLosesFocus)
{
    Button& button = Add("A", {0, 0, 100, 100}).object().Add<Button>();
    events->PressPointer(-1, {50, 50});
    EXPECT_EQ(button.state(), Selectable::State::Pressed);
    // Losing the focus ends the press but not the selection that the press has made.
    events->OnApplicationFocus(false);
    EXPECT_EQ(button.state(), Selectable::State::Selected);
}

TEST_F(EventSystemTest, AHandlerMayEndItAll)
{
    Button& button = Add("A", {0, 0, 100, 100}).object().Add<Button>();
    // The handler destroys the event system and the canvas, and with it the button whose event is
    // being raised, in the middle of the click. Both fixture pointers are dead afterwards, so the
    // checks must do without them.
    button.onClick.Add(&button, [&] {
        DestroyNow(&events->object());
        DestroyNow(&canvas->object());
    });
    Click({50, 50});
    EXPECT_EQ(EventSystem::current(), nullptr);
    Frames(2);
}
