#pragma once

#include "core/save/SaveData.h"

#include <string>
#include <vector>

/// A component that writes a record into the save. The record is found again by the object's GUID and the
/// component's class name, which is therefore part of the file format. What it remembers is `saved` in its description.
class ISaveable {
public:
    virtual ~ISaveable() = default;

    /// The GUID of its object; empty when it has none, and then it is not saved.
    virtual std::string identifier() const = 0;
    /// The described values. Who has more to remember adds it.
    virtual void Save(SaveData& data);
    /// What the record lacks, or has damaged, stays as it is.
    virtual void Load(const SaveData& data);

protected:
    /// The described values are as they were saved.
    virtual void OnLoaded() {}
};

/// Whole sets of saving objects, in the form {GUID: {"Object": path, class name: record}}.
namespace SaveDataUtils {
/// `root` is the path of the container, which is left out of the objects' paths.
void SaveSaveables(Json container, const std::vector<ISaveable*>& saveables, const std::string& root = "");
void LoadSaveables(const Json& container, const std::vector<ISaveable*>& saveables);
} // namespace SaveDataUtils
