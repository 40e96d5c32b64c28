/*
 * Keeps values and events in one map per run, keyed by GUID, where assets find their shared entry,
 * made on first use.
 */
#include "scripting/ProgressProviderAsset.h"

#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"

#include <optional>
#include <unordered_map>

ASSET(ProgressProviderAsset).base<GuidAsset>();

namespace {
struct Progress {
    std::optional<float> value; // none until it is set
    Event<float, float> onChanged;
};
} // namespace

static Progress& Shared(const std::string& guid)
{
    static PerRun<std::unordered_map<std::string, Progress>> all;
    return (*all)[guid];
}

float ProgressProviderAsset::progress() const
{
    return Shared(guid()).value.value_or(0);
}

Event<float, float>& ProgressProviderAsset::OnProgressChanged()
{
    return Shared(guid()).onChanged;
}

void ProgressProviderAsset::SetValue(float value)
{
    Progress& shared = Shared(guid());
    // An unset value differs from 0, so a first 0 is still told, with a change of 0. From 0.25 to
    // 0.75 listeners get 0.75 and 0.5.
    if (shared.value == value)
        return;
    float before = std::exchange(shared.value, value).value_or(0);
    shared.onChanged(value, value - before);
}
