/*
 * Responds when the hero enters a volume: by a wired call, by an object that appears, or by
 * materials that change from one set of values to another. The wired call repeats with each entry,
 * while the other two set a flag on the first entry and ignore later ones. The material trigger
 * also saves its flag, and its Load puts the end values in place without replaying the tweens.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "engine/event/WiredEvent.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderTweens.h"

// What happens when the hero walks into a trigger volume. Code never asks for these components, so they have no header.

/// Calls what designers wire, each time.
struct ActivateMethodTrigger : HeroVolume<> {
    void OnHeroEnter() override { _event(); }

    WiredEvent _event;
};

COMPONENT(ActivateMethodTrigger).field("event", &ActivateMethodTrigger::_event);

/// Shows an object that was hidden until then, and can let it rise. Once in a level.
struct ActivateObjectTrigger : HeroVolume<>, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        // An object that has already been brought out stays visible, because the flag and not a
        // plain false is passed on.
        if (_enableObject)
            _enableObject->SetActive(_spawned); // the hero may stand here before the level begins
        co_return;
    }

    void OnHeroEnter() override
    {
        // The exchange sets the flag and returns its old value in one step: false on the first
        // entry, which goes on, and true on later ones, which stop. Without an object the flag
        // isn't touched.
        if (!_enableObject || std::exchange(_spawned, true))
            return;
        _enableObject->SetActive(true);
        Transform& shown = _enableObject->transform();
        // The vector is an offset from where the object stands: with (0, 2, 0) an object at height
        // 3 ends at height 5. A zero vector starts no tween.
        if (!Math::Same(_enableTweenVector, Math::zero))
            Tween::Move(shown, shown.position() + _enableTweenVector, 1);
    }

    Ref<SceneObject> _enableObject;
    Vector3 _enableTweenVector{0};
    bool _spawned = false;
};

COMPONENT(ActivateObjectTrigger)
    .field("enableObject", &ActivateObjectTrigger::_enableObject)
    .field("enableTweenVector", &ActivateObjectTrigger::_enableTweenVector);

// ---- Paint that changes ----

/// One value of a material.
struct CustomShaderTweenData {
    std::string propertyName;
    // Chooses which pair below is used, the colours or the numbers; the other pair is ignored.
    bool isTweeningColour = true;
    float valueFrom = 0, valueTo = 0;
    Color colourFrom, colourTo;

    // Writes one end of the chosen pair at once: the first value when isOver is false, the last
    // one when it is true.
    void Set(ShaderValues& values, bool isOver) const
    {
        if (isTweeningColour)
            values.SetColor(propertyName, isOver ? colourTo : colourFrom);
        else
            values.SetFloat(propertyName, isOver ? valueTo : valueFrom);
    }

    Tween Start(TweenTarget owner, ShaderValues& values, float duration) const
    {
        // The starting value is written immediately, not after the delay that Play adds to the
        // returned tween. The change thus begins from the configured value, whatever the material
        // held before.
        Set(values, false);
        return isTweeningColour ? ShaderTweens::Color(owner, values, propertyName, colourTo, duration)
                                : ShaderTweens::Float(owner, values, propertyName, valueTo, duration);
    }
};

RECORD(CustomShaderTweenData)
    .field("propertyName", &CustomShaderTweenData::propertyName)
    .field("isTweeningColour", &CustomShaderTweenData::isTweeningColour)
    .field("valueFrom", &CustomShaderTweenData::valueFrom)
    .field("valueTo", &CustomShaderTweenData::valueTo)
    .field("colourFrom", &CustomShaderTweenData::colourFrom)
    .field("colourTo", &CustomShaderTweenData::colourTo);

/// One renderer; it may be hidden until its time comes.
struct CustomTweenData {
    Ref<Renderer> renderer;
    float delay = 0, duration = 0; // seconds
    // Used as the easing of the tweens.
    Curve curve;
    std::vector<CustomShaderTweenData> shaderParams;
};

RECORD(CustomTweenData)
    .field("renderer", &CustomTweenData::renderer)
    .field("delay", &CustomTweenData::delay)
    .field("duration", &CustomTweenData::duration)
    .field("curve", &CustomTweenData::curve)
    .field("shaderParams", &CustomTweenData::shaderParams);

/// Paints things anew before the hero's eyes, once in a game.
struct TriggerTween : HeroVolume<Saver> {
    void OnHeroEnter() override
    {
        if (std::exchange(_isTriggered, true))
            return;
        for (const CustomTweenData& each : _tweens)
            if (each.renderer)
                Play(each);
    }

    static void Play(const CustomTweenData& data)
    {
        SceneObject& object = data.renderer->object();
        // Start gives its tweens this same transform as owner, so this has to come before the
        // loop; inside it, each parameter would stop the tweens of those before it.
        Tween::KillAll(object.transform());
        // Each parameter gets its own tween, with the renderer's shared delay, duration and curve.
        // The object is switched on from the tween's start callback rather than here, so that it
        // can stay hidden during the delay.
        for (const CustomShaderTweenData& each : data.shaderParams)
            each.Start(object.transform(), data.renderer->OwnMaterial().values, data.duration)
                .SetDelay(data.delay)
                .SetEase(data.curve)
                .OnStart(&object, [&object] { object.SetActive(true); });
    }

    void Save(SaveData& data) override { data.SetBool("triggered", _isTriggered); }

    void Load(const SaveData& data) override
    {
        _isTriggered = data.GetBool("triggered");
        for (const CustomTweenData& tween : _tweens) {
            // Before the trigger has fired, a loaded game leaves the objects and materials as the
            // scene has them.
            if (!_isTriggered || !tween.renderer)
                continue;
            tween.renderer->object().SetActive(true);
            // Passing true writes the end values directly, so a loaded game shows the finished
            // look with no delay.
            for (const CustomShaderTweenData& each : tween.shaderParams)
                each.Set(tween.renderer->OwnMaterial().values, true);
        }
    }

    std::vector<CustomTweenData> _tweens;
    bool _isTriggered = false;
};

COMPONENT(TriggerTween).base<Saver>().field("tweens", &TriggerTween::_tweens);
