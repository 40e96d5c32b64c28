#pragma once

#include "dialogue/DialogueSettings.h"
#include "dialogue/bubbles/BubblePlacement.h"
#include "engine/event/Event.h"
#include "engine/object/Component.h"

class CanvasGroup;
class Image;
class Label;
class RectFitWithinView;
class RectTransform;
class RicherTextfield;
class Sprite;

/// A text of that many characters or less gets a paper of that width.
struct BubbleSizeData {
    int charactersMax = 0;
    float bubbleWidth = 0;
};

/// Paper with a text on it, and an arrow that points at whoever says it. The paper is as high as its layout makes it.
class SpeechBubbleBase : public Component {
public:
    /// On which side of a speaker on the screen the arrow points.
    enum class ForceArrowPointSide { None, Left, Right };

    /// Gives it the width for a new text, and its resting shape.
    void SetData(int numCharacters);
    /// Puts it over a speaker, in the space of its parent. See BubblePlacement.h; `panelRect` is where it has to stay.
    void SetPosition(ForceArrowPointSide forceArrowSide, Vector3 localPosition,
                     Vector3 localPositionWithHeight, float offsetY, Rect panelRect,
                     Vector2 maxDialogueDistance);

    float bgHeight() const;

    void OnCreate() override;

protected:
    friend struct Description<SpeechBubbleBase>;

    Ref<RectTransform> _bubble;
    Ref<RectTransform> _bubbleBackground;
    Ref<RectTransform> _arrow;
    Ref<RectTransform> _arrowImage;

private:
    float WidthFor(int numCharacters) const;

    std::vector<BubbleSizeData> _bubbleSizeData; // the narrowest first
    float _arrowOffsetCorner = 75;
    float _bubbleOffsetY = -1; // these two are taken from the layout unless set
    float _arrowOffsetY = -1;
    float _arrowImageOrgRotZ = 0;
    Ref<RectFitWithinView> _rectFitWithinView;
};

/// What somebody says. Its shape tells how.
class SpeechBubble : public SpeechBubbleBase {
public:
    struct Shape {
        DialogueSpeechBubbleTypes type = DialogueSpeechBubbleTypes::Basic;
        Ref<Sprite> paper;
        Ref<Sprite> arrow; // may have none
        Color textColor;
        Color nameColor;
    };

    Event<> onShowTextComplete;
    Event<int> onRevealedCharacters;

    void SetLook(DialogueSpeechBubbleTypes type, const std::string& speaker);
    /// None of it is seen before it is played.
    void SetData(const std::string& text);
    void PlayText();
    void FadeText(float duration);

    RicherTextfield& textfield() const { return *_textfield; }

    void OnCreate() override;

private:
    friend struct Description<SpeechBubble>;

    float LeastWidth() const;

    Ref<RicherTextfield> _textfield;
    Ref<Label> _name;           // of the speaker
    Ref<CanvasGroup> _words;    // around both
    std::vector<Shape> _shapes; // the first one also stands for those that are missing
};
