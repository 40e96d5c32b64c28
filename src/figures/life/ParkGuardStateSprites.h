#pragma once

#include "engine/object/Component.h"

class Sprite;

/// The signs above a guard's head.
class ParkGuardStateSprites : public Component {
public:
    Sprite* exclaimSprite() const { return _exclaimSprite; }
    Sprite* questionSprite() const { return _questionSprite; }
    Sprite* sleepSprite() const { return _sleepSprite; }

private:
    friend struct Description<ParkGuardStateSprites>;

    Ref<Sprite> _exclaimSprite; // he has seen somebody
    Ref<Sprite> _questionSprite;
    Ref<Sprite> _sleepSprite;
};
