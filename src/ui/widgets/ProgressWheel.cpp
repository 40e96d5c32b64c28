/*
 * Shows progress on one or two rings by passing fill amounts to their images. The ring for the
 * maximum may be left out, in which case its share is ignored.
 */
#include "ui/widgets/ProgressWheel.h"

#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"

COMPONENT(ProgressWheel)
    .needs("countdown", &ProgressWheel::_countdown)
    .field("maxCountdown", &ProgressWheel::_maxCountdown);

void ProgressWheel::SetFill(float percentage, float maxPercentage)
{
    _countdown->SetFillAmount(percentage);
    if (_maxCountdown)
        _maxCountdown->SetFillAmount(maxPercentage);
}

void ProgressWheel::SetActive(bool active)
{
    object().SetActive(active);
}
