/*
 * Reduces objects, particles, shader keywords and materials when the graphics setting is `Low`,
 * and gives the full form at any other value. Each component calls `Follow` when it is enabled,
 * which applies the present setting and subscribes to changes, and `StopFollowing` when it is
 * disabled. So each handler must be ready to run before `Follow`, and must bear being called
 * repeatedly with the same value.
 */
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/run/Log.h"
#include "text/settings/SettingsManager.h"

#include <algorithm>
#include <random>

// What is simpler at low graphics. Each shows at once what the player's setting says, and follows it while it is
// enabled. Nobody asks for these components, so they have no header.

template <class T>
static void Follow(T* adjuster, void (T::*onChanged)(SettingsGraphicEnum))
{
    (adjuster->*onChanged)(SettingsManager::graphics);
    // The event tells of changes only, hence the direct call before it.
    SettingsManager::OnGraphicsChanged().Add(adjuster, onChanged);
}

// Needs the same object and method as `Follow`, since the pair identifies the subscription.
template <class T>
static void StopFollowing(T* adjuster, void (T::*onChanged)(SettingsGraphicEnum))
{
    SettingsManager::OnGraphicsChanged().Remove(adjuster, onChanged);
}

/// Fires without smoke.
struct FireSpotSmokeDisablers : Component {
    void OnEnable() override { Follow(this, &FireSpotSmokeDisablers::OnSettingsUpdated); }
    // The smoke stays as the last setting left it.
    void OnDisable() override { StopFollowing(this, &FireSpotSmokeDisablers::OnSettingsUpdated); }

    void OnSettingsUpdated(SettingsGraphicEnum graphics)
    {
        for (SceneObject* each : smokeParticles)
            if (each)
                each->SetActive(graphics != SettingsGraphicEnum::Low);
    }

    std::vector<Ref<SceneObject>> smokeParticles;
};

COMPONENT(FireSpotSmokeDisablers).field("smokeParticles", &FireSpotSmokeDisablers::smokeParticles);

/// Four of five things are left out, always the same ones.
struct SceneObjectDisabler : Component {
    void OnEnable() override
    {
        // Replaces whatever the scene has put into `objects`, and does so at each enabling, as
        // children may have come or gone. It must precede `Follow`, which may choose from the list
        // at once.
        if (allChildren)
            PopulateObjectsWithChildren();
        Follow(this, &SceneObjectDisabler::OnSettingUpdated);
    }

    void OnDisable() override { StopFollowing(this, &SceneObjectDisabler::OnSettingUpdated); }

    void OnSettingUpdated(SettingsGraphicEnum graphics)
    {
        bool isLow = graphics == SettingsGraphicEnum::Low;
        // Chosen once, when low graphics first apply, and kept, so that the same objects come back
        // later. Indices already set in the scene are used as they are. Until there is a choice,
        // the loop below touches nothing.
        if (isLow && _selectedIndices.empty())
            SelectObjectsForLow();
        // The indices may be older than the list, so those beyond its end are skipped.
        for (int index : _selectedIndices)
            if (index >= 0 && index < int(objects.size()) && objects[size_t(index)])
                objects[size_t(index)]->SetActive(!isLow);
    }

    void PopulateObjectsWithChildren()
    {
        const auto& children = object().children();
        objects.assign(children.begin(), children.end());
    }

    void SelectObjectsForLow()
    {
        int count = int(objects.size());
        std::vector<int> all(objects.size());
        for (int i = 0; i < count; ++i)
            all[size_t(i)] = i;
        // The fixed seed gives the same order for the same number of objects. The standard lays
        // down this generator's numbers exactly but not how `std::shuffle` uses them, so shuffling
        // by hand keeps the choice equal on all platforms.
        std::minstd_rand chance(12345);
        // Each round swaps the last of the first `left` places with a random one among them, then
        // leaves it alone.
        for (int left = count; left >= 2; --left)
            std::swap(all[size_t(left - 1)], all[chance() % size_t(left)]);
        // Eight tenths, rounded up: of 10 objects 8 go, of 6 it is 5, and of 4 or fewer all go.
        // Without objects the choice stays empty and is tried again next time.
        all.resize(size_t(count * 8 + 9) / 10);
        _selectedIndices = std::move(all);
    }

    bool allChildren = false;
    std::vector<Ref<SceneObject>> objects;
    std::vector<int> _selectedIndices;
};

COMPONENT(SceneObjectDisabler)
    .field("allChildren", &SceneObjectDisabler::allChildren)
    .field("objects", &SceneObjectDisabler::objects)
    .field("selectedIndices", &SceneObjectDisabler::_selectedIndices);

/// Fewer particles.
struct ParticlePerformanceAdjuster : Component {
    // Applies to both rate and duration. An emitting system with 40 a second over 8 seconds drops
    // to 10 over 2, so one run yields 20 particles instead of 320.
    static constexpr float LOW_SHARE = 0.25f;

    struct Original {
        Ref<ParticleSystem> system;
        float rate = 0, duration = 0;
    };

    void OnEnable() override
    {
        // Read anew at each enabling, which works because `OnDisable` has put the true values
        // back. `Follow` comes last, as it scales them immediately.
        originalValues.clear();
        for (ParticleSystem* each : particles)
            if (each)
                originalValues.push_back({each, each->rateOverTime, each->duration});
        Follow(this, &ParticlePerformanceAdjuster::OnSettingUpdated);
    }

    void OnDisable() override
    {
        StopFollowing(this, &ParticlePerformanceAdjuster::OnSettingUpdated);
        for (const Original& each : originalValues)
            if (each.system) {
                // Stopped before its values return, and not played again here.
                each.system->Stop();
                Set(each, 1);
            }
    }

    void OnSettingUpdated(SettingsGraphicEnum graphics)
    {
        for (const Original& each : originalValues) {
            if (!each.system)
                continue;
            // Rate and duration change while the system stands still. Clearing also removes
            // particles of the former setting, so that the new amount shows at once.
            each.system->Stop();
            each.system->Clear();
            Set(each, graphics == SettingsGraphicEnum::Low ? LOW_SHARE : 1);
            each.system->Play();
        }
    }

    static void Set(const Original& original, float share)
    {
        // Calculated from the remembered values, not the present ones; otherwise low graphics
        // applied twice would leave a sixteenth.
        original.system->duration = original.duration * share;
        // A system that doesn't emit by itself keeps its full rate, though its duration is still
        // cut.
        original.system->rateOverTime = original.rate * (original.system->emits ? share : 1);
    }

    std::vector<Ref<ParticleSystem>> particles;
    std::vector<Original> originalValues;
};

COMPONENT(ParticlePerformanceAdjuster).field("particles", &ParticlePerformanceAdjuster::particles);

/// Materials without some of their keywords.
struct ShaderParameterDisabler : Component {
    void OnEnable() override { Follow(this, &ShaderParameterDisabler::OnGraphicsChanged); }
    // The materials keep the keywords that were set last.
    void OnDisable() override { StopFollowing(this, &ShaderParameterDisabler::OnGraphicsChanged); }

    void OnGraphicsChanged(SettingsGraphicEnum graphics)
    {
        for (const std::string& each : shaderBoolProperties)
            graphics == SettingsGraphicEnum::Low ? DisableShaderProperty(each) : EnableShaderProperty(each);
    }

    void EnableShaderProperty(const std::string& name) { Set(name, true); }
    void DisableShaderProperty(const std::string& name) { Set(name, false); }

    void Set(const std::string& name, bool enabled)
    {
        for (Material* each : materials) {
            if (!each)
                continue;
            // A name the material doesn't know is reported instead of being set, with one warning
            // for each such material whenever the setting is applied.
            if (each->values.Has(name))
                each->values.SetKeyword(name, enabled);
            else
                Log::Warning("Material " + each->name() + " does not have a property named " + name);
        }
    }

    std::vector<Ref<Material>> materials;
    std::vector<std::string> shaderBoolProperties;
};

COMPONENT(ShaderParameterDisabler)
    .field("materials", &ShaderParameterDisabler::materials)
    .field("shaderBoolProperties", &ShaderParameterDisabler::shaderBoolProperties);

/// Water without the dabs of light that are painted over it.
struct WaterShaderPerformanceAdjuster : Component {
    void OnCreate() override
    {
        // Built before `OnEnable` needs them. The basis comes first in both lists, the dabs follow
        // as the second material.
        lowMaterials = {waterBasisMaterial};
        highMaterials = {waterBasisMaterial, waterDabsMaterial};
    }

    void OnEnable() override { Follow(this, &WaterShaderPerformanceAdjuster::OnGraphicsChanged); }

    void OnDisable() override
    {
        // Unlike the smoke and the keywords, the water gets its full look back when this is
        // disabled.
        StopFollowing(this, &WaterShaderPerformanceAdjuster::OnGraphicsChanged);
        OnGraphicsChanged(SettingsGraphicEnum::High);
    }

    void OnGraphicsChanged(SettingsGraphicEnum graphics)
    {
        // The whole list is replaced, so a renderer named here can't keep further materials of its
        // own.
        for (Renderer* each : meshRenderers)
            if (each)
                each->materials = graphics == SettingsGraphicEnum::Low ? lowMaterials : highMaterials;
    }

    std::vector<Ref<Renderer>> meshRenderers;
    Ref<Material> waterBasisMaterial;
    Ref<Material> waterDabsMaterial;
    std::vector<Ref<Material>> lowMaterials, highMaterials;
};

COMPONENT(WaterShaderPerformanceAdjuster)
    .field("meshRenderers", &WaterShaderPerformanceAdjuster::meshRenderers)
    .needs("waterBasisMaterial", &WaterShaderPerformanceAdjuster::waterBasisMaterial)
    .needs("waterDabsMaterial", &WaterShaderPerformanceAdjuster::waterDabsMaterial);
