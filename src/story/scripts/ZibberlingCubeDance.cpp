#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "tunes/TuneReactor.h"

/// A row of cubes with one free spot. At each beat a neighbour slides into it, so that the gap goes up and down the row.
/// A cube whose tune is complete stays where it is, and the gap turns there.
struct ZibberlingCubeDanceController : Component {
    struct BlockData {
        bool isHeld() const { return !_block || (_tuneReactor && _tuneReactor->isComplete()); }

        Ref<SceneObject> _block;
        Ref<TuneReactor> _tuneReactor;
    };

    void OnUpdate() override
    {
        if (_timer <= 0) {
            Step();
            _timer += _stepTime;
        }
        _timer -= Time::delta();
    }

    void Step()
    {
        bool isUpward = _direction > 0;
        if (MoveGap(isUpward))
            return;
        _direction = isUpward ? -1 : 1;
        MoveGap(!isUpward);
    }

    /// False when the cube on that side is held, or there is none.
    bool MoveGap(bool isUpward)
    {
        int cube = isUpward ? _emptySpaceIndex : _emptySpaceIndex - 1;
        if (cube < 0 || cube >= int(_blocks.size()) || _blocks[size_t(cube)].isHeld())
            return false;
        if (_emptySpaceIndex >= int(_positions.size()) || !_positions[size_t(_emptySpaceIndex)])
            return false;
        Vector3 spot = _positions[size_t(_emptySpaceIndex)]->transform().position();
        Tween::Move(_blocks[size_t(cube)]._block->transform(), spot, _stepTime).SetOwner(this);
        _emptySpaceIndex += isUpward ? 1 : -1;
        return true;
    }

    float _stepTime = 1; // seconds
    std::vector<BlockData> _blocks;
    std::vector<Ref<SceneObject>> _positions; // one more than cubes
    int _emptySpaceIndex = 0;
    int _direction = 1; // of the gap
    float _timer = 0;   // to the next beat
};

using Dance = ZibberlingCubeDanceController;

RECORD(Dance::BlockData)
    .field("block", &Dance::BlockData::_block)
    .field("tuneReactor", &Dance::BlockData::_tuneReactor);

COMPONENT(ZibberlingCubeDanceController)
    .field("stepTime", &Dance::_stepTime)
    .field("blocks", &Dance::_blocks)
    .field("positions", &Dance::_positions)
    .field("emptySpaceIndex", &Dance::_emptySpaceIndex)
    .field("direction", &Dance::_direction)
    .field("timer", &Dance::_timer);
