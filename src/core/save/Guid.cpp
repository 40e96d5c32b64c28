#include "core/save/Guid.h"

#include "engine/object/Describe.h"

#include <random>

COMPONENT(GuidComponent).field("guid", &GuidComponent::_guid);
COMPONENT(TemplateGuidComponent).base<GuidComponent>();
ASSET(GuidAsset).field("guid", &GuidAsset::_guid);
COMPONENT(Saver).field("guid", &Saver::_guid);
COMPONENT(DisableStateSaveable).base<Saver>();

std::string NewGuid()
{
    // Not the game's own chance: identities must differ between runs that play the same.
    static std::mt19937_64 chance = [] {
        std::random_device source; // too slow to be asked each time
        std::seed_seq seed{source(), source(), source(), source(), source(), source(), source(), source()};
        return std::mt19937_64(seed);
    }();
    static const char* const digits = "0123456789abcdef";
    std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& c : guid) {
        uint64_t value = chance() & 15;
        if (c == 'x')
            c = digits[value];
        else if (c == 'y')
            c = digits[8 | (value & 3)];
    }
    return guid;
}

const std::string& GuidComponent::guid()
{
    if (!_guid.empty())
        return _guid;
    if (!_made.empty())
        return _made;
    if (GuidComponent* above = Above())
        _made = above->guid() + object().path().substr(above->object().path().size());
    else
        GenerateGuid();
    return _made;
}

GuidComponent* GuidComponent::Above() const
{
    if (!object().parent() || Get<IMadeBySave>())
        return nullptr;
    return object().parent()->GetInParents<GuidComponent>(true);
}

std::string GuidOf(const SceneObject& object)
{
    auto* component = object.Get<GuidComponent>();
    return component ? component->guid() : std::string();
}

std::string Saver::identifier() const
{
    if (!_guid)
        _guid = Get<GuidComponent>();
    return _guid ? _guid->guid() : std::string();
}

void DisableStateSaveable::Save(SaveData& data)
{
    data.SetBool("Active", object().activeSelf());
}

void DisableStateSaveable::Load(const SaveData& data)
{
    object().SetActive(data.GetBool("Active", object().activeSelf()));
}
