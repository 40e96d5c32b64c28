/*
 * Asks whether a box around the object is in sight and, when the answer changes, switches the
 * listed renderers, animations, tune targets and scene objects on or off. OnStart fixes the box,
 * OnUpdate passes it to _culling, and Show hands the answer on. An object marked as static has its
 * box looked at less often, the others in each update.
 */
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/run/Time.h"
#include "figures/stepping/AnimationStepper.h"
#include "levels/culling/InheritedCulling.h"
#include "tunes/TuneTarget.h"

/// Rests, with all that belongs to it, while the part of the scene around it is out of sight.
struct InheritedCulledObject : Component {
    static constexpr int STATIC_UPDATE_FREQUENCY = 100; // frames from one look to the next

    void OnStart() override
    {
        // Spreads the looks of static objects over the frames: id 1234 gives phase 34, so it looks
        // in frames 34, 134 and 234.
        _staticUpdatePhase = int(object().instanceId() % STATIC_UPDATE_FREQUENCY);
        if (_expandToInclude.empty())
            return;
        // Grows the box to hold the listed positions and keeps it relative to the object, so that
        // it moves along. With the object at x = 10, a box from 9 to 11 and a listed object at 15,
        // the size becomes 6 and the offset 2.
        Bounds box = CurrentBox();
        Vector3 min = box.min(), max = box.max();
        for (SceneObject* each : _expandToInclude)
            if (each) {
                min = glm::min(min, each->transform().position());
                max = glm::max(max, each->transform().position());
            }
        _size = max - min;
        _offset = (min + max) / 2.f - transform().position();
    }

    void OnEnable() override { _culling.Reenabled(); }

    void OnUpdate() override
    {
        if (!_isStatic || Time::frame() % STATIC_UPDATE_FREQUENCY == _staticUpdatePhase)
            _culling.Update(CurrentBox(), _isStatic);
        Show(_culling.IsVisible());
    }

    Bounds CurrentBox() const { return {transform().position() + _offset, _size / 2.f}; }

    void Show(bool visible)
    {
        // The first call must go through even if nothing seems to have changed, because
        // _lastVisible starts as true before the lists have been told anything.
        if (std::exchange(_inited, true) && visible == _lastVisible)
            return;
        _lastVisible = visible;
        for (Renderer* each : _renderers)
            if (each)
                each->renderingOff = !visible;
        for (AnimationStepper* each : _animations)
            if (each)
                each->SetForceRenderingOff(!visible);
        for (TuneTarget* each : _tuneTargets)
            if (each)
                each->IsVisible = visible;
        for (size_t i = 0; i < sceneObjectsToDeActivate.size(); ++i)
            if (SceneObject* each = sceneObjectsToDeActivate[i])
                each->SetActive(visible);
    }

    bool _isStatic = false;
    Vector3 _offset{0};
    Vector3 _size{0.1f};
    std::vector<Ref<SceneObject>> sceneObjectsToDeActivate;
    std::vector<Ref<SceneObject>> _expandToInclude;
    std::vector<Ref<Renderer>> _renderers;
    std::vector<Ref<AnimationStepper>> _animations;
    std::vector<Ref<TuneTarget>> _tuneTargets;

    InheritedCulling _culling;
    int _staticUpdatePhase = 0;
    bool _inited = false;
    bool _lastVisible = true;
};

COMPONENT(InheritedCulledObject)
    .field("isStatic", &InheritedCulledObject::_isStatic)
    .field("offset", &InheritedCulledObject::_offset)
    .field("size", &InheritedCulledObject::_size)
    .field("sceneObjectsToDeActivate", &InheritedCulledObject::sceneObjectsToDeActivate)
    .field("expandToInclude", &InheritedCulledObject::_expandToInclude)
    .field("renderers", &InheritedCulledObject::_renderers)
    .field("animations", &InheritedCulledObject::_animations)
    .field("tuneTargets", &InheritedCulledObject::_tuneTargets);
