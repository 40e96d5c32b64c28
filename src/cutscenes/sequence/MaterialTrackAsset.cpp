#include "engine/object/Describe.h"
#include "engine/render/ShaderValues.h"
#include "engine/sequence/SequenceTrack.h"

struct MaterialControlAsset : SequenceClip {
    float value = 1;
    std::string shaderProperty = "_";
};
RECORD(MaterialControlAsset)
    .base<SequenceClip>()
    .field("value", &MaterialControlAsset::value)
    .field("shaderProperty", &MaterialControlAsset::shaderProperty);

/// Moves a value that all shaders see: that of the last clip's name, mixed from the clips by their weights.
class MaterialTrackAsset : public ClipTrack<MaterialControlAsset> {
    void Mix(double) override
    {
        float sum = 0;
        for (const MaterialControlAsset& clip : clips)
            sum += clip.weight * clip.value;
        if (!clips.empty())
            ShaderValues::global().SetFloat(clips.back().shaderProperty, sum);
    }
};
COMPONENT(MaterialTrackAsset).field("clips", &MaterialTrackAsset::clips);
