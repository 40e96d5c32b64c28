#include "movement/mover/CharacterAnimation.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"

COMPONENT(CharacterAnimation).field("anim", &CharacterAnimation::_anim);

void CharacterAnimation::SetVisible(bool visible)
{
    object().SetActive(visible);
}
