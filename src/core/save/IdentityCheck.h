#pragma once

#include <set>
#include <string>
#include <unordered_map>
#include <vector>

class GuidComponent;
class SceneObject;

/// Finds authored objects whose state would get lost: without an identity that lasts, or with that of another.
class IdentityCheck {
public:
    /// Shown every scene and template, one after another.
    void Look(const std::string& file, const std::vector<SceneObject*>& roots);

private:
    void LookAt(GuidComponent& identity, const std::string& file, const std::string& scope);

    std::unordered_map<std::string, std::string> _owners; // where each identity was seen first
    std::set<std::string> _doubled;
    std::set<std::string> _records; // each is written by one component only
};
