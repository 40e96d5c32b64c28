#include "ai/DettectionZones.h"
#include "engine/object/Describe.h"
#include "engine/run/RoutineSlot.h"
#include "levels/spawning/SpawnableSpawner.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"

/// Once triggered, whoever stands before the hole goes in, looks around, brings something to light and walks off. Code
/// never asks for it, so it has no header.
struct NettaboHole : Component, ITriggerEffect {
    /// A place that somebody walks to.
    struct TargetOverriderRoutine : Object, ITargetOverrider {
        TargetOverriderRoutine(Vector3 place, float reach) : place(place), reach(reach) {}

        Vector3 position() const override { return place; }
        float triggerDistance() const override { return reach; }
        void OnHitTarget(CharacterMover&) override { isReached = true; }

        Vector3 place;
        float reach;
        bool isReached = false;
    };

    void Trigger() override
    {
        MovingActor* actor = _myDetextionZone->first();
        CharacterMover* mover = actor ? CharacterMover::FetchComponent(&actor->object()) : nullptr;
        if (mover && !_searchRoutine.running() && !_spawner->hasSpawned())
            _searchRoutine.Start(this, Search(mover));
    }

    Routine Search(Ref<CharacterMover> mover)
    {
        {
            TargetOverriderRoutine inside(_holeEntrancePosition->transform().position(), 0.3f);
            co_await Walk(mover, &inside);
            Hide(mover);
            if (_creepEyes)
                _creepEyes->SetActive(false);
            co_await Seconds{_mySearcTime}; // held there, or he would go about unseen
            ComeOut();
        }
        _spawner->Spawn();
        if (!_myExitTargetPosition)
            co_return;
        TargetOverriderRoutine outside(_myExitTargetPosition->transform().position(), 0.2f);
        co_await Walk(mover, &outside);
    }

    /// The mover keeps to the goal for as long as that exists. Also over when there is nobody left to walk.
    static Routine Walk(Ref<CharacterMover> mover, Ref<TargetOverriderRoutine> goal)
    {
        if (mover)
            mover->SetTargetOverrider(goal);
        auto isOver = [&] { return !mover || goal->isReached; };
        co_await Until{isOver};
    }

    void Hide(const Ref<CharacterMover>& mover)
    {
        _hidden = mover ? mover->anim() : nullptr;
        if (_hidden)
            _hidden->SetVisible(false);
    }

    void ComeOut()
    {
        if (CharacterAnimation* hidden = std::exchange(_hidden, nullptr))
            hidden->SetVisible(true);
    }

    /// Nobody stays in a hole that has gone.
    void OnDisable() override { ComeOut(); }

    Ref<MovingActorDetectionZone> _myDetextionZone;
    Ref<SpawnableSpawner> _spawner;
    Ref<SceneObject> _holeEntrancePosition;
    Ref<SceneObject> _myExitTargetPosition;
    float _mySearcTime = 1; // seconds
    Ref<SceneObject> _creepEyes;
    RoutineSlot _searchRoutine;
    Ref<CharacterAnimation> _hidden; // who is in the hole
};

COMPONENT(NettaboHole)
    .needs("myDetextionZone", &NettaboHole::_myDetextionZone)
    .needs("spawner", &NettaboHole::_spawner)
    .needs("holeEntrancePosition", &NettaboHole::_holeEntrancePosition)
    .field("myExitTargetPosition", &NettaboHole::_myExitTargetPosition)
    .field("mySearcTime", &NettaboHole::_mySearcTime)
    .field("creepEyes", &NettaboHole::_creepEyes);
