#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

class Type;

// What can be said about a field besides its type, for whoever shows it to designers.

/// The field is shown while all of these are true.
struct ShowIfAttribute {
    std::vector<std::string> Variables;

    /// `object` is given as to the fields of its type. Names that are no bools of it don't count.
    static bool Validate(const Type& type, void* object, const std::vector<std::string>& names);
};

/// It is hidden while they are.
struct HideIfAttribute {
    std::vector<std::string> Variables;

    static bool Validate(const Type& type, void* object, const std::vector<std::string>& names)
    {
        return !ShowIfAttribute::Validate(type, object, names);
    }
};

struct EnumFlagsListAttribute {
    bool showCompositeFlags = false;
};

struct ListAssetsAttribute {
    std::string Folder;
    bool AllowNone = false;
};

struct ListTemplatesAttribute {
    std::vector<const Type*> requiredComponents;
};

struct ReadOnlyRuntimeAttribute {
    bool readOnlyWhilePaused = false;
};

struct SwitchType {
    const Type* ParentType = nullptr;
};

struct TableAlias {
    std::vector<std::string> aliases;
};

/// A column of a table: the field at a path below its owner.
struct TableEditAttribute {
    TableEditAttribute(const Type& owner, std::string_view fieldPath);

    const Type* Owner;
    std::vector<std::string> FieldNames;
};

struct NavMeshAgentIDAttribute {};
struct ObjectTagAttribute {};
struct QuestOpenButtonAttribute {};
struct ReferenceAssetDropdownAttribute {
    std::string subFolderName;
};
struct OldLocalisationStringAttribute {
    std::string oldValue; // the text's key before it was renamed
};
struct NestedLabelAttribute {
    std::string Text;
};

/// Fields that stand together in a coloured frame. The same group can be declared on several of them.
struct ColoredGroup {
    explicit ColoredGroup(std::string path) : id(path), name(path.substr(path.rfind('/') + 1)) {}
    ColoredGroup(std::string path, float r, float g, float b, float a) : ColoredGroup(std::move(path))
    {
        this->r = r;
        this->g = g;
        this->b = b;
        this->a = a;
    }
    ColoredGroup(std::string path, std::string getColor) : ColoredGroup(std::move(path))
    {
        GetColor = std::move(getColor);
    }

    void CombineValuesWith(const ColoredGroup& other)
    {
        r = std::max(r, other.r);
        g = std::max(g, other.g);
        b = std::max(b, other.b);
        a = std::max(a, other.a);
    }

    std::string id, name; // the path of groups that lead to it, and the last of them
    float order = 0;
    bool isVisible = true;
    float r = 0, g = 0, b = 0, a = 0;
    std::string GetColor; // a member that gives the colour in place of these
};

struct ColoredBoxGroupAttribute : ColoredGroup {
    using ColoredGroup::ColoredGroup;

    void CombineValuesWith(const ColoredBoxGroupAttribute& other)
    {
        ColoredGroup::CombineValuesWith(other);
        if (GetColor.empty())
            GetColor = other.GetColor;
    }
};

struct ColoredBackgroundBoxGroupAttribute : ColoredBoxGroupAttribute {
    using ColoredBoxGroupAttribute::ColoredBoxGroupAttribute;
};

/// Keeps its own `GetColor`.
struct ColoredFoldoutGroupAttribute : ColoredGroup {
    using ColoredGroup::ColoredGroup;
};
