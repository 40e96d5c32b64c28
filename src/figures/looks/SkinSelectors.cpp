#include "core/contracts/Contracts.h"
#include "core/save/Guid.h"
#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/run/Random.h"

// What gives figures their looks. Nobody asks for these components, so they have no header.

using Skeletons = std::vector<Ref<Skeleton>>;

/// Puts a look together by chance, one skin of each group: all that begin with "Hair", then all with "Coat". Its
/// skeletons look alike.
struct MultiSkeletonSkinSelector : Component {
    void OnStart() override { UpdateSkin(); }

    void RandomizeSkin()
    {
        _randomIndex.clear();
        UpdateSkin();
    }

    void UpdateSkin()
    {
        for (Skeleton* skeleton : _skeletonAnimations)
            if (skeleton && !Compose(*skeleton))
                return;
    }

    /// False when a group has nobody in it.
    bool Compose(Skeleton& skeleton)
    {
        std::vector<std::vector<std::string>> groups;
        for (const std::string& baseName : _skinBaseNames) {
            groups.emplace_back();
            for (std::string& name : skeleton.skinNames())
                if (name.starts_with(baseName))
                    groups.back().push_back(std::move(name));
            if (groups.back().empty())
                return false;
        }
        if (_randomIndex.size() != groups.size()) {
            _randomIndex.clear();
            for (const auto& group : groups)
                _randomIndex.push_back(Random::Range(0, int(group.size())));
        }
        Skin merged{"merged skin", {}};
        for (size_t i = 0; i < groups.size(); ++i)
            merged.Add(*skeleton.FindSkin(groups[i][_randomIndex[i] % groups[i].size()]));
        skeleton.SetSkin(merged);
        return true;
    }

    Skeletons _skeletonAnimations;
    std::vector<std::string> _skinBaseNames;
    std::vector<int> _randomIndex; // of the one that was chosen in each group
};

COMPONENT(MultiSkeletonSkinSelector)
    .needs("skeletonAnimations", &MultiSkeletonSkinSelector::_skeletonAnimations)
    .field("skinBaseNames", &MultiSkeletonSkinSelector::_skinBaseNames)
    .call("RandomizeSkin", &MultiSkeletonSkinSelector::RandomizeSkin)
    .call("UpdateSkin", &MultiSkeletonSkinSelector::UpdateSkin);

/// Gives its skeletons one skin, by chance.
struct RandomSkeletonSkinSelector : Component {
    void OnStart() override
    {
        const std::vector<std::string> names = _skeletonAnimations.front()->skinNames();
        const std::string& name =
            names[size_t(Random::Range(_includeDefaultAsValidSkin ? 0 : 1, int(names.size()))) %
                  names.size()];
        for (Skeleton* each : _skeletonAnimations)
            if (each)
                each->SetSkin(name);
    }

    Skeletons _skeletonAnimations;
    bool _includeDefaultAsValidSkin = false;
};

COMPONENT(RandomSkeletonSkinSelector)
    .needs("skeletonAnimations", &RandomSkeletonSkinSelector::_skeletonAnimations)
    .field("includeDefaultAsValidSkin", &RandomSkeletonSkinSelector::_includeDefaultAsValidSkin);

/// Changes a figure's skin for good.
struct TriggerSkinChange : Saver, ITriggerEffect {
    void Trigger() override
    {
        if (!_skeletonAnimation)
            return;
        _skeletonAnimation->SetSkin(_skinName);
        _hasTriggered = true;
    }

    void Save(SaveData& data) override { data.SetBool("hasTriggered", _hasTriggered); }
    void Load(const SaveData& data) override
    {
        if (data.GetBool("hasTriggered"))
            Trigger();
    }

    Ref<Skeleton> _skeletonAnimation;
    SkinName _skinName;
    bool _hasTriggered = false;
};

COMPONENT(TriggerSkinChange)
    .base<Saver>()
    .needs("skeletonAnimation", &TriggerSkinChange::_skeletonAnimation)
    .needs("skinName", &TriggerSkinChange::_skinName);

/// What it names is loaded with its scene, and not when the first such figure appears.
struct SkeletonPreloader : Component {
    std::vector<Ref<SkeletonData>> _skeletonsToLoad;
};

COMPONENT(SkeletonPreloader).field("skeletonsToLoad", &SkeletonPreloader::_skeletonsToLoad);

/// Paints its skeletons with one of some materials, or leaves them as they are; each has the same chance.
struct RandomCharacterMaterial : Component {
    void OnStart() override
    {
        int chosen = Random::Range(-1, int(_materials.size()));
        for (Skeleton* each : _skeletonAnimations)
            if (each && chosen >= 0)
                each->SetMaterial(_materials[size_t(chosen)]);
    }

    Skeletons _skeletonAnimations;
    std::vector<Ref<Material>> _materials;
};

COMPONENT(RandomCharacterMaterial)
    .needs("skeletonAnimations", &RandomCharacterMaterial::_skeletonAnimations)
    .field("materials", &RandomCharacterMaterial::_materials);
