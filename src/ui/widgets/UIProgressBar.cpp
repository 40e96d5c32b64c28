/*
 * Shows a share either through the fill amount of an image or through the scale of an object along
 * one axis.
 */
#include "ui/widgets/UIProgressBar.h"

#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"

COMPONENT(UIFillProgressBar).needs("fillingImage", &UIFillProgressBar::_fillingImage);

COMPONENT(UIScalingProgressBar)
    .needs("scalingObject", &UIScalingProgressBar::_scalingObject)
    .field("isBarVertical", &UIScalingProgressBar::_isBarVertical);

void UIFillProgressBar::SetFill(float percentage)
{
    _fillingImage->SetFillAmount(percentage);
}

void UIScalingProgressBar::SetFill(float percentage)
{
    // Just one axis follows the share: 0.25 on a vertical bar gives the scale (1, 0.25, 1).
    _scalingObject->transform().SetLocalScale(_isBarVertical ? Vector3(1, percentage, 1)
                                                             : Vector3(percentage, 1, 1));
}
