#pragma once

#include "core/utils/HeroVolume.h"
#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"

class Animator;
class MeshRenderer;
class Renderer;

/// Where a flat character looks, as it is seen.
enum class Direction { E = 0, NE = 1, NW = 3, W = 4, SW = 5, SE = 7 };

ENUM_NAMES(Direction, {Direction::E, "E"}, {Direction::NE, "NE"}, {Direction::NW, "NW"}, {Direction::W, "W"},
           {Direction::SW, "SW"}, {Direction::SE, "SE"})

namespace DirectionUtils {
/// In the world, not of length one.
Vector3 GetVector(Direction direction);
} // namespace DirectionUtils

/// Shows a flat character from one of a few sides, whichever fits how it stands to the camera. Small turns
/// are damped, and it changes sides at most every third frame.
class BaseCharacterDirectionController : public Component {
public:
    void SetDirection(Vector3 charDirection);
    Direction direction() const { return _direction; }
    virtual bool isFlipped() const;

    void OnUpdate() override;

protected:
    /// Shows that side.
    virtual void UpdateDirection(Direction direction) = 0;
    /// The side for a facing, seen along `forward`, neither of which has a height.
    virtual Direction GetDirection(Vector3 direction, Vector3 forward, Direction lastDirection) const = 0;

    void Flip(bool isFlipped);

    Direction _direction = Direction::SE;

private:
    friend struct Description<BaseCharacterDirectionController>;

    void ChangeIfDue();

    Ref<SceneObject> _flipTransform; // mirrored for the sides that nobody drew
    float _minChangeAngle = 5;       // degrees: turns up to this are ignored, larger ones lag by it
    float _instantChangeAngle = 60;  // and beyond this taken at once

    int64_t _lastChangeFrame = 0; // 0: none yet
    Direction _lastSetDirection = Direction::SE;
    Vector3 _rememberedDirection{0, 0, -1};
};

/// One view, mirrored: right and left.
class Character2DirectionController : public BaseCharacterDirectionController {
protected:
    void UpdateDirection(Direction direction) override;
    Direction GetDirection(Vector3 direction, Vector3 forward, Direction lastDirection) const override;
};

/// Two views, mirrored: the four diagonals.
class Character4DiagonalDirectionController : public BaseCharacterDirectionController {
protected:
    void UpdateDirection(Direction direction) override;
    Direction GetDirection(Vector3 direction, Vector3 forward, Direction lastDirection) const override;

    friend struct Description<Character4DiagonalDirectionController>;

    Ref<MeshRenderer> _meshNE, _meshSE;
    Ref<Renderer> _outlineNE, _outlineSE; // may be missing
};

/// Three views, mirrored: the diagonals and the sides.
class Character6DirectionController : public Character4DiagonalDirectionController {
protected:
    void UpdateDirection(Direction direction) override;
    Direction GetDirection(Vector3 direction, Vector3 forward, Direction lastDirection) const override;

private:
    friend struct Description<Character6DirectionController>;

    Ref<MeshRenderer> _meshE;
    Ref<Renderer> _outlineE;
    Ref<Animator> _skeletonNE, _skeletonSE, _skeletonE;
};

/// Turns a character to one side when the hero steps into its trigger.
class CharacterFaceTrigger : public HeroVolume<> {
public:
    void OnHeroEnter() override;

private:
    friend struct Description<CharacterFaceTrigger>;

    Ref<BaseCharacterDirectionController> _character;
    Direction _direction = Direction::E;
};
