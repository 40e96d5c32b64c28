/*
 * Registers the asset with a check that reports a problem when no scene's `CameraPanner` refers to
 * it by name.
 */
#include "presentation/pans/CameraPannerReference.h"

#include "engine/assets/AuthoredNames.h"
#include "engine/object/Describe.h"

ASSET(CameraPannerReference).base<GuidAsset>().check(&CameraPannerReference::Check);

void CameraPannerReference::Check(FieldReader& reader) const
{
    if (!IsAuthored({"CameraPanner.cameraIdReference"}, "pans/" + name()))
        reader.Problem("shows nothing: no scene has a CameraPanner for it");
}
