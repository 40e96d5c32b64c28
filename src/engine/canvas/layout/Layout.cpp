/*
 * Collects the rectangles whose layout has changed and later sizes and places what is below them.
 * A mark climbs to the top of its chain of controlled objects and waits in a list kept per run;
 * the rebuild of that list fits sizes from the innermost outward, then arranges from the outermost
 * inward, once for each axis. While a rebuild runs, a shared flag turns new marks and resize
 * notices away, so the sizes it sets itself don't queue more work.
 */
#include "engine/canvas/layout/Layout.h"

#include "engine/canvas/Graphic.h"
#include "engine/canvas/layout/LayoutGroup.h"
#include "engine/run/PerRun.h"

#include <algorithm>

struct MarkedLayouts {
    std::vector<Ref<RectTransform>> marked;
    bool isRebuilding = false;
};

static PerRun<MarkedLayouts> layouts;

static bool IsControlled(const SceneObject& object)
{
    return std::any_of(object.components().begin(), object.components().end(), [](const Component* each) {
        return each->enabled() && dynamic_cast<const LayoutController*>(each);
    });
}

void Layout::MarkForRebuild(RectTransform& rect)
{
    if (layouts->isRebuilding)
        return;
    // A change inside may change everything that fits itself around it.
    SceneObject* top = &rect.object();
    // The climb ends at the first parent without an enabled controller. A controller above such a
    // gap is not reached, even if it is an ancestor.
    while (top->parent() && IsControlled(*top->parent()))
        top = top->parent();
    auto* root = top->Get<RectTransform>();
    if (root && std::find(layouts->marked.begin(), layouts->marked.end(), root) == layouts->marked.end())
        layouts->marked.push_back(root);
}

void Layout::OnResized(RectTransform& rect)
{
    if (layouts->isRebuilding)
        return;
    SceneObject* parent = rect.object().parent();
    if (IsControlled(rect.object()) || (parent && IsControlled(*parent)))
        MarkForRebuild(rect);
}

template <class T>
static T* EnabledOn(const SceneObject& object)
{
    T* found = object.Get<T>();
    return found && found->enabled() ? found : nullptr;
}

/// The innermost first: what is around them takes their sizes into account.
static void FitToContent(SceneObject& object, int axis)
{
    if (!object.activeInHierarchy())
        return;
    for (SceneObject* child : object.children())
        FitToContent(*child, axis);
    if (auto* fitter = EnabledOn<ContentSizeFitter>(object))
        fitter->FitAlong(axis);
}

static void Arrange(SceneObject& object, int axis)
{
    if (!object.activeInHierarchy())
        return;
    if (auto* group = EnabledOn<LayoutGroup>(object))
        group->Arrange(axis);
    for (SceneObject* child : object.children())
        Arrange(*child, axis);
}

void Layout::RebuildNow(RectTransform& rect)
{
    // The flag's former value tells whether this call is the outermost. A nested call finds it set
    // and leaves it set, so marks stay shut out until the outer one ends.
    bool isOuter = !std::exchange(layouts->isRebuilding, true);
    // The width is fitted and arranged before the height is begun, because heights can depend on
    // it: a grid counts its rows from the columns that fit.
    for (int axis : {0, 1}) {
        FitToContent(rect.object(), axis);
        Arrange(rect.object(), axis);
    }
    if (isOuter)
        layouts->isRebuilding = false;
}

void Layout::RebuildMarked()
{
    // The list is emptied before the first rebuild, and entries whose rectangle has gone are
    // skipped.
    for (const Ref<RectTransform>& each : std::exchange(layouts->marked, {}))
        if (each)
            RebuildNow(*each);
}

bool Layout::isRebuilding()
{
    return layouts->isRebuilding;
}

LayoutSize Layout::SizeOf(const RectTransform& rect, int axis)
{
    LayoutSize size;
    for (Component* each : rect.object().components()) {
        if (!each->enabled())
            continue;
        if (auto* group = dynamic_cast<LayoutGroup*>(each)) {
            LayoutSize asked = group->Measure(axis);
            size.min = std::max(size.min, asked.min);
            size.preferred = std::max(size.preferred, asked.preferred);
            size.flexible = std::max(size.flexible, asked.flexible);
        } else if (auto* graphic = dynamic_cast<Graphic*>(each)) {
            size.preferred = std::max(size.preferred, graphic->preferredSize()[axis]);
        }
    }
    // Runs after the loop so that the element's word replaces the content's, even with a smaller
    // number: content preferring 80 under an element saying 50 gives 50. Zero counts as an answer;
    // only negative parts are passed over.
    if (auto* element = rect.Get<LayoutElement>(); element && element->enabled()) {
        if (element->minSize()[axis] >= 0)
            size.min = element->minSize()[axis];
        if (element->preferredSize()[axis] >= 0)
            size.preferred = element->preferredSize()[axis];
        if (element->flexibleSize()[axis] >= 0)
            size.flexible = element->flexibleSize()[axis];
    }
    // Keeps preferred from falling below min, which the sharing out in rows and columns relies on:
    // min 60 with preferred 50 becomes 60 and 60.
    size.preferred = std::max(size.min, size.preferred);
    return size;
}
