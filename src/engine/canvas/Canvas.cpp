#include "engine/canvas/Canvas.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CanvasPainter.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/GraphicRaycaster.h"
#include "engine/canvas/Mask.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/layout/Layout.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/render/Material.h"
#include "engine/run/PerRun.h"
#include "engine/window/Screen.h"

#include <algorithm>
#include <cmath>

ENUM_NAMES(Canvas::Mode, {Canvas::Mode::Screen, "Screen"}, {Canvas::Mode::World, "World"})

COMPONENT(Canvas)
    .field("mode", &Canvas::_mode)
    .field("scaleFactor", &Canvas::_scaleFactor)
    .field("referenceSize", &Canvas::_referenceSize)
    .field("sortingOrder", &Canvas::_sortingOrder);

struct Canvases {
    std::vector<Canvas*> all;         // every one that was created
    std::vector<Canvas*> inDrawOrder; // the outermost ones
    bool isSorted = false;
    bool isPainting = false;
};

static PerRun<Canvases> canvases;

// ---- Which canvas is in which ----

void Canvas::OnCreate()
{
    canvases->all.push_back(this);
    OnParentChanged();
    FitToScreen();
}

void Canvas::OnDestroy()
{
    std::erase(canvases->all, this);
    std::erase(canvases->inDrawOrder, this);
}

void Canvas::OnEnable()
{
    Regroup();
    if (Canvas* around = outer())
        around->Regroup();
}

void Canvas::OnDisable()
{
    if (Canvas* around = outer())
        around->Regroup();
}

void Canvas::OnParentChanged()
{
    if (_outer)
        _outer->Regroup();
    for (Canvas* each : canvases->all)
        each->_isOuterKnown = false;
    _isOuterKnown = false;
    canvases->isSorted = false;
    if (Canvas* around = outer())
        around->Regroup();
}

Canvas* Canvas::outer() const
{
    if (!_isOuterKnown) {
        SceneObject* parent = object().parent();
        _outer = parent ? parent->GetInParents<Canvas>(true) : nullptr;
        _isOuterKnown = true;
    }
    return _outer;
}

const Canvas& Canvas::root() const
{
    const Canvas* around = outer();
    return around ? around->root() : *this;
}

static const std::vector<Canvas*>& Roots()
{
    if (!canvases->isSorted) {
        canvases->inDrawOrder.clear();
        std::copy_if(canvases->all.begin(), canvases->all.end(), std::back_inserter(canvases->inDrawOrder),
                     [](const Canvas* each) { return each->isRoot(); });
        std::stable_sort(
            canvases->inDrawOrder.begin(), canvases->inDrawOrder.end(),
            [](const Canvas* a, const Canvas* b) { return a->sortingOrder() < b->sortingOrder(); });
        canvases->isSorted = true;
    }
    return canvases->inDrawOrder;
}

void Canvas::RepaintBelow(const SceneObject& object)
{
    for (Canvas* each : canvases->all)
        if (each->object().IsBelow(object))
            each->Repaint();
    if (auto* around = object.GetInParents<Canvas>(true))
        around->Repaint();
}

void Canvas::RegroupBelow(const SceneObject& object)
{
    for (Canvas* each : canvases->all)
        if (each->object().IsBelow(object))
            each->Regroup();
    if (auto* around = object.GetInParents<Canvas>(true))
        around->Regroup();
}

// ---- Size ----

void Canvas::SetReferenceSize(Vector2 size)
{
    _referenceSize = size;
    _fittedTo = Vector2(-1);
}

void Canvas::SetSortingOrder(int order)
{
    _sortingOrder = order;
    canvases->isSorted = false;
}

float Canvas::scaleFactor() const
{
    const Canvas& root = this->root();
    if (root._mode == Mode::World || root._referenceSize.x <= 0 || root._referenceSize.y <= 0)
        return root._scaleFactor;
    Vector2 share = Screen::size() / root._referenceSize;
    return std::max(0.01f, std::min(share.x, share.y));
}

Rect Canvas::pixelRect() const
{
    const Canvas& root = this->root();
    Vector2 size = root._mode == Mode::Screen ? Screen::size() : root.rectTransform().size();
    return {0, 0, size.x, size.y};
}

void Canvas::FitToScreen()
{
    if (_mode != Mode::Screen || !isRoot() || _fittedTo == Screen::size())
        return;
    _fittedTo = Screen::size();
    float scale = scaleFactor();
    RectTransform& rect = rectTransform();
    rect.SetSize(_fittedTo / scale);
    transform().SetLocalScale(Vector3(scale));
    transform().SetPose(Vector3(_fittedTo * rect.pivot(), 0), Math::identity);
}

// ---- Painting ----

void Canvas::Collect()
{
    _items.clear();
    _isCollected = true;
    SceneObject* parent = object().parent();
    auto* group = parent ? parent->GetInParents<CanvasGroup>(true) : nullptr;
    auto* mask = parent ? parent->GetInParents<Mask>(true) : nullptr;
    Collect(object(), group, mask);
}

void Canvas::Collect(SceneObject& object, CanvasGroup* group, Mask* mask)
{
    if (!object.activeInHierarchy())
        return;
    Canvas* inner = nullptr;
    Graphic* graphic = nullptr;
    Mask* maskBelow = mask;
    for (Component* each : object.components()) {
        if (auto* found = dynamic_cast<Graphic*>(each))
            graphic = found->enabled() ? found : graphic;
        else if (auto* found = dynamic_cast<CanvasGroup*>(each))
            group = found;
        else if (auto* found = dynamic_cast<Mask*>(each))
            maskBelow = found->enabled() ? found : mask;
        else if (auto* found = dynamic_cast<Canvas*>(each))
            inner = found != this ? found : nullptr;
    }
    if (inner) {
        _items.push_back({nullptr, inner, nullptr, nullptr});
        return;
    }
    if (graphic)
        _items.push_back({graphic, nullptr, group, mask});
    for (SceneObject* child : object.children())
        Collect(*child, group, maskBelow);
}

static uint32_t PlaceVersion(const Graphic& graphic, const Mask* mask)
{
    return graphic.rectTransform().version() + (mask ? mask->rectTransform().version() : 0);
}

bool Canvas::HasMoved() const
{
    return std::any_of(_items.begin(), _items.end(), [](const Item& item) {
        return item.graphic && PlaceVersion(*item.graphic, item.mask) != item.version;
    });
}

void Canvas::Paint()
{
    if (!_isCollected)
        Collect();
    else if (_isPainted && !HasMoved())
        return;
    _isPainted = true;

    size_t count = 1;
    for (const Item& item : _items)
        count += item.canvas ? 1 : 0;
    _lists.resize(count);
    for (DrawList& list : _lists)
        list.Clear();

    Matrix4 fromWorld = glm::inverse(transform().matrix());
    CanvasPainter painter(_lists[0]);
    const CanvasGroup* group = nullptr;
    const Mask* mask = nullptr;
    float alpha = 1;
    for (Item& item : _items) {
        if (item.canvas) {
            ++painter._list;
            continue;
        }
        if (!item.graphic)
            continue;
        if (item.group != group) {
            group = item.group;
            alpha = group ? group->totalAlpha() : 1;
        }
        if (item.mask != mask) {
            mask = item.mask;
            painter._isClipped = mask;
            painter._clip = mask ? mask->AreaIn(fromWorld) : Rect{};
        }
        item.version = PlaceVersion(*item.graphic, item.mask);
        painter._toCanvas = fromWorld * item.graphic->transform().matrix();
        painter._tint = item.graphic->tint();
        painter._tint.a *= alpha;
        painter._material = item.graphic->material();
        if (painter._tint.a > 0)
            item.graphic->Paint(painter);
    }
}

void Canvas::Draw()
{
    if (!isActiveAndEnabled())
        return;
    Paint();
    auto hand = [&](const DrawList& list) {
        if (list.parts.empty())
            return;
        if (mode() == Mode::Screen)
            Drawing::OnScreen(list, transform().matrix());
        else
            Drawing::InWorld(list, transform().matrix(), object().layer(), root()._sortingOrder);
    };
    size_t next = 0;
    hand(_lists[next++]);
    for (const Item& item : _items) {
        if (!item.canvas)
            continue;
        item.canvas->Draw();
        hand(_lists[next++]);
    }
}

void Canvas::DrawAll()
{
    for (Canvas* each : std::vector(canvases->all))
        each->FitToScreen();
    Layout::RebuildMarked();
    canvases->isPainting = true;
    for (Canvas* each : std::vector(Roots())) // texts tell of their changes as they are painted
        each->Draw();
    canvases->isPainting = false;
}

bool Canvas::isRebuildingLayout()
{
    return Layout::isRebuilding();
}

bool Canvas::isRebuildingGraphics()
{
    return canvases->isPainting;
}

// ---- What is under the pointer ----

bool Canvas::ToWorld(Vector2 screenPoint, Vector3& worldPoint) const
{
    if (mode() == Mode::Screen) {
        worldPoint = Vector3(screenPoint, 0);
        return true;
    }
    Camera* camera = Camera::main();
    if (!camera)
        return false;
    Ray ray = camera->ScreenRay(screenPoint);
    Vector3 normal = transform().forward();
    float steepness = glm::dot(ray.direction, normal);
    if (std::abs(steepness) < 1e-5f)
        return false;
    float distance = glm::dot(transform().position() - ray.origin, normal) / steepness;
    worldPoint = ray.At(distance);
    return distance >= 0;
}

void Canvas::HitTest(Vector2 screenPoint, std::vector<RaycastHit>& hits)
{
    HitTest(screenPoint, false, hits);
}

void Canvas::HitTest(Vector2 screenPoint, bool innerToo, std::vector<RaycastHit>& hits)
{
    Vector3 point;
    if (!isActiveAndEnabled() || !ToWorld(screenPoint, point))
        return;
    if (!_isCollected)
        Collect();
    Matrix4 fromWorld = glm::inverse(transform().matrix());
    auto* raycaster = Get<GraphicRaycaster>();
    bool isOpen = !innerToo || (raycaster && raycaster->enabled());
    for (size_t i = _items.size(); i-- > 0;) {
        const Item& item = _items[i];
        if (item.canvas && innerToo)
            item.canvas->HitTest(screenPoint, true, hits);
        if (!isOpen || !item.graphic || !item.graphic->raycastTarget())
            continue;
        if (!item.graphic->rectTransform().rect().Contains(item.graphic->transform().ToLocal(point)))
            continue;
        if (item.group && !item.group->isHit())
            continue;
        if (item.mask && !item.mask->AreaIn(fromWorld).Contains(Math::Transform(fromWorld, point)))
            continue;
        hits.push_back({&item.graphic->object(), 0});
    }
}

std::vector<RaycastHit> Canvas::HitTestAll(Vector2 screenPoint)
{
    std::vector<RaycastHit> hits;
    const std::vector<Canvas*>& roots = Roots();
    for (size_t i = roots.size(); i-- > 0;)
        roots[i]->HitTest(screenPoint, true, hits);
    return hits;
}
