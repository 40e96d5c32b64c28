#include "presentation/pans/CameraPannerReference.h"

#include "engine/object/Describe.h"

ASSET(CameraPannerReference).base<GuidAsset>();
