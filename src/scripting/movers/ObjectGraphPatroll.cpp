/*
 * Moves an object from node to node of a graph at a steady speed. `ManualStart` settles at which
 * node it begins, and `SetNextTarget` picks the goal from there; `OnUpdate` then steps towards
 * that goal and calls `SetNextTarget` again on arrival. `_originIndex` and `_goalIndex` carry the
 * state between these calls. Of the two only the origin is saved, so `Load` has to come before
 * `ManualStart`, which chooses a new goal from it.
 */
#include "core/contracts/Requirements.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "levels/LevelManager.h"
#include "movement/navigation/PatrollNodeGraph.h"

/// Carries an object over a graph, at each node to another by chance. The save knows the node that it left last.
struct ObjectGraphPatroll : Saver, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        if (_stopTrigger)
            _stopTrigger->OnCompleteChanged().Add(this, &ObjectGraphPatroll::OnCompleteChanged);
        co_return;
    }

    Routine ManualStart() override
    {
        if (!_patrollGraph)
            co_return;
        Transform& moved = _movingObject->transform();
        SceneObject* left = nullptr;
        if (_patrollGraph->TryGetPoint(_originIndex, left))
            moved.SetPosition(left->transform().position());
        // `left` stays null for an index without a node, such as the initial -1, and the closest
        // node is taken instead. The node where it begins goes in as the goal, just as on arrival,
        // so that `SetNextTarget` serves both cases.
        _goalIndex = left ? _originIndex : _patrollGraph->GetClosestPoint(moved.position());
        // No earlier node is known after a start or a load.
        _originIndex = -1;
        SetNextTarget();
    }

    void OnUpdate() override
    {
        SceneObject* goal = nullptr;
        if (!LevelManager::isReady() || _complete || !_patrollGraph || !_requirements.IsAllSatisfied() ||
            !_patrollGraph->TryGetPoint(_goalIndex, goal))
            return;
        Transform& moved = _movingObject->transform();
        Vector3 target = goal->transform().position();
        Vector3 next = Math::MoveTowards(moved.position(), target, _speed * Time::delta());
        // Before `SetPosition`, because the step would be zero after it.
        if (_rotateToPath)
            Turn(next - moved.position());
        moved.SetPosition(next);
        if (Math::Same(next, target))
            SetNextTarget();
    }

    void Turn(Vector3 step)
    {
        // A step straight up or down, or none, has no heading, so the yaw stays.
        if (step.x == 0 && step.z == 0)
            return;
        Vector3 angles = _movingObject->transform().euler();
        // The shorter way round: from 350 to a heading of 10 it is +20, not -340. At speed 10, a
        // frame of 0.1 s turns 1 degree of these.
        float turn = Math::DeltaAngle(angles.y, Math::SignedAngle(Math::forward, step, Math::up));
        angles.y += _rotationSpeed > 0 ? Math::MoveTowards(0, turn, _rotationSpeed * Time::delta()) : turn;
        _movingObject->transform().SetEuler(angles);
    }

    void SetNextTarget() { _patrollGraph->ChooseNext(_originIndex, _goalIndex, _allowReturnToSameNode); }

    void OnCompleteChanged()
    {
        _complete = _stopTrigger->isComplete();
        _stopTrigger->SetReacting(!_complete);
    }

    void Save(SaveData& data) override
    {
        data.SetBool("complete", _complete);
        data.SetInt("_originIndex", _originIndex);
    }
    void Load(const SaveData& data) override
    {
        _complete = data.GetBool("complete");
        if (_complete && _stopTrigger)
            _stopTrigger->SetComplete(false, nullptr);
        // Without a saved node, -1 makes `ManualStart` look for the closest one.
        _originIndex = data.GetInt("_originIndex", -1);
    }

    Ref<ICompletable> _stopTrigger; // it stands still while this is complete
    Ref<SceneObject> _movingObject;
    bool _rotateToPath = false;
    float _rotationSpeed = 10; // degrees a second; at once unless above 0
    bool _allowReturnToSameNode = false;
    float _speed = 3;
    Ref<PatrollNodeGraph> _patrollGraph;
    RequirementsList _requirements; // it waits for them

    int _originIndex = -1;
    int _goalIndex = -1;
    bool _complete = false;
};

COMPONENT(ObjectGraphPatroll)
    .base<Saver>()
    .field("stopTrigger", &ObjectGraphPatroll::_stopTrigger)
    .needs("movingObject", &ObjectGraphPatroll::_movingObject)
    .field("rotateToPath", &ObjectGraphPatroll::_rotateToPath)
    .field("rotationSpeed", &ObjectGraphPatroll::_rotationSpeed)
    .field("allowReturnToSameNode", &ObjectGraphPatroll::_allowReturnToSameNode)
    .field("speed", &ObjectGraphPatroll::_speed)
    .needs("patrollGraph", &ObjectGraphPatroll::_patrollGraph)
    .field("requirements", &ObjectGraphPatroll::_requirements);
