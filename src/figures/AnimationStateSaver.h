#pragma once

#include "core/save/Guid.h"
#include "engine/animation/Animator.h"

#include <map>

class BaseCharacterAnimation;

/// Keeps in the save what the story does to animations. Whoever wants a state remembered sets it here. After a load
/// the trigger "reset" takes the animators there at once.
class AnimationStateSaver : public Saver {
public:
    void SetBool(const std::string& name, bool value);
    void SetFloat(const std::string& name, float value);
    void SetTrigger(const std::string& name); // isn't remembered

    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

private:
    friend struct Description<AnimationStateSaver>;

    std::vector<Ref<BaseCharacterAnimation>> _characterAnimators;
    std::vector<Ref<Animator>> _animators;
    std::map<std::string, bool> _sates;
    std::map<std::string, float> _floats;
};
