#pragma once

#include "core/messages/CharacterMessages.h"
#include "engine/animation/AnimationNames.h"
#include "engine/event/Listening.h"
#include "figures/CharacterPlace.h"
#include "levels/culling/InheritedCulling.h"
#include "movement/mover/CharacterAnimation.h"
#include "tunes/Tune.h"

class AnimationStateSaver;
class BaseCharacterDirectionController;
class OrvanelSkinChanger;
class Renderer;
class Sprite;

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
    /// What its hands show while it carries something, which is known by its picture; none leaves the last one.
    void SetCarryItem(Sprite* sprite, const SceneObject* thing = nullptr);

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

    const std::vector<Ref<OrvanelSkinChanger>>& skinChangers() const { return _skinChangers; }
    const BaseCharacterDirectionController* directionController() const { return _directionController; }

private:
    friend struct Description<BaseCharacterAnimation>;

    void OnGetPosition(QCharacterPosition& query);

    Routine MeasureAgain();
    void CalculateBounds();
    bool IsInView();
    void ApplyVisibility();
    void SetAnimatorsSpeed();
    template <class F>
    void ForEachAnimator(F change) const;
    template <class F>
    void ForEachSurface(F change) const;

    CharacterIds _characterId = CharacterIds::None;
    Ref<BaseCharacterDirectionController> _directionController; // for flat characters
    Ref<AnimationStateSaver> _stateSaver;                       // keeps the states that dialogues set
    std::vector<Ref<OrvanelSkinChanger>> _skinChangers;
    std::vector<SpeedParameterMapping> _speedMappings;
    bool _updateMovementSpeed = false;

    float _targetSpeed = 0;
    float _lastSpeed = 0;
    InheritedCulling _culling;
    bool _isVisible = true;
    std::vector<Ref<Renderer>> _renderers;
    std::vector<Ref<Animator>> _skeletonAnimators;
    std::vector<Ref<Renderer>> _matchingRenderers; // beside each of those; often none
    Bounds _approximateBounds;                     // around its own position
    Listening _whileEnabled;
};
