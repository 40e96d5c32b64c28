/*
 * Passes bools, floats and triggers on to two lists of animators and remembers the first two kinds
 * by name for the save. Load sends the saved values through the same setters, so the maps and the
 * animators are filled together.
 */
#include "figures/AnimationStateSaver.h"

#include "engine/object/Describe.h"
#include "figures/BaseCharacterAnimation.h"

COMPONENT(AnimationStateSaver)
    .base<Saver>()
    .field("characterAnimators", &AnimationStateSaver::_characterAnimators)
    .field("animators", &AnimationStateSaver::_animators);

// Skips empty references, so a list may have gaps.
template <class List, class Change>
static void ForEach(const List& animators, Change change)
{
    for (const auto& each : animators)
        if (each)
            change(*each);
}

void AnimationStateSaver::SetBool(const std::string& name, bool value)
{
    // Noted even if no animator takes it; a later value for the same name replaces this one.
    _sates[name] = value;
    ForEach(_characterAnimators, [&](BaseCharacterAnimation& each) { each.SetState(name, value); });
    ForEach(_animators, [&](Animator& each) { each.SetBool(name, value); });
}

void AnimationStateSaver::SetFloat(const std::string& name, float value)
{
    _floats[name] = value;
    ForEach(_characterAnimators, [&](BaseCharacterAnimation& each) { each.SetFloat(name, value); });
    ForEach(_animators, [&](Animator& each) { each.SetFloat(name, value); });
}

void AnimationStateSaver::SetTrigger(const std::string& name)
{
    ForEach(_characterAnimators, [&](BaseCharacterAnimation& each) { each.SetTrigger(name); });
    ForEach(_animators, [&](Animator& each) { each.SetTrigger(name); });
}

template <class Values>
static Json ToJson(const Values& values)
{
    Json json = Json::Object();
    for (const auto& [name, value] : values)
        json.Set(name, value);
    return json;
}

void AnimationStateSaver::Save(SaveData& data)
{
    data.SetJsonNode("states", ToJson(_sates));
    data.SetJsonNode("floats", ToJson(_floats));
}

void AnimationStateSaver::Load(const SaveData& data)
{
    // Names that the save doesn't have must not stay, or the next Save would write them. This
    // empties the maps alone; the animators keep such values.
    _sates.clear();
    _floats.clear();
    for (const auto& [name, value] : data.GetJsonNode("states").members())
        SetBool(name, value.AsBool());
    for (const auto& [name, value] : data.GetJsonNode("floats").members())
        SetFloat(name, value.AsFloat());
    // Comes last, so that the animators already have the loaded values when the trigger reaches
    // them.
    SetTrigger("reset");
}
