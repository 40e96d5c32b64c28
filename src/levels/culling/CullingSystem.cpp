#include "levels/culling/CullingSystem.h"

#include "core/messages/PlayerMessages.h"
#include "engine/camera/CameraBrain.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "levels/culling/GameplayRootObject.h"
#include "levels/culling/ICullable.h"

COMPONENT(CullingSystem);

static constexpr float OFFSET = 0.1f; // beyond the picture's edge, in clip space
static constexpr size_t BATCH = 32;   // times eight boxes
static constexpr uint8_t UNKNOWN = 2;

static PerRun<Ref<CullingSystem>> known;

/// None only while the program ends.
CullingSystem* CullingSystem::Instance()
{
    if (!*known && !Scenes::isQuitting()) {
        SceneObject& object = SceneObject::Create("CullingSystem");
        Scenes::Keep(object);
        *known = &object.Add<CullingSystem>();
    }
    return *known;
}

void CullingSystem::OnEnable()
{
    CameraBrain::onUpdated().Add(this, &CullingSystem::OnCameraUpdated);
    Messenger::AddPersistentListener<NPlayerPositionChange, &CullingSystem::OnPlayerPositionChange>(this);
}

void CullingSystem::OnDisable()
{
    CameraBrain::onUpdated().Remove(this, &CullingSystem::OnCameraUpdated);
    Messenger::RemoveListener<NPlayerPositionChange, &CullingSystem::OnPlayerPositionChange>(this);
    _job.Complete();
    _targetCam = nullptr;
    _cullables.clear();
    _previousCullables.clear();
    _previousCullablesSet.clear();
    _gameplayObjects.clear();
    if (*known == this)
        *known = nullptr;
}

// ---- Who takes part ----

void CullingSystem::AddCullable(ICullable& cullable)
{
    CullingSystem* self = Instance();
    if (!self)
        return;
    self->_cullables.push_back(&cullable);
    self->_isDirty = true;
    if (self->_isCullingPaused)
        cullable.SetVisible(false);
}

void CullingSystem::RemoveCullable(ICullable& cullable)
{
    CullingSystem* self = *known;
    if (!self)
        return;
    for (std::vector<ICullable*>* list : {&self->_cullables, &self->_previousCullables})
        if (auto found = std::find(list->begin(), list->end(), &cullable); found != list->end())
            *found = nullptr;
    self->_previousCullablesSet.erase(&cullable);
    self->_pausedCullingCachedState.erase(&cullable);
}

void CullingSystem::AddGameplayCullable(GameplayRootObject& root)
{
    if (CullingSystem* self = Instance())
        self->_gameplayObjects.push_back(&root);
}

void CullingSystem::RemoveGameplayCullable(const GameplayRootObject& root)
{
    if (CullingSystem* self = *known)
        std::erase_if(self->_gameplayObjects, [&](const auto& each) { return !each || each == &root; });
}

void CullingSystem::SetWaterLine(float y)
{
    if (CullingSystem* self = Instance())
        self->_waterLineY = y - 0.1f;
}

// ---- Pauses ----

bool CullingSystem::isPaused()
{
    return *known && (*known)->_isCullingPaused;
}

void CullingSystem::CullEverythingAndDisableCulling()
{
    CullingSystem* self = Instance();
    if (!self || std::exchange(self->_isCullingPaused, true))
        return;
    self->_pausedCullingCachedState.clear();
    for (ICullable* each : self->_cullables)
        if (each) {
            self->_pausedCullingCachedState[each] = each->IsVisible();
            each->SetVisible(false);
        }
}

void CullingSystem::ReenableCulling()
{
    CullingSystem* self = *known;
    if (!self || !std::exchange(self->_isCullingPaused, false))
        return;
    for (ICullable* each : self->_cullables)
        if (each) {
            auto before = self->_pausedCullingCachedState.find(each);
            each->SetVisible(before == self->_pausedCullingCachedState.end() || before->second);
        }
    self->_pausedCullingCachedState.clear();
    self->_isDirty = true;
}

// ---- Questions ----

bool CullingSystem::isReady()
{
    return *known && !(*known)->_previousCullables.empty();
}

bool CullingSystem::IsActiveCullable(const ICullable* cullable)
{
    return *known && (*known)->_previousCullablesSet.count(cullable);
}

ICullable* CullingSystem::GetBoundingCullable(Vector3 min, Vector3 max)
{
    if (!*known)
        return nullptr;
    ICullable* smallest = nullptr;
    float least = 0;
    for (ICullable* each : (*known)->_previousCullables) {
        if (!each || !each->Encloses(min, max))
            continue;
        Vector3 extents = each->bounds().extents;
        float size = glm::dot(extents, extents);
        if (!smallest || size < least) {
            smallest = each;
            least = size;
        }
    }
    return smallest;
}

bool CullingSystem::IsVisible(const Bounds& box)
{
    CullingSystem* self = Instance();
    if (!self || !self->_targetCam)
        return true;
    return !self->_isCullingPaused && self->CurrentFrustum(false).Sees(box);
}

const Frustum& CullingSystem::CurrentFrustum(bool force)
{
    if (std::exchange(_frustumFrame, Time::frame()) != Time::frame() || force)
        _frustum = _targetCam->frustum(OFFSET);
    return _frustum;
}

// ---- Each camera update ----

void CullingSystem::OnCameraUpdated(CameraBrain& brain)
{
    auto* camera = brain.Get<Camera>();
    if (!camera || camera != Camera::main())
        return;
    _targetCam = camera;
    ReadCullingResults();
    UpdateDirtyCullables();
    CalculateVisibility();
    if (HasCut())
        ReadCullingResults();
}

void CullingSystem::ReadCullingResults()
{
    if (_previousCullables.empty())
        return;
    _job.Complete();
    if (_isCullingPaused)
        _previousCullables.clear();
    for (size_t i = 0; i < _previousCullables.size(); ++i)
        if (std::exchange(_applied[i], _results[i]) != _results[i] && _previousCullables[i])
            _previousCullables[i]->SetVisible(_results[i]);
    for (size_t i = 0; !_isCullingPaused && i < _gameplayObjects.size(); ++i)
        if (GameplayRootObject* each = _gameplayObjects[i])
            each->CheckDistance(_playerPosition);
}

void CullingSystem::OnPlayerPositionChange(NPlayerPositionChange& message)
{
    _playerPosition = message.position;
}

/// After a jump to another view, what was found for the old one would leave holes for a frame.
bool CullingSystem::HasCut()
{
    const Transform& eye = _targetCam->transform();
    Vector3 from = std::exchange(_eye, eye.position()), before = std::exchange(_forward, eye.forward());
    return glm::distance(from, _eye) > 0.5f || glm::dot(before, _forward) < 0.999f;
}

void CullingSystem::UpdateDirtyCullables()
{
    if (_isCullingPaused || !_isDirty)
        return;
    for (size_t i = 0; i < _cullables.size();)
        if (_cullables[i]) {
            ++i;
        } else {
            _cullables[i] = _cullables.back();
            _cullables.pop_back();
        }
    _previousCullables = _cullables;
    _previousCullablesSet = {_cullables.begin(), _cullables.end()};
    _bounds.resize((_cullables.size() + EightBoxes::count - 1) / EightBoxes::count);
    for (size_t i = 0; i < _cullables.size(); ++i)
        _bounds[i / EightBoxes::count].Set(i % EightBoxes::count, CullingBox(*_cullables[i]));
    _results.resize(_bounds.size() * EightBoxes::count);
    _applied.assign(_cullables.size(), UNKNOWN);
    _isDirty = false;
}

/// Without what is under water; all of it there leaves a flat box on the water.
Bounds CullingSystem::CullingBox(const ICullable& cullable) const
{
    Bounds box = cullable.bounds();
    if (cullable.drawBelowWaterLine() || _waterLineY < box.min().y)
        return box;
    float height = std::max(box.max().y - _waterLineY, 0.1f);
    box.center.y = _waterLineY + height / 2;
    box.extents.y = height / 2;
    return box;
}

void CullingSystem::CalculateVisibility()
{
    if (_isCullingPaused || _previousCullables.empty())
        return;
    auto test = [frustum = CurrentFrustum(true), boxes = _bounds.data(),
                 results = _results.data()](size_t begin, size_t end) {
        for (size_t i = begin; i < end; ++i)
            boxes[i].Test(frustum, results + i * EightBoxes::count);
    };
    _job.Schedule(_bounds.size(), BATCH, test);
}

void CullingSystem::EightBoxes::Set(size_t index, const Bounds& box)
{
    for (int axis = 0; axis < 3; ++axis) {
        center[axis][index] = box.center[axis];
        extents[axis][index] = box.extents[axis];
    }
}

/// As Frustum::Sees does it, but all sides of all boxes without a choice on the way.
void CullingSystem::EightBoxes::Test(const Frustum& frustum, uint8_t* results) const
{
    float least[count] = {};
    for (int side = Frustum::Left; side <= Frustum::Far; ++side) {
        const Vector4 plane = frustum.plane(Frustum::Side(side));
        const Vector3 reach = glm::abs(Vector3(plane));
        for (size_t i = 0; i < count; ++i) {
            float inside = plane.x * center[0][i] + plane.y * center[1][i] + plane.z * center[2][i] +
                           plane.w + reach.x * extents[0][i] + reach.y * extents[1][i] +
                           reach.z * extents[2][i];
            least[i] = inside < least[i] ? inside : least[i];
        }
    }
    for (size_t i = 0; i < count; ++i)
        results[i] = least[i] >= 0;
}
