#pragma once

#include "core/messages/CharacterMessages.h"
#include "engine/event/Listening.h"
#include "engine/math/Math.h"
#include "engine/object/SceneObject.h"

struct NDialogueCharacterMoodSet;

/// How a portrait shows one mood: each time one of several poses.
struct CharacterMoodData {
    CharacterMoodsUi mood = CharacterMoodsUi::None;
    std::vector<Ref<SceneObject>> clips;
};

/// The root of a character's portrait in full-screen dialogues. Portraits look to the left; those on the left side are
/// mirrored.
class Character : public Component {
public:
    CharacterIds characterId() const { return _characterId; }
    Color titleColor() const { return _titleColor; }

    /// A mood that it doesn't know shows no pose at all.
    void SetMood(CharacterMoodsUi mood);
    void SetMoodToDefault() { SetMood(_moodDefault); }

    void OnEnable() override;
    void OnDisable() override { _whileEnabled.End(); }

private:
    friend struct Description<Character>;

    void OnSetDialogueAnimation(NDialogueCharacterMoodSet& message);

    CharacterIds _characterId = CharacterIds::None;
    CharacterMoodsUi _moodDefault = CharacterMoodsUi::Neutral; // that of each new line
    Color _titleColor{0.5f, 0.5f, 0.5f, 1};                    // of the name
    std::vector<CharacterMoodData> _moodData;

    Listening _whileEnabled;
};
