/*
 * Brings a portrait and its speech background in and out by fading their canvas group, and
 * switches the object off once it has faded out. Each fade first kills the tweens on that group,
 * so a Hide still under way can't switch off what FadeIn has just switched on. Portraits are
 * cloned when first needed and kept by character; the others are turned off before one is shown.
 */
#include "dialogue/stage/DialogueBase.h"

#include "dialogue/Person.h"
#include "dialogue/stage/Character.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"

COMPONENT(DialogueBase)
    .needs("bubbleBackgroundGroup", &DialogueBase::_bubbleBackgroundGroup)
    .needs("characterHolder", &DialogueBase::_characterHolder)
    .field("direction", &DialogueBase::_direction);

static constexpr float fadeDelay = 0.1f, fadeDuration = 0.1f;

CanvasGroup& DialogueBase::canvasGroup()
{
    auto* group = Get<CanvasGroup>();
    return group ? *group : object().Add<CanvasGroup>();
}

// ---- Coming and going ----

void DialogueBase::Reset()
{
    Tween::KillAll(&canvasGroup());
    canvasGroup().SetAlpha(0);
    object().SetActive(false);
}

void DialogueBase::Hide()
{
    if (!object().activeSelf())
        return;
    Tween::KillAll(&canvasGroup());
    Tween::Fade(canvasGroup(), 0, fadeDuration)
        .SetDelay(fadeDelay)
        .SetEase(Ease::OutExpo)
        .OnComplete(this, [this] { object().SetActive(false); });
}

void DialogueBase::FadeIn(Delegate<> onStart, Delegate<> onComplete)
{
    object().SetActive(true);
    Tween::KillAll(&canvasGroup());
    Tween::Fade(canvasGroup(), 1, fadeDuration)
        .SetDelay(fadeDelay)
        .SetEase(Ease::OutExpo)
        .OnStart(nullptr, std::move(onStart))
        .OnComplete(nullptr, std::move(onComplete));
}

// ---- Who speaks ----

Character* DialogueBase::SetCharacterData(CharacterIds character, bool keepsMood)
{
    for (const auto& [id, each] : _charactersPopulated)
        if (each)
            each->object().SetActive(false);

    // A character without a portrait leaves an empty entry here, which is why the loop above tests
    // each one. The former portrait is hidden by then, even if this returns null.
    Ref<Character>& portrait = _charactersPopulated[character];
    if (!portrait) {
        const Person& person = Person::Of(character);
        Character* original = person.portrait();
        if (!original)
            return nullptr;
        portrait = &Clone(*original, &_characterHolder->object());
        auto& place = RectTransform::Of(portrait->object());
        // On the left the portrait is mirrored, and its offset with it: a scale of 0.8 becomes
        // -0.8, 0.8, 0.8 and an offset of 20 becomes -20.
        float side = _direction == DialogueEntryDirections::Right ? 1 : -1;
        float scale = place.transform().localScale().x;
        place.transform().SetLocalScale({scale * side, scale, scale});
        place.SetAnchoredPosition(place.anchoredPosition() +
                                  Vector2(float(person.positionOffsetX) * side, person.positionOffsetY));
    }
    if (!keepsMood)
        portrait->SetMoodToDefault();
    portrait->object().SetActive(true);
    return portrait;
}

// ---- The background ----

float DialogueBase::FitBackground(float extraSpacing)
{
    // Adds just the difference from the last call, so that the layout's own spacing survives: 10
    // after 0 adds 10, 10 again adds nothing, and 0 then takes the 10 away.
    float change = extraSpacing - std::exchange(_extraSpacing, extraSpacing);
    _bubbleBackgroundGroup->SetSpacing(_bubbleBackgroundGroup->spacing() + change);
    auto& background = RectTransform::Of(_bubbleBackgroundGroup->object());
    float room = RectTransform::Of(object()).size().y;
    float height = std::min(Layout::SizeOf(background, 1).preferred, room);
    background.SetSizeDelta({background.sizeDelta().x, height});
    return height;
}
