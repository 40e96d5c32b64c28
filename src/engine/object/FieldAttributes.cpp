#include "engine/object/FieldAttributes.h"

#include "engine/object/Describe.h"

bool ShowIfAttribute::Validate(const Type& type, void* object, const std::vector<std::string>& names)
{
    return std::all_of(names.begin(), names.end(), [&](const std::string& name) {
        const Field* field = type.FindField(name);
        return !field || field->write(object).AsBool(true);
    });
}

TableEditAttribute::TableEditAttribute(const Type& owner, std::string_view fieldPath) : Owner(&owner)
{
    for (size_t dot; (dot = fieldPath.find('.')) != std::string_view::npos; fieldPath.remove_prefix(dot + 1))
        FieldNames.emplace_back(fieldPath.substr(0, dot));
    FieldNames.emplace_back(fieldPath);
}
