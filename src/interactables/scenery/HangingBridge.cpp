/*
 * Bends a hanging bridge under the hero in two stages. HangingBridgeController waits until the
 * render relay reports a sighting, looks up the hero, and then for five seconds at a time moves
 * and turns one bone by how near he is to the middle. HangingPlanks spreads a bone's offset over
 * the child planks in the late update. Neither knows the other: the bone's local transform is all
 * that passes between them, so both must be given the same one.
 */
#include "core/utils/FindHero.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/run/RoutineSlot.h"
#include "engine/run/Time.h"
#include "levels/scenery/Renderers.h"
#include "player/PlayerCharacter.h"

// Code never asks for these components, so they have no header.

/// Lets a bridge sag and sway under the hero, as long as somebody sees it.
struct HangingBridgeController : Component {
    void OnStart() override { _bridgeRenderRelay->onWillRender.Add(this, &HangingBridgeController::OnSeen); }

    void OnSeen()
    {
        // A spell that still runs, or a search under way, is left alone, so that another sighting
        // doesn't start it over.
        if (!_isRendering && !_search.running())
            _search.Start(this, FindPlayer());
    }

    Routine FindPlayer()
    {
        while (!_player) {
            _player = FindHero();
            if (!_player)
                co_await NextFrame{};
        }
        _isRendering = true;
        _currentTime = 0;
    }

    void OnUpdate() override
    {
        if (!_isRendering || !_player)
            return;
        constexpr float lifetime = 5; // seconds; whoever sees it then begins it anew
        Follow(_player->transform().position() - transform().position());
        // Further sightings don't set this clock back. When it runs out, the bone stays where
        // Follow last put it.
        _currentTime += Time::delta();
        _isRendering = _currentTime <= lifetime;
    }

    void Follow(Vector3 hero)
    {
        Transform& bone = _moverBone->transform();
        float distance = glm::length(Math::Flat(hero));
        // From the end outwards the bone goes to its rest place. Leaving here keeps closeness
        // above 0 and, with a half length of 0, avoids the division.
        if (distance >= _bridgeHalfLength)
            return bone.SetLocalPosition(_effectorRestLocalPosition);

        constexpr float swayStep = 0.05f; // a frame
        float closeness = 1 - distance / _bridgeHalfLength;
        float side = hero.x >= 0 ? 1 : -1;
        Vector3 place = bone.localPosition();
        // At 2.5 of 5 closeness is 0.5; with the default curve and drop the height becomes 0.5 *
        // -2 - 0.44 = -1.44.
        place.y = _verticalFalloff.At(closeness) * _bridgeMaxDrop + _effectorRestLocalPosition.y;
        // The side flips at once when he crosses the middle, so the goal may jump from -2 to 2;
        // the bone approaches it in small steps instead.
        place.x = Math::MoveTowards(place.x, _bridgeMaxHorizontal * _horizontalFalloff.At(closeness) * side,
                                    swayStep);
        bone.SetLocalPosition(place);
        bone.SetLocalEuler({0, 0, _bridgeMaxRotation * _rotationFalloff.At(closeness) * side});
    }

    float _bridgeHalfLength = 5;
    Curve _verticalFalloff = Curve::Line(0, 0, 1, 1); // by how near he is to the middle
    Curve _horizontalFalloff = Curve::Line(0, 0, 1, 1);
    Curve _rotationFalloff = Curve::Line(0, 0, 1, 1);
    float _bridgeMaxDrop = -2;
    float _bridgeMaxHorizontal = 2;
    float _bridgeMaxRotation = 1; // degrees
    Ref<SceneObject> _moverBone;
    Ref<OnWillRenderRelay> _bridgeRenderRelay;
    Vector3 _effectorRestLocalPosition{0, -0.44f, 0};

    Ref<PlayerCharacter> _player;
    RoutineSlot _search;
    bool _isRendering = false;
    float _currentTime = 0; // since it was seen
};

COMPONENT(HangingBridgeController)
    .field("bridgeHalfLength", &HangingBridgeController::_bridgeHalfLength)
    .field("verticalFalloff", &HangingBridgeController::_verticalFalloff)
    .field("horizontalFalloff", &HangingBridgeController::_horizontalFalloff)
    .field("rotationFalloff", &HangingBridgeController::_rotationFalloff)
    .field("bridgeMaxDrop", &HangingBridgeController::_bridgeMaxDrop)
    .field("bridgeMaxHorizontal", &HangingBridgeController::_bridgeMaxHorizontal)
    .field("bridgeMaxRotation", &HangingBridgeController::_bridgeMaxRotation)
    .needs("moverBone", &HangingBridgeController::_moverBone)
    .needs("bridgeRenderRelay", &HangingBridgeController::_bridgeRenderRelay)
    .field("effectorRestLocalPosition", &HangingBridgeController::_effectorRestLocalPosition);

/// The planks below its object, which hang between two ends: each goes along with the bone in the middle, the more the
/// nearer it is to that.
struct HangingPlanks : Component {
    void OnStart() override
    {
        // Places and planks are matched by index, so the children must keep their order from here
        // on.
        for (const SceneObject* plank : object().children())
            _places.push_back(plank->transform().localPosition());
    }

    void OnLateUpdate() override
    {
        const std::vector<SceneObject*>& planks = object().children();
        for (size_t i = 0; i < std::min(planks.size(), _places.size()); ++i) {
            // The share falls off as a parabola: 1 in the middle, 0.75 at 2.5 of 5, 0 at both
            // ends. Beyond them the max keeps it from turning negative.
            float away = _places[i].z / halfLength;
            float share = std::max(0.0f, 1 - away * away);
            Transform& plank = planks[i]->transform();
            // Adds to the stored place, not the present one, or the offset would pile up frame
            // after frame.
            plank.SetLocalPosition(_places[i] + bone->transform().localPosition() * share);
            plank.SetLocalRotation(Math::Slerp(Math::identity, bone->transform().localRotation(), share));
        }
    }

    Ref<SceneObject> bone;
    float halfLength = 5;
    std::vector<Vector3> _places;
};

COMPONENT(HangingPlanks).needs("bone", &HangingPlanks::bone).field("halfLength", &HangingPlanks::halfLength);
