#pragma once

class SceneObject;

/// Shows an icon, made of a template, in place of all that the holder has; nothing when there is none.
SceneObject* FillIconHolder(SceneObject& holder, const SceneObject* icon);
