#pragma once

#include "engine/object/SceneObject.h"

#include <unordered_map>

/// Parts of an object, and what is copied in place of each. It takes over the part's name and place.
using OtherParts = std::unordered_map<const SceneObject*, const SceneObject*>;

/// A copy that sleeps, with some parts replaced. Whoever referred to such a part, or to something of it, refers to its
/// like in what has taken its place.
SceneObject& CopyWithOtherParts(const SceneObject& original, SceneObject* parent, const OtherParts& others);
