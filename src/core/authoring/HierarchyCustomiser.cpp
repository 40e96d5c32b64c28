#include "core/authoring/HierarchyCustomiser.h"

#include "engine/object/Describe.h"
#include "engine/render/Texture.h"

#include <algorithm>

RECORD(HierarchyItemState)
    .field("textColour", &HierarchyItemState::textColour)
    .field("textStyle", &HierarchyItemState::textStyle)
    .field("backgroundColour", &HierarchyItemState::backgroundColour);

RECORD(HierarchyCustomiserData)
    .field("presetID", &HierarchyCustomiserData::presetID)
    .field("activeState", &HierarchyCustomiserData::activeState)
    .field("isOverridingInactiveState", &HierarchyCustomiserData::isOverridingInactiveState)
    .field("inactiveState", &HierarchyCustomiserData::inactiveState)
    .showIf("isOverridingInactiveState")
    .field("icon", &HierarchyCustomiserData::icon)
    .field("iconColour", &HierarchyCustomiserData::iconColour);

ASSET(HierarchyCustomiserPresets)
    .field("presets", &HierarchyCustomiserPresets::_presets)
    .check(&HierarchyCustomiserPresets::Check);

COMPONENT(HierarchyCustomiser)
    .property("presetID", &HierarchyCustomiser::presetID,
              [](HierarchyCustomiser& self, const HierarchyPresetName& id) {
                  self.presetID = id;
                  self.OnPresetIdChanged();
              })
    .field("customData", &HierarchyCustomiser::_customData)
    .check(&HierarchyCustomiser::Check);

// ---- A look ----

HierarchyCustomiserData::HierarchyCustomiserData(const HierarchyCustomiserData& other)
{
    *this = other;
}

HierarchyCustomiserData& HierarchyCustomiserData::operator=(const HierarchyCustomiserData& other)
{
    presetID = other.presetID;
    activeState = other.activeState;
    isOverridingInactiveState = other.isOverridingInactiveState;
    inactiveState = other.inactiveState;
    icon = other.icon;
    iconColour = other.iconColour;
    return *this;
}

void HierarchyCustomiserData::TryPreAllocateID()
{
    if (presetID.empty())
        OnPresetIdChanged();
}

Color HierarchyCustomiserData::GetPresetVariableColour() const
{
    float rest = isShowingPresetIdWarning ? 0.5f : 1;
    return {1, rest, rest, 1};
}

// ---- The presets ----

const std::vector<std::string>& HierarchyCustomiserPresets::presetIDs()
{
    static const std::vector<std::string> none;
    return instance() ? instance()->_presetIDs : none;
}

HierarchyCustomiserData* HierarchyCustomiserPresets::GetPresetData(const std::string& id)
{
    auto found =
        std::find_if(_presets.begin(), _presets.end(), [&](auto& each) { return each.presetID == id; });
    return found == _presets.end() ? nullptr : &*found;
}

void HierarchyCustomiserPresets::ShowPresetIDs()
{
    for (HierarchyCustomiserData& each : _presets)
        each.isShowingPresetID = true;
}

void HierarchyCustomiserPresets::OnPresetsListChanged()
{
    for (HierarchyCustomiserData& each : _presets) {
        each.TryPreAllocateID();
        each.OnPresetIdChanged = [this] { PopulatePresetIDs(); };
    }
    PopulatePresetIDs();
}

void HierarchyCustomiserPresets::PopulatePresetIDs()
{
    _presetIDs.clear();
    for (HierarchyCustomiserData& each : _presets) {
        bool isTaken = std::find(_presetIDs.begin(), _presetIDs.end(), each.presetID) != _presetIDs.end();
        each.isShowingPresetIdWarning = each.presetID.empty() || isTaken;
        if (!each.isShowingPresetIdWarning)
            _presetIDs.push_back(each.presetID);
    }
    std::sort(_presetIDs.begin(), _presetIDs.end());
    _presetIDs.insert(_presetIDs.begin(), NONE);
}

void HierarchyCustomiserPresets::Check(FieldReader& reader) const
{
    HierarchyCustomiserPresets all;
    all._presets = _presets;
    all.PopulatePresetIDs();
    for (size_t i = 0; i < all._presets.size(); ++i) {
        FieldReader::Part part(reader, "presets");
        FieldReader::Part index(reader, i);
        if (all._presets[i].isShowingPresetIdWarning)
            reader.Problem("needs a presetID that no other has");
    }
}

bool IsHierarchyPreset(const std::string& id)
{
    const std::vector<std::string>& ids = HierarchyCustomiserPresets::presetIDs();
    return id == HierarchyCustomiserPresets::NONE || std::find(ids.begin(), ids.end(), id) != ids.end();
}

// ---- The object ----

void HierarchyCustomiser::SetData(const std::string& id)
{
    HierarchyCustomiserPresets* presets = HierarchyCustomiserPresets::instance();
    if (!presets || !presets->GetPresetData(id))
        return;
    presetID = id;
    OnPresetIdChanged();
}

void HierarchyCustomiser::OnPresetIdChanged()
{
    HierarchyCustomiserPresets* presets = HierarchyCustomiserPresets::instance();
    HierarchyCustomiserData* preset = presets ? presets->GetPresetData(presetID) : nullptr;
    if (!preset)
        return;
    preset->isShowingPresetID = false;
    _presetData = *preset;
}

void HierarchyCustomiser::Check(FieldReader& reader) const
{
    using Data = Value::Kind<HierarchyCustomiserData>;
    FieldReader::Part part(reader, "customData");
    if (_isShowingPreset() && !(Data::Write(_customData) == Data::Write({})))
        reader.Problem("doesn't count with a presetID");
}

void HierarchyCustomiser::HidePresetIDs()
{
    if (_isShowingPreset())
        _presetData.isShowingPresetID = false;
}
