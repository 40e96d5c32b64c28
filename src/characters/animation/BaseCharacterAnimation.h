#pragma once

#include "characters/animation/CharacterPlace.h"
#include "core/messages/CharacterMessages.h"
#include "engine/animation/AnimationNames.h"
#include "engine/event/Listening.h"
#include "player/mover/CharacterAnimation.h"
#include "tunes/Tune.h"

class BaseCharacterDirectionController;
class Renderer;
class Sprite;
class SpriteRenderer;

enum class DropMethod { PutDown, Throw };

/// Animates one character: passes on what its mover, its hands and the dialogues want, and lets it rest while
/// nobody sees it.
class BaseCharacterAnimation : public CharacterAnimation {
public:
    /// Gives the animators another number that follows the speed.
    struct SpeedParameterMapping {
        AnimationParameter paramterName;
        float fromMin = 0, fromMax = 1;
        float toMin = 0, toMax = 1;

        float Map(float speed) const;
    };

    CharacterIds characterId() const { return _characterId; }

    void SetMoveSpeedAndDirection(float speed, Vector3 forward, bool forceSpeed) override;
    void SetState(std::string_view name, bool state) override;
    void SetFloat(std::string_view name, float value) override;
    void SetTrigger(std::string_view name) override;
    void SetInteger(std::string_view name, int value) override;
    void DropItem() override;
    void PickUpItem() override;
    void SetMaterialBlockFloat(std::string_view name, float value) override;
    void SetMaterialBlockColor(std::string_view name, Color value) override;
    virtual void SetInstrument(InstrumentType instrument);
    /// What its hand shows while it carries something; none leaves the last one.
    void SetCarryItem(Sprite* sprite);

    /// The body of a character that is nearest to the middle of the screen; none when it has none.
    static Transform* TryGetCharacterTransform(CharacterIds character);
    /// The same unless something stands in for the character in that dialogue, which may be none.
    static CharacterPlace TryGetCharacterTransform(CharacterIds character,
                                                   const ICharacterOverrides* dialogue);

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override { _whileEnabled.End(); }
    void OnUpdate() override;

    Vector3 expandBounds{0}; // added to the box that decides whether it is seen

protected:
    virtual void OnAnimationEvent(NAnimationEvent&) {}
    virtual void OnSetDialogueAnimation(CDialogueSetCharacterAnimation& command);

private:
    friend struct Description<BaseCharacterAnimation>;

    void OnGetPosition(QCharacterPosition& query);

    Routine MeasureAgain();
    void CalculateBounds();
    bool IsInView() const;
    void ApplyVisibility();
    void SetAnimatorsSpeed();
    template <class F>
    void ForEachAnimator(F change) const;
    template <class F>
    void ForEachSurface(F change) const;

    CharacterIds _characterId = CharacterIds::None;
    Ref<BaseCharacterDirectionController> _directionController; // for flat characters
    std::vector<SpeedParameterMapping> _speedMappings;
    bool _updateMovementSpeed = false;
    Ref<SpriteRenderer> _carriedItem; // the animation "isCarrying" shows it

    float _targetSpeed = 0;
    float _lastSpeed = 0;
    bool _isVisible = true;
    std::vector<Ref<Renderer>> _renderers;
    std::vector<Ref<Animator>> _skeletonAnimators;
    std::vector<Ref<Renderer>> _matchingRenderers; // beside each of those; often none
    Bounds _approximateBounds;                     // around its own position
    Listening _whileEnabled;
};
