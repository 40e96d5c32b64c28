#pragma once

#include <functional>

class Component;
class SceneObject;
struct Field;

/// Takes away every component at or below `root` that lacks something it can't live without, and then those that
/// needed it. `mayStay` hears of each field that is empty, and can keep its component nevertheless.
void RemoveIncomplete(SceneObject& root, const std::function<bool(Component&, const Field&)>& mayStay);
