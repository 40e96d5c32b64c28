#include "characters/chase/ISkarrowZoneTriggeredObject.h"
#include "characters/chase/SkarrowCharacterController.h"
#include "core/lifetime/RoutineHelper.h"
#include "core/save/SaveManager.h"
#include "core/utils/FindHero.h"
#include "core/utils/HeroVolume.h"
#include "engine/object/Describe.h"
#include "figures/drivers/OrvanelCharacterAnimation.h"
#include "movement/navigation/Path.h"
#include "player/PlayerCharacter.h"
#include "progress/achievements/StatsManager.h"

// The volumes around the Skarrow and on its way. Code never asks for these components, so they have no header.

// ---- Near it ----

/// Who comes near freezes; who comes too near is caught, and begins anew at the last save. Its progress tells how near
/// he is.
struct SkarrowInnerRadiusZone : ComponentSetTrigger<PlayerCharacter>, IProgressProvider, IPositionOverrider {
    float progress() const override { return _freezeProgress; }
    Event<float, float>& OnProgressChanged() override { return _onProgressChanged; }

    void OnUpdate() override
    {
        if (_triggeredRespawn)
            return;
        PlayerCharacter* nearest = nullptr;
        float distance = 0;
        for (const Ref<PlayerCharacter>& each : components()) {
            if (!each)
                continue;
            float own = glm::distance(each->mover()->position(), transform().position());
            if (nearest && own >= distance)
                continue;
            nearest = each;
            distance = own;
        }
        _freezeProgress = nearest ? ProgressAt(distance) : 0;
        if (_freezeProgress >= 1)
            TriggerRespawn(*nearest);
        _onProgressChanged(_freezeProgress, 0);
    }

    float ProgressAt(float distance) const
    {
        if (distance <= _freezeRadius)
            return 1;
        return 1 -
               Math::Clamp01((distance - _freezeRadius) / (_outerRadiusCollider->radius() - _freezeRadius));
    }

    void TriggerRespawn(PlayerCharacter& player)
    {
        _triggeredRespawn = true;
        StatsManager::PlayerCaughtBySkarrow();
        if (auto* hero = dynamic_cast<OrvanelCharacterAnimation*>(player.mover()->anim()))
            hero->StartFreeze();
        player.mover()->SetPositionOverrider(this);
        ++SkarrowCharacterController::deathCounter();
        RoutineHelper::instance().Start(ReLoad(&player, _respawnCutsceneTemplate));
    }

    /// The level goes, and this zone with it. Who has left the game meanwhile isn't brought back.
    static Routine ReLoad(Ref<PlayerCharacter> player, Ref<SceneObject> cutscene)
    {
        co_await Seconds{2.5f};
        if (player)
            SaveManager::ReLoad(cutscene);
    }

    Vector3 GetNewPosition(Vector3 oldPosition, Vector2, float, float& speed, Vector3& forward) override
    {
        speed = 0;
        forward = -Math::forward;
        return oldPosition;
    }

    float _freezeRadius = 2; // there he is caught
    Ref<SphereCollider> _outerRadiusCollider;
    Ref<SceneObject> _respawnCutsceneTemplate;

    float _freezeProgress = 0;
    bool _triggeredRespawn = false;
    Event<float, float> _onProgressChanged;
};

COMPONENT(SkarrowInnerRadiusZone)
    .field("freezeRadius", &SkarrowInnerRadiusZone::_freezeRadius)
    .needs("outerRadiusCollider", &SkarrowInnerRadiusZone::_outerRadiusCollider)
    .field("respawnCutsceneTemplate", &SkarrowInnerRadiusZone::_respawnCutsceneTemplate);

/// Things around it feel it coming.
struct SkarrowOuterRadiusZone : ComponentSetTrigger<ISkarrowZoneTriggeredObject> {
    void OnAddInternal(ISkarrowZoneTriggeredObject& thing, Collider&) override { thing.Trigger(); }
};

COMPONENT(SkarrowOuterRadiusZone);

// ---- On its way ----

/// In this volume it keeps to a path of its own, as far along as the hero is on his.
struct SkarrowFollowPathZone : HeroVolume<>, ITargetOverrider {
    void OnTriggerEnter(Collider& other) override
    {
        HeroVolume::OnTriggerEnter(other);
        if (auto* skarrow = other.object().Get<SkarrowCharacterController>()) {
            _skarrow = skarrow;
            LeadSkarrow();
        }
    }

    void OnHeroEnter() override { LeadSkarrow(); }
    void OnHeroExit() override
    {
        if (_skarrow)
            _skarrow->mover()->RemoveTargetOverrider(this);
    }

    /// Unless it was sent away.
    void LeadSkarrow()
    {
        if (isHeroHere() && _skarrow && !_skarrow->hasTarget())
            _skarrow->mover()->SetTargetOverrider(this);
    }

    Vector3 position() const override
    {
        if (!_playerPath || !_skarrowPath)
            return Math::zero;
        float progress = _playerPath->GetClosestProgress(HeroPosition(), _normalizeProgress);
        return _skarrowPath->GetPointAtProgress(progress, _normalizeProgress);
    }
    float triggerDistance() const override { return 0; }
    void OnHitTarget(CharacterMover&) override {}

    Ref<Path> _playerPath;
    Ref<Path> _skarrowPath;
    bool _normalizeProgress = true; // else waypoint for waypoint

    Ref<SkarrowCharacterController> _skarrow;
};

COMPONENT(SkarrowFollowPathZone)
    .needs("playerPath", &SkarrowFollowPathZone::_playerPath)
    .needs("skarrowPath", &SkarrowFollowPathZone::_skarrowPath)
    .field("normalizeProgress", &SkarrowFollowPathZone::_normalizeProgress);
