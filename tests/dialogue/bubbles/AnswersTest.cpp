/*
 * Checks how the answers of a dialogue are laid out and chosen, in a bubble, in a bare list and in
 * a row with a fixed number of buttons. The objects are built from JSON below the UI root and then
 * given the dialogue "Rehearsal" from the game's own content. The tests therefore lean on that
 * dialogue: it needs at least two answers, no more than four, and one long enough for the wider
 * bubble.
 */
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/DialogueOptionList.h"
#include "dialogue/Speakers.h"
#include "dialogue/bubbles/DialogueRows.h"
#include "dialogue/bubbles/DialogueUnit.h"
#include "dialogue/bubbles/SpeechBubbleOptions.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/text/Label.h"
#include "ui/UIWorld.h"

class AnswersTest : public UIWorld {
protected:
    AnswersTest()
    {
        Files::SetContent(CONTENT_DIR);
        dialogue = DialogueMasterSettings::instance()->TryGetDialogue("Rehearsal");
    }

    // References between the parts, such as "Bubble" or "Answers", are given by name, so the
    // builder has to finish before the object awakens and its components use them.
    SceneObject& Build(const char* json) const
    {
        ObjectBuilder builder("test");
        SceneObject& object = builder.Add(Json::Parse(json), root);
        builder.Finish();
        object.Awaken();
        return object;
    }

    DialogueSettings* dialogue; // with answers
};

TEST_F(AnswersTest, ABubbleIsAsWideAsItsLongestAnswerAndTellsWhichWasChosen)
{
    // Two widths are on offer: 300 for up to 20 characters and 700 for up to 500. The expected 700
    // shows that the longest answer, not a short one, picks the width.
    SceneObject& object = Build(R"({"name": "Unit", "template": "templates/dialogue/Speech Bubble",
        "components": {"DialogueUnit": {"speechBubbleOptions": "Bubble"}}, "children": [
        {"name": "Bubble", "components": {"CanvasGroup": {}, "SpeechBubbleOptions": {
            "bubble": "Inner", "bubbleBackground": "Inner", "arrow": "Tail", "arrowImage": "Tail",
            "bubbleSizeData": [{"charactersMax": 20, "bubbleWidth": 300}, {"charactersMax": 500, "bubbleWidth": 700}],
            "options": "Answers", "canvasGroup": "Bubble"}},
        "children": [
            {"name": "Inner", "components": {"RectTransform": {}}, "children": [
                {"name": "Answers", "components": {"RectTransform": {}, "DialogueOptionList": {
                    "btnOptionTemplate": "asset:templates/dialogue/Answer", "optionArrow": "Mark"}},
                 "children": [{"name": "Mark", "components": {"RectTransform": {}}}]}]},
            {"name": "Tail", "components": {"RectTransform": {}}}]}]})");
    auto& bubble = *object.GetInChildren<SpeechBubbleOptions>();
    // No answer has the index -1, so the 1 expected at the end can only come from the event.
    int chosen = -1;
    object.Get<DialogueUnit>()->onDialogueChosen.Add(nullptr,
                                                     [&](DialogueUnit&, int option) { chosen = option; });
    bubble.SetData(*dialogue);
    Play(1);
    EXPECT_EQ(bubble.object().Find("Inner")->Get<RectTransform>()->size().x, 700);
    auto buttons = object.GetAllInChildren<DialogueOptionButton>();
    ASSERT_EQ(buttons.size(), dialogue->options().size());
    EXPECT_FALSE(buttons[0]->isSelected()) << "the mouse has not chosen yet";
    // The second button is clicked, not the first, so that an index stuck at 0 would be noticed.
    buttons[1]->InvokeClick();
    Frames(2);
    EXPECT_EQ(chosen, 1);
}

TEST_F(AnswersTest, AListThatIsItsOwnButtonEnds)
{
    // The list names itself as the template for its buttons, so each copy could contain a list
    // that makes copies again. Reaching the next check at all shows that this stops.
    SceneObject& list = Build(R"({"name": "Answers", "template": "templates/dialogue/Answer", "components": {
        "DialogueOptionList": {"btnOptionTemplate": "Answers", "optionArrow": "Answers"}}})");
    list.Get<DialogueOptionList>()->SetData(*dialogue);
    EXPECT_TRUE(list.Get<DialogueOptionList>()->first());
}

TEST_F(AnswersTest, ARowHidesButtonsWithoutAnAnswer)
{
    SceneObject& row =
        Build(R"({"name": "Row", "components": {"RectTransform": {}, "Dialogue::DialogueOptions": {
            "characterHolder": "Portrait", "characterName": "Name", "btnOptions": ["A", "B", "C", "D"]}},
        "children": [
            {"name": "Portrait", "components": {"RectTransform": {}}}, {"name": "Name", "components": {"Label": {}}},
            {"name": "A", "components": {"Label": {}, "RicherTextfield": {}, "CustomSelectable": {}, "RicherTextButton": {"txtLabel": "A"}}},
            {"name": "B", "components": {"Label": {}, "RicherTextfield": {}, "CustomSelectable": {}, "RicherTextButton": {"txtLabel": "B"}}},
            {"name": "C", "components": {"Label": {}, "RicherTextfield": {}, "CustomSelectable": {}, "RicherTextButton": {"txtLabel": "C"}}},
            {"name": "D", "components": {"Label": {}, "RicherTextfield": {}, "CustomSelectable": {}, "RicherTextButton": {"txtLabel": "D"}}}]})");
    row.Get<Dialogue::DialogueOptions>()->SetData(Speakers::Duck, *dialogue);
    EXPECT_EQ(row.Find("Name")->Get<Label>()->text(), "Duck");
    // The row has four buttons whatever the dialogue offers. The numbers can agree only if the
    // surplus ones are hidden, since the search then passes over them.
    EXPECT_EQ(row.GetAllInChildren<StandardButton>().size(), dialogue->options().size());
}
