#pragma once

#include "engine/event/Event.h"
#include "engine/math/Math.h"
#include "engine/object/SceneObject.h"

class CanvasGroup;
class Graphic;

/// A dot on the ring of the rhythm game, used again for note after note.
class MusicDotSpinner : public Component {
public:
    /// A new one, still without size. Only the heads of notes have an outline.
    void Init(Color color, bool showOutline);
    /// Shows a copy of the template, in place of the one before; nothing changes without one.
    void SetIcon(const SceneObject* icon);
    /// White in place of its colour.
    void TintBg(bool doTint);
    void Place(Vector2 point, float scale);

    /// It was hit: bounces at a place in the world, and fades.
    void BounceFadeOut(Vector3 place);
    void StopAndHide(bool tween);

    /// Nothing of it is seen any more.
    Event<MusicDotSpinner&> onGone;

    void OnCreate() override { object().SetActive(false); }

private:
    friend struct Description<MusicDotSpinner>;

    void FadeOut(float duration, float delay);

    Ref<SceneObject> _outLine;
    Ref<Graphic> _bg;
    Ref<SceneObject> _iconHolder;
    Ref<CanvasGroup> _cG; // the whole dot's
    Color _color;
};
