#pragma once

#include "core/authoring/EditorOnlyBehaviour.h"
#include "core/lifetime/SettingsAssetSingleton.h"
#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"
#include "engine/object/Name.h"

#include <functional>

class Texture;

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };
ENUM_NAMES(FontStyle, {FontStyle::Normal, "Normal"}, {FontStyle::Bold, "Bold"}, {FontStyle::Italic, "Italic"},
           {FontStyle::BoldAndItalic, "BoldAndItalic"})

/// How an object looks in a list of all objects.
struct HierarchyItemState {
    Color textColour;
    FontStyle textStyle = FontStyle::Normal;
    Color backgroundColour;
};

/// The same while it is active and while it isn't. It can be a preset, known by its id.
struct HierarchyCustomiserData {
    static constexpr Color defaultBackground{0.2196f, 0.2196f, 0.2196f, 1};
    static constexpr Color defaultInactiveText{1, 1, 1, 0.392f};
    static constexpr Color defaultInactiveBackground{0.22f, 0.22f, 0.22f, 1};

    HierarchyCustomiserData() = default;
    /// What the other looks like, not who hears of its changes.
    HierarchyCustomiserData(const HierarchyCustomiserData& other);
    HierarchyCustomiserData& operator=(const HierarchyCustomiserData& other);

    std::string presetID;
    HierarchyItemState activeState{{}, FontStyle::Normal, defaultBackground};
    bool isOverridingInactiveState = false;
    HierarchyItemState inactiveState{defaultInactiveText, FontStyle::Normal, defaultInactiveBackground};
    Ref<Texture> icon;
    Color iconColour;

    std::function<void()> OnPresetIdChanged = [] {};
    bool isShowingPresetID = false;
    bool isShowingPresetIdWarning = false;

    /// For whoever has given it another id.
    void OnPresetIdValueChanged() { OnPresetIdChanged(); }
    /// Tells of one that has none yet.
    void TryPreAllocateID();
    /// Red beside an id that can't be chosen.
    Color GetPresetVariableColour() const;
};

/// The looks that several objects share.
class HierarchyCustomiserPresets : public SettingsAssetSingleton<HierarchyCustomiserPresets> {
public:
    static constexpr const char* assetPath = "settings/Hierarchy Presets";
    static constexpr const char* NONE = "None";

    static bool hasInstance() { return instance(); }
    /// "None", then those that can be chosen, sorted.
    static const std::vector<std::string>& presetIDs();
    /// None when there is none of that id.
    HierarchyCustomiserData* GetPresetData(const std::string& id);
    void ShowPresetIDs();

    void Init() override
    {
        SettingsAssetSingleton::Init();
        OnPresetsListChanged();
    }
    void OnPresetsListChanged();
    void PopulatePresetIDs();

private:
    friend struct Description<HierarchyCustomiserPresets>;
    void Check(FieldReader& reader) const;

    std::vector<HierarchyCustomiserData> _presets;
    std::vector<std::string> _presetIDs;
};

bool IsHierarchyPreset(const std::string& id);
using HierarchyPresetName = Name<"hierarchy preset", IsHierarchyPreset>;

/// Gives an object a look of its own, or that of a preset.
class HierarchyCustomiser : public EditorOnlyBehaviour {
public:
    const HierarchyCustomiserData& currentData() const
    {
        return _isShowingPreset() ? _presetData : _customData;
    }
    Color textColour() const { return currentData().activeState.textColour; }
    FontStyle textStyle() const { return currentData().activeState.textStyle; }
    Color backgroundColour() const { return currentData().activeState.backgroundColour; }
    bool isOverridingInactiveState() const { return currentData().isOverridingInactiveState; }
    Color textColourInactive() const { return currentData().inactiveState.textColour; }
    FontStyle textStyleInactive() const { return currentData().inactiveState.textStyle; }
    Color backgroundColourInactive() const { return currentData().inactiveState.backgroundColour; }
    Texture* icon() const { return currentData().icon; }
    Color iconColour() const { return currentData().iconColour; }

    bool _isShowingPreset() const { return presetID != HierarchyCustomiserPresets::NONE; }
    bool _isHidingPreset() const { return !_isShowingPreset(); }
    static const std::vector<std::string>& _presetIDs() { return HierarchyCustomiserPresets::presetIDs(); }

    /// Takes another preset; nothing changes when there is none of that id.
    void SetData(const std::string& id);
    /// For whoever has changed `presetID`. Without such a preset it looks as before.
    void OnPresetIdChanged();
    void HidePresetIDs();

    HierarchyPresetName presetID = HierarchyCustomiserPresets::NONE;

private:
    friend struct Description<HierarchyCustomiser>;
    void Check(FieldReader& reader) const;

    HierarchyCustomiserData _presetData;
    HierarchyCustomiserData _customData; // counts without a presetID
};
