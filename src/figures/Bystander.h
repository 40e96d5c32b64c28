#pragma once

#include "engine/event/Listening.h"
#include "engine/object/Component.h"

class BaseCharacterAnimation;
struct NDialogueSpeechCharactersRevealed;

/// Whoever stands about: turns to the hero while he is near, and gestures while his own words appear.
class Bystander : public Component {
public:
    float nearDistance = 5;
    float turnTime = 0.4f; // seconds

    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    friend struct Description<Bystander>;

    void OnSpeak(NDialogueSpeechCharactersRevealed& message);
    void SetTalking(bool isTalking);
    float WantedHeading() const;

    Ref<BaseCharacterAnimation> _anim;

    float _restingHeading = 0;
    float _heading = 0;
    double _talksUntil = 0;
    bool _isTalking = false;
    Listening _whileEnabled;
};
