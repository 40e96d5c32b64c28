#pragma once

#include "engine/json/Json.h"
#include "engine/object/OtherParts.h"

#include <deque>
#include <functional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

/// Makes sleeping objects from their authored form. All of them exist before the first field is read, so fields
/// can refer to any. The form of an object, every key optional:
///
///     {
///       "id": "bridge",                     what references call it; its name unless said
///       "name": "Bridge", "tag": "...", "layer": "Ground", "active": false,
///       "position": [0, 0, 4], "rotation": [0, 90, 0], "scale": [1, 1, 1],     [0, "ground", 4] stands on it
///       "template": "templates/Bridge",     starts as a copy of that template
///       "parts": { "Rail/Left": {...} },    changes to objects inside the template's copy
///       "row": { "count": 9, "to": [16, 0, 4] },   nine of it, from its position to that of the last one
///       "components": { "Chime": { "restTime": 2 }, "Mover": [{...}, {...}] },
///       "children": [ {...} ]
///     }
///
/// "." is the object that a reference stands in, "./Wheel" its child. What a component needs and isn't told
/// means that of the same object, where just one fits.
///
/// A field that refers to a component or an object can also hold it: `{"type": "Chime", "restTime": 2}`, or an object
/// in the form above. It is made below the field's own object. So lists of things that nobody else refers to read as
/// lists.
///
/// What a component needs and a template leaves to those who place it is written as `null` there.
class ObjectBuilder {
public:
    /// `file` names the source in reports.
    explicit ObjectBuilder(std::string file) : _file(std::move(file)) {}

    /// Notes an object and all below it to be made.
    SceneObject& Add(const Json& authored, SceneObject* parent = nullptr);

    /// Makes up to `count` of the noted objects. False when all are ready.
    bool Step(int count);
    void Finish();

    /// Once everything is awake and in its place: puts there what was authored to stand on the ground.
    void StandOnGround();

private:
    class Reader;

    struct ToFill {
        SceneObject* object;
        Json authored;
    };
    struct ToSet {
        Component* component;
        SceneObject* home; // it stands there, or in a field of something there
        Json fields;
    };

    const SceneObject* FindTemplate(const Json& authored, const std::string& name) const;
    void FindOtherParts(const SceneObject& original, const Json& parts, const std::string& name,
                        OtherParts& others) const;
    bool MayStay(Component& component, const Field& field);
    Object* AddInPlace(const Json& authored, SceneObject& parent, SceneObject& home);
    void ReadPosition(SceneObject& object, const Json& authored, Vector3& position, Reader& reader);
    Json SpreadRow(SceneObject& object, const Json& authored);
    void Fill(SceneObject& object, const Json& authored);
    void AddComponents(SceneObject& object, const Json& components);
    void SetFields(const ToSet& toSet);

    std::string _file;
    std::deque<ToFill> _toFill;
    std::deque<ToSet> _toSet;
    std::vector<SceneObject*> _roots;
    std::vector<Ref<SceneObject>> _onGround;
    std::vector<Component*> _lacking;                            // with records that miss something
    std::vector<Ref<Component>> _written;                        // whose fields the file gives
    std::set<std::pair<const Component*, const Field*>> _open;   // left to those who place the template
    std::set<std::pair<const Component*, const Field*>> _faulty; // reported
    std::unordered_map<std::string, SceneObject*> _ids;
    std::unordered_map<std::string, int> _names; // how many objects have it
};

/// Reads a file of any kind below the content folder, so that what is wrong with it is reported. Of a scene nothing
/// stays, nor does it begin to play. `look` is shown the objects of scenes and templates.
void CheckFile(const std::string& file,
               const std::function<void(const std::vector<SceneObject*>& roots)>& look = {});
