#pragma once

#include "core/save/Guid.h"

/// Names one camera pan of a level, so that dialogues and cutscenes can ask for it from wherever they are.
class CameraPannerReference : public GuidAsset {
private:
    friend struct Description<CameraPannerReference>;

    void Check(FieldReader& reader) const;
};
