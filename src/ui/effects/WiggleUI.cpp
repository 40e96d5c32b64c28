/*
 * Turns a transform to one angle after another by a chain of tweens: each finished swing starts
 * the next, until `_vibrato` swings are done.
 */
#include "ui/effects/WiggleUI.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"

COMPONENT(WiggleUI)
    .field("duration", &WiggleUI::_duration)
    .field("maxAngle", &WiggleUI::_maxAngle)
    .field("vibrato", &WiggleUI::_vibrato);

void WiggleUI::WiggleMe(Transform& thing, float delay, int rotation)
{
    Swing(thing, delay, rotation == fromMaxAngle ? _maxAngle : rotation, 0);
}

void WiggleUI::Swing(Transform& thing, float delay, int rotation, int count)
{
    // With the default fields the first swing takes 0.1 + 0.2 = 0.3 seconds, the second 0.2 and
    // the tenth 0.12.
    float duration = _duration / float(std::max(_vibrato, 1)) + 0.2f / float(count + 1);
    Tween::RotateLocal(thing, {0, 0, rotation}, duration)
        .SetDelay(delay)
        .SetEase(Ease::InOutQuart)
        .SetRealTime()
        .OnComplete(this, [this, &thing, count] {
            if (count + 1 < _vibrato)
                Swing(thing, 0, AngleOf(count + 1), count + 1);
        });
}

/// 30, -30, 15, -10 and so on; the last one comes to rest.
int WiggleUI::AngleOf(int swing) const
{
    if (swing == _vibrato - 1)
        return 0;
    // This divides integers, so swing 4 turns to 30 / 4 = 7 degrees.
    return (swing % 2 ? -_maxAngle : _maxAngle) / std::max(swing, 1);
}
