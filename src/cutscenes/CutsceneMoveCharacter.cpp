#include "cutscenes/CutsceneStep.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMover.h"

/// A character walks to a mark. The step is over when it is there, or can't get on.
struct CutsceneMoveCharacter : WaitingCutsceneStep, ITargetOverrider, IMovementSpeedModifier {
    /// The first one found, also for later runs.
    CharacterMover* activeMover()
    {
        if (!_activeMover)
            _activeMover = _moverProvider ? _moverProvider->mover() : _mover.get();
        return _activeMover;
    }

    /// It waits out of sight for its cutscene.
    void OnStart() override
    {
        if (_enableOnStart && _disableOnLoadLevel && activeMover())
            activeMover()->object().SetActive(false);
    }

    Routine Play(IngameCutsceneController&) override
    {
        Ref<CharacterMover> mover = activeMover();
        if (!mover)
            co_return;
        _hasArrived = false;
        if (_enableOnStart)
            mover->object().SetActive(true);
        mover->SetTargetOverrider(this);
        mover->AddSpeedModifier(this);

        constexpr int patience = 10; // frames without movement, of those in which the game's time goes on
        Vector3 place = mover->position();
        for (int still = 0; !_hasArrived && still <= patience;) {
            co_await NextFrame{};
            if (!mover || (_completeIfMoverHasPositionOverrider && mover->hasPositionOverrider()))
                co_return;
            if (!Math::Same(mover->position(), place))
                still = 0;
            else if (Time::delta() > 0)
                ++still;
            place = mover->position();
        }
    }

    void OnHitTarget(CharacterMover& mover) override
    {
        if (_setTargetRotationOnEnd && _target)
            mover.SetForward(_target->transform().forward());
        mover.Stop();
        _hasArrived = true;
    }

    void Cleanup() override
    {
        CharacterMover* mover = activeMover();
        if (!mover)
            return;
        mover->RemoveTargetOverrider(this);
        mover->RemoveSpeedModifier(this);
        if (_disableOnEnd)
            mover->object().SetActive(false);
    }

    Vector3 position() const override { return _target ? _target->transform().position() : Math::zero; }
    float triggerDistance() const override { return 0.2f; }
    bool ignoreCameraPanner() const override { return true; }
    float speedModifier() const override { return _speedModifier; }
    bool blockSprint() const override { return false; }

    Ref<CharacterMover> _mover;
    Ref<ICharacterMoverProvider>
        _moverProvider; // in its place: such as what began the cutscene, for the hero
    float _speedModifier = 1;
    bool _completeIfMoverHasPositionOverrider = true; // something else has taken it over, such as a jump
    Ref<SceneObject> _target;
    bool _setTargetRotationOnEnd = false;
    bool _enableOnStart = false;
    bool _disableOnLoadLevel = true; // when it is to be enabled at the start
    bool _disableOnEnd = false;

    Ref<CharacterMover> _activeMover;
    bool _hasArrived = false;
};

COMPONENT(CutsceneMoveCharacter)
    .base<CutsceneStep>()
    .field("mover", &CutsceneMoveCharacter::_mover)
    .field("moverProvider", &CutsceneMoveCharacter::_moverProvider)
    .field("speedModifier", &CutsceneMoveCharacter::_speedModifier)
    .field("completeIfMoverHasPositionOverrider",
           &CutsceneMoveCharacter::_completeIfMoverHasPositionOverrider)
    .field("target", &CutsceneMoveCharacter::_target)
    .field("setTargetRotationOnEnd", &CutsceneMoveCharacter::_setTargetRotationOnEnd)
    .field("enableOnStart", &CutsceneMoveCharacter::_enableOnStart)
    .field("disableOnLoadLevel", &CutsceneMoveCharacter::_disableOnLoadLevel)
    .field("disableOnEnd", &CutsceneMoveCharacter::_disableOnEnd);
