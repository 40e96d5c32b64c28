#pragma once

#include "core/contracts/Contracts.h"
#include "core/save/Guid.h"

/// A progress that some part of the game sets and others show. All assets of one GUID are the same one, for
/// the whole run.
class ProgressProviderAsset : public GuidAsset, public IProgressProvider {
public:
    float progress() const override;
    Event<float, float>& OnProgressChanged() override;
    void SetValue(float value);
};
