#pragma once

#include "engine/math/Math.h"

#include <map>
#include <set>
#include <string>
#include <vector>

class Component;
class Json;
class SceneObject;
enum class CharacterIds : int;

/// Finds what is written well and can never happen: music that reaches nothing, a zone that nobody can enter, a bubble
/// whose speaker isn't there, a place that no map has.
class DeadEnds {
public:
    /// Shown every scene and template, one after another.
    void Look(const std::string& file, const std::vector<SceneObject*>& roots);
    /// Then, what scenes tell only together.
    void LookAtLevels() const;

private:
    /// What one scene, or several, have in them.
    struct Cast {
        bool hasCamera = false;
        std::map<std::string, Vector3> starts; // where the hero can appear
        struct Ground {
            std::string baked;
            Vector3 position;
            Quaternion rotation;
        };
        std::vector<Ground> grounds;
        std::set<CharacterIds> present;
        std::map<std::string, std::string> dialogues; // and where each begins
        std::map<std::string, std::string> places;    // on the map, likewise

        void Add(const Cast& other);
    };

    static void LookAtMind(const std::string& file, const SceneObject& mind);
    void LookAtGround(const std::string& file, Component& component, Cast& cast);
    static void LookAtFooting(const Cast& cast);
    static void Collect(const Json& written, const std::string& place, Cast& cast);

    std::map<std::string, Cast> _scenes;                // by their addresses
    std::map<std::string, std::set<std::string>> _maps; // the places on each
    std::map<std::string, std::string> _markers;        // of quests, and where each stands
    std::map<std::string, std::string> _questPlaces;    // where its arrow leads, likewise
    std::map<std::string, std::string> _baked;          // files of walkable ground, and whose each is
};
