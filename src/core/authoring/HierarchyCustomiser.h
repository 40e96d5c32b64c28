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

    void SetPresetID(std::string id);
    void TryPreAllocateID();
    /// Red beside an id that can't be chosen.
    Color GetPresetVariableColour() const;
};

/// The looks that several objects share.
class HierarchyCustomiserPresets : public SettingsAssetSingleton<HierarchyCustomiserPresets> {
public:
    static constexpr const char* assetPath = "settings/Hierarchy Presets";
    static constexpr const char* NONE = "None";

    /// "None", then those that can be chosen, sorted.
    static const std::vector<std::string>& presetIDs();
    /// None when there is none of that id.
    HierarchyCustomiserData* GetPresetData(const std::string& id);
    const std::vector<std::string>& ids() const { return _presetIDs; }
    void ShowPresetIDs();

    void Init() override { OnPresetsListChanged(); }
    void OnPresetsListChanged();
    void PopulatePresetIDs();

private:
    friend struct Description<HierarchyCustomiserPresets>;
    void Check(FieldReader& reader) const;

    std::vector<HierarchyCustomiserData> _presets;
    std::vector<std::string> _presetIDs;
};

/// Gives an object a look of its own, or that of a preset.
class HierarchyCustomiser : public EditorOnlyBehaviour {
public:
    const HierarchyCustomiserData& currentData() const
    {
        return isShowingPreset() ? _presetData : _customData;
    }
    bool isShowingPreset() const { return _presetID != HierarchyCustomiserPresets::NONE; }

    const std::string& presetID() const { return _presetID; }
    /// Nothing changes when there is no such preset.
    void SetData(const std::string& presetID);
    void HidePresetIDs();

private:
    friend struct Description<HierarchyCustomiser>;

    std::string _presetID = HierarchyCustomiserPresets::NONE;
    HierarchyCustomiserData _presetData;
    HierarchyCustomiserData _customData;
};
