#include "dialogue/bubbles/SpeechBubble.h"

#include "core/messages/ScreenMessages.h"
#include "core/utils/MathUtilsGloam.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/layout/LayoutGroup.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"
#include "engine/tween/Tween.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/richer/RicherTextfield.h"
#include "text/settings/SettingsManager.h"
#include "ui/layout/FittingWidgets.h"

#include <cmath>

RECORD(BubbleSizeData)
    .field("charactersMax", &BubbleSizeData::charactersMax)
    .field("bubbleWidth", &BubbleSizeData::bubbleWidth);

COMPONENT(SpeechBubbleBase)
    .needs("bubble", &SpeechBubbleBase::_bubble)
    .needs("bubbleBackground", &SpeechBubbleBase::_bubbleBackground)
    .needs("arrow", &SpeechBubbleBase::_arrow)
    .needs("arrowImage", &SpeechBubbleBase::_arrowImage)
    .field("bubbleSizeData", &SpeechBubbleBase::_bubbleSizeData)
    .field("arrowOffsetCorner", &SpeechBubbleBase::_arrowOffsetCorner)
    .field("bubbleOffsetY", &SpeechBubbleBase::_bubbleOffsetY)
    .field("arrowOffsetY", &SpeechBubbleBase::_arrowOffsetY)
    .field("arrowImageOrgRotZ", &SpeechBubbleBase::_arrowImageOrgRotZ);

RECORD(SpeechBubble::Shape)
    .field("type", &SpeechBubble::Shape::type)
    .needs("paper", &SpeechBubble::Shape::paper)
    .field("arrow", &SpeechBubble::Shape::arrow)
    .field("textColor", &SpeechBubble::Shape::textColor)
    .field("nameColor", &SpeechBubble::Shape::nameColor);

COMPONENT(SpeechBubble)
    .base<SpeechBubbleBase>()
    .needs("textfield", &SpeechBubble::_textfield)
    .needs("name", &SpeechBubble::_name)
    .needs("words", &SpeechBubble::_words)
    .field("shapes", &SpeechBubble::_shapes);

// ---- What every bubble does ----

void SpeechBubbleBase::OnCreate()
{
    if (_bubbleOffsetY == -1) {
        _bubbleOffsetY = _bubble->anchoredPosition().y;
        _arrowOffsetY = _arrow->anchoredPosition().y;
    }
    _rectFitWithinView = _bubble->Get<RectFitWithinView>();
}

float SpeechBubbleBase::bgHeight() const
{
    return _bubbleBackground->size().y;
}

/// Of languages whose words are long.
static bool NeedsMoreWidth(int languageIndex)
{
    return languageIndex == 2 || languageIndex == 9;
}

float SpeechBubbleBase::WidthFor(int numCharacters) const
{
    for (const BubbleSizeData& each : _bubbleSizeData) {
        if (each.charactersMax < numCharacters)
            continue;
        bool isWide =
            SettingsManager::useDyslexicFont || NeedsMoreWidth(LocalisationSettings::languageIndex());
        return each.bubbleWidth + (isWide ? 240.0f : 0.0f) + (SettingsManager::useXLText ? 300.0f : 0.0f);
    }
    return 1000;
}

static void TurnTo(RectTransform& rect, float degrees)
{
    rect.transform().SetLocalRotation(Math::Euler({0, 0, degrees}));
}

void SpeechBubbleBase::SetData(int numCharacters)
{
    _bubble->SetSize({WidthFor(numCharacters), _bubble->size().y});
    _bubble->SetAnchoredPosition({0, _bubbleOffsetY});
    _arrow->SetAnchoredPosition({0, _arrowOffsetY});
    TurnTo(*_arrowImage, _arrowImageOrgRotZ);
    _arrow->transform().SetLocalScale({MathUtilsGloam::GetRandomSign(), 1, 1});
    if (_rectFitWithinView)
        _rectFitWithinView->FitWithinView();
}

void SpeechBubbleBase::SetPosition(ForceArrowPointSide forceArrowSide, Vector3 localPosition,
                                   Vector3 localPositionWithHeight, float offsetY, Rect panelRect,
                                   Vector2 maxDialogueDistance)
{
    if (!object().activeInHierarchy())
        return;
    RectTransform& rect = RectTransform::Of(object());
    Vector2 anchor = Vector2(transform().localPosition()) - rect.anchoredPosition();
    BubbleMeasures measures{_bubbleBackground->size(), _arrow->size().y, _bubbleOffsetY, _arrowOffsetY,
                            _arrowOffsetCorner};
    BubbleSpeaker speaker{Vector2(localPosition) - anchor, Vector2(localPositionWithHeight) - anchor,
                          offsetY};
    bool isSideForced = forceArrowSide != ForceArrowPointSide::None;
    auto corners = Messenger::Ask<QHudCorners>();
    auto edges = Messenger::Ask<QCoveredEdges>();
    BubbleCover cover{edges.top * panelRect.height, corners.left * panelRect.size(),
                      corners.right * panelRect.size(), edges.bottom * panelRect.height};
    BubblePlace place = PlaceBubble(measures, speaker, panelRect, maxDialogueDistance, isSideForced, cover);

    rect.SetAnchoredPosition(place.place);
    _bubble->SetAnchoredPosition(place.bubble);
    _arrow->SetAnchoredPosition(place.arrow);
    TurnTo(*_arrowImage, _arrowImageOrgRotZ + (place.isBelow ? 180.0f : 0.0f));
    if (isSideForced)
        _arrow->transform().SetLocalScale({forceArrowSide == ForceArrowPointSide::Right ? -1 : 1, 1, 1});
}

// ---- With a line ----

void SpeechBubble::OnCreate()
{
    SpeechBubbleBase::OnCreate();
    _textfield->onShowComplete.Add(this, [this] { onShowTextComplete(); });
    _textfield->onRevealedCharacters.Add(this, [this](int count) { onRevealedCharacters(count); });
}

void SpeechBubble::SetLook(DialogueSpeechBubbleTypes type, const std::string& speaker)
{
    auto shape =
        std::find_if(_shapes.begin(), _shapes.end(), [type](const Shape& each) { return each.type == type; });
    if (shape == _shapes.end())
        shape = _shapes.begin();
    if (shape != _shapes.end()) {
        _bubbleBackground->Get<Image>()->SetSprite(shape->paper);
        _arrowImage->Get<Image>()->SetSprite(shape->arrow);
        _arrowImage->Get<Image>()->SetEnabled(shape->arrow);
        _textfield->textfield()->SetColor(shape->textColor);
        _name->SetColor(shape->nameColor);
    }
    _name->SetText(speaker);
    _name->object().SetActive(!speaker.empty());
}

void SpeechBubble::SetData(const std::string& text)
{
    Tween::KillAll(_words.get());
    _words->SetAlpha(0);
    SpeechBubbleBase::SetData(int(ToCodePoints(text).size()));
    _textfield->SetText(text);
    _bubble->SetSize({std::max(_bubble->size().x, LeastWidth()), _bubble->size().y});
}

/// The name stands in one line, and no word is broken.
float SpeechBubble::LeastWidth() const
{
    const auto* margins = _bubbleBackground->Get<LayoutGroup>();
    if (!margins)
        return 0;
    float name = _name->object().activeSelf() ? _name->preferredWidth() : 0;
    float words = std::max(name, _textfield->textfield()->leastWidth());
    return margins->padding().x + std::ceil(words) + 1 + margins->padding().y;
}

void SpeechBubble::PlayText()
{
    if (!_textfield->object().activeInHierarchy())
        return;
    _words->SetAlpha(1);
    _textfield->Play();
}

void SpeechBubble::FadeText(float duration)
{
    Tween::Fade(*_words, 0, duration);
}
