#pragma once

#include "engine/canvas/RectTransform.h"
#include "engine/math/Math.h"
#include "engine/render/DrawList.h"

#include <vector>

class CanvasGroup;
class Graphic;
class Mask;
struct RaycastHit;

/// Shows the graphics on and below its object, in hierarchy order: pictures, texts and controls, each in the
/// rectangle of its RectTransform. A canvas inside another is drawn at its place in that order; giving one to each
/// part that changes by itself spares the others from being painted anew.
class Canvas : public Component {
public:
    enum class Mode {
        Screen, // covers the screen; world units are pixels, from the lower left
        World,  // stands in the scene where its object is
    };

    /// Of the outermost canvas, as are scale factor and pixels.
    Mode mode() const { return root()._mode; }

    /// Pixels in one unit of a screen canvas. With a reference size it follows the screen, so that a
    /// rectangle of that size always fits in.
    float scaleFactor() const;
    void SetReferenceSize(Vector2 size);

    /// The pixels of the screen that it covers.
    Rect pixelRect() const;

    /// Of outermost canvases: a higher one is drawn later.
    int sortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order);

    bool isRoot() const { return !outer(); }
    const Canvas& root() const;
    RectTransform& rectTransform() const { return RectTransform::Of(object()); }

    /// True only while canvases do that, late in the frame.
    static bool isRebuildingLayout();
    static bool isRebuildingGraphics();

    /// The point of the canvas that is seen at a point of the screen. False when there is none.
    bool ToWorld(Vector2 screenPoint, Vector3& worldPoint) const;

    /// The graphics of this canvas at a point of the screen, the frontmost first.
    void HitTest(Vector2 screenPoint, std::vector<RaycastHit>& hits);
    /// The same for all canvases that have an enabled raycaster.
    static std::vector<RaycastHit> HitTestAll(Vector2 screenPoint);

    /// The frame's part: fits canvases to the screen, rebuilds layouts, paints what changed and hands it all
    /// to the renderer.
    static void DrawAll();

    // ---- What graphics tell ----

    void Repaint() { _isPainted = false; }
    /// Something came, went or changed its place in the order.
    void Regroup() { _isCollected = _isPainted = false; }
    /// The same for all canvases that show something at or below an object.
    static void RepaintBelow(const SceneObject& object);
    static void RegroupBelow(const SceneObject& object);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnParentChanged() override;

private:
    friend struct Description<Canvas>;

    /// A graphic, or a canvas inside this one.
    struct Item {
        Ref<Graphic> graphic;
        Ref<Canvas> canvas;
        Ref<CanvasGroup> group; // the innermost around it
        Ref<Mask> mask;
        uint32_t version = 0; // of its place and size when it was painted
    };

    Canvas* outer() const;
    void FitToScreen();
    void Collect();
    void Collect(SceneObject& object, CanvasGroup* group, Mask* mask);
    bool HasMoved() const;
    void Paint();
    void Draw();
    void HitTest(Vector2 screenPoint, bool innerToo, std::vector<RaycastHit>& hits);

    Mode _mode = Mode::Screen;
    float _scaleFactor = 1;
    Vector2 _referenceSize{0};
    int _sortingOrder = 0;

    mutable Ref<Canvas> _outer;
    mutable bool _isOuterKnown = false;
    Vector2 _fittedTo{-1};
    std::vector<Item> _items;
    std::vector<DrawList> _lists; // one before, between and after the inner canvases
    bool _isCollected = false;
    bool _isPainted = false;
};
