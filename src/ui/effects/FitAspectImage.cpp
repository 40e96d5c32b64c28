/*
 * Gives an image its native size and then, if asked, fits one or both sides to the canvas.
 */
#include "ui/effects/FitAspectImage.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"

COMPONENT(FitAspectImage)
    .field("fillWidth", &FitAspectImage::_fillWidth)
    .field("fillHeight", &FitAspectImage::_fillHeight);

void FitAspectImage::Resize()
{
    auto* image = Get<Image>();
    Canvas* canvas = image ? image->canvas() : nullptr;
    if (!canvas)
        return;
    image->SetPreserveAspect(true);
    image->SetNativeSize();
    Vector2 picture = image->preferredSize();
    if ((!_fillWidth && !_fillHeight) || picture.x <= 0 || picture.y <= 0)
        return;
    float aspect = picture.x / picture.y;
    Vector2 whole = canvas->rectTransform().size();
    // A picture of 200 x 100 on a canvas of 1000 x 800 becomes 1000 x 500 by width, 1600 x 800 by
    // height.
    image->rectTransform().SetSizeDelta(
        {_fillWidth ? whole.x : aspect * whole.y, _fillHeight ? whole.y : whole.x / aspect});
}
