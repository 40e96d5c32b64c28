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
struct NestedLabelAttribute {
    std::string Text;
};

/// Fields that stand together in a coloured frame. The same group can be declared on several of them.
struct ColoredBoxGroupAttribute {
    std::string path;
    float r = 0, g = 0, b = 0, a = 0;
    std::string GetColor; // a member that gives the colour in place of these

    void CombineValuesWith(const ColoredBoxGroupAttribute& other)
    {
        CombineColour(other);
        if (GetColor.empty())
            GetColor = other.GetColor;
    }

protected:
    void CombineColour(const ColoredBoxGroupAttribute& other)
    {
        r = std::max(r, other.r);
        g = std::max(g, other.g);
        b = std::max(b, other.b);
        a = std::max(a, other.a);
    }
};

struct ColoredBackgroundBoxGroupAttribute : ColoredBoxGroupAttribute {};

struct ColoredFoldoutGroupAttribute : ColoredBoxGroupAttribute {
    /// Keeps its own member.
    void CombineValuesWith(const ColoredFoldoutGroupAttribute& other) { CombineColour(other); }
};
