/*
 * Builds scene objects from authored JSON in stages, so that references may point to what stands
 * later in the file. Add creates an object, or copies its template, and queues its data. Fill sets
 * transform, tag and layer, creates children and components, and queues their contents in turn.
 * SetFields then reads component fields, by when the ids and names are known. Step spends a
 * limited count on both queues and, once they are empty, removes components that lack what they
 * need; Finish repeats it to the end and runs the checks. CheckFile does this for a whole scene
 * and destroys it again.
 */
#include "engine/assets/ObjectBuilder.h"

#include "engine/assets/Assets.h"
#include "engine/assets/AuthoredNames.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Describe.h"
#include "engine/object/Layers.h"
#include "engine/object/Name.h"
#include "engine/object/Needs.h"
#include "engine/object/Suggestion.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/Log.h"

/// Things that stand at equal distances from the object's own position to that of the last one.
struct RowOfCopies {
    int count = 0;
    Vector3 to{0};
};

RECORD(RowOfCopies).field("count", &RowOfCopies::count).field("to", &RowOfCopies::to);

// Takes null, so callers can pass on whatever Type::Named gives them.
static bool IsComponent(const Type* type)
{
    return type && type->create && type->isComponent;
}

/// Resolves references inside the file and reports problems with their place.
class ObjectBuilder::Reader : public FieldReader {
public:
    Reader(ObjectBuilder& builder, SceneObject& object, std::string part = {})
        : Reader(builder, object, object, std::move(part))
    {
    }
    /// `home` is the object that "." means.
    Reader(ObjectBuilder& builder, SceneObject& object, SceneObject& home, std::string part)
        : _builder(builder), _object(object), _home(home)
    {
        field = std::move(part);
    }

    void Report(const std::string& what) override
    {
        Log::Content(_builder._file + ", " + _object.path() + (field.empty() ? "" : ", " + field), what);
    }

    SceneObject* FindObject(const std::string& reference) override
    {
        // Only the part before the first slash is looked up among ids and names; the rest is a
        // path inside that object. "door/handle" finds "door" and then "handle" in it, and
        // "./handle" starts at home. If several objects are called "door", that is reported and
        // the first of them is still returned.
        std::string id = reference.substr(0, reference.find('/'));
        auto found = _builder._ids.find(id);
        SceneObject* object = id == "." ? &_home : found == _builder._ids.end() ? nullptr : found->second;
        if (object && id.size() < reference.size())
            object = object->Find(std::string_view(reference).substr(id.size() + 1));
        if (!object)
            Problem("refers to \"" + reference + "\", which is not there" + SuggestObject(id));
        else if (_builder._names[id] > 1)
            Problem("refers to \"" + id + "\", which several objects are called; give one of them an id");
        return object;
    }

    Object* MakeInPlace(const Json& authored) override
    {
        std::string name = authored["type"].AsText();
        // AddInPlace uses the named type without asking again, so a wrong one must be stopped
        // here. Without a "type" a plain scene object is made.
        if (authored.Has("type") && !IsComponent(Type::Named(name))) {
            Problem("there is no component \"" + name + "\"" + SuggestClass(name, true));
            return nullptr;
        }
        return _builder.AddInPlace(authored, _object, _home);
    }

private:
    std::string SuggestObject(const std::string& id) const
    {
        if (id == "." || _builder._ids.count(id))
            return {}; // it is something inside that isn't there
        Suggestion suggestion(id);
        for (const auto& [name, object] : _builder._ids)
            suggestion.Consider(name);
        return suggestion.text();
    }

    ObjectBuilder& _builder;
    SceneObject& _object;
    SceneObject& _home;
};

/// None when it names none, or one that isn't there.
const SceneObject* ObjectBuilder::FindTemplate(const Json& authored, const std::string& name) const
{
    std::string address = authored["template"].AsText();
    if (address.empty() || authored.Has("row")) // then each in the row is one
        return nullptr;
    // Taking the problem keeps Find from logging it, so the report can name the file and object
    // that refer to the template. It stays empty when the address loads something that is no scene
    // object.
    std::string problem;
    auto* original = dynamic_cast<SceneObject*>(Assets::Find(address, &problem));
    if (!original)
        Log::Content(_file + ", " + name + ", template",
                     problem.empty() ? address + " is no template" : problem);
    return original;
}

/// Those parts that begin as a copy of something else than the template has there.
void ObjectBuilder::FindOtherParts(const SceneObject& original, const Json& parts, const std::string& name,
                                   OtherParts& others) const
{
    // For parts like {"roof": {"template": "houses/red-roof"}} the original's "roof" is mapped to
    // that other template. A part that names no template is searched further through its own
    // "parts". The keys are objects of the original, not of the copy, which isn't made yet.
    for (const auto& [path, part] : parts.members()) {
        const SceneObject* inside = original.Find(path);
        if (!inside)
            continue; // told when the parts are filled
        if (const SceneObject* other = FindTemplate(part, name + "/" + path))
            others[inside] = other;
        else
            FindOtherParts(*inside, part["parts"], name + "/" + path, others);
    }
}

SceneObject& ObjectBuilder::Add(const Json& authored, SceneObject* parent)
{
    std::string name = authored["name"].AsText(authored["id"].AsText("Object"));
    SceneObject* object = nullptr;
    if (const SceneObject* original = FindTemplate(authored, name)) {
        // Must be complete before the copy is made, since the copy takes these parts from
        // elsewhere.
        OtherParts others;
        FindOtherParts(*original, authored["parts"], name, others);
        object = &CopyWithOtherParts(*original, parent, others);
        // A copy without a "name" of its own keeps the template's, and it is that name by which
        // others can refer to it.
        object->SetName(authored["name"].AsText(original->name()));
        name = object->name();
    }
    if (!object)
        object = &SceneObject::CreateAsleep(name, parent);
    // An object below a parent that still sleeps belongs to that parent's root and isn't listed
    // again.
    if (!parent || !parent->isAsleep())
        _roots.push_back(object);

    // A count of 0 in _names marks an id, a higher one says how many objects share a name. Two
    // objects named "Door" give 2, which makes references to "Door" ambiguous, while _ids keeps
    // the first. If one has the id "Door", it replaces that entry, and later objects of that name
    // are ignored. A repeated id is reported, and the later object takes it over.
    if (std::string id = authored["id"].AsText(); !id.empty()) {
        auto known = _names.find(id);
        if (known != _names.end() && known->second == 0)
            Log::Content(_file + ", " + object->path(), "has the id \"" + id + "\" of another object");
        _ids[id] = object;
        _names[id] = 0; // an id wins over names
    } else if (auto found = _names.find(name); found == _names.end() || found->second > 0) {
        _ids.emplace(name, object);
        ++_names[name];
    }
    // Queued instead of filled, so deep nesting in a file doesn't become deep recursion.
    _toFill.push_back({object, authored});
    return *object;
}

/// All that can be referred to must be there at once; its fields wait for their turn.
Object* ObjectBuilder::AddInPlace(const Json& authored, SceneObject& parent, SceneObject& home)
{
    std::string type = authored["type"].AsText();
    if (type.empty()) {
        SceneObject& object = Add(authored, &parent);
        // Add has just put it at the back of the queue. It is taken out again and filled now, so
        // the field that receives the object finds its components there. Its children are created
        // as well but wait for their own turn.
        ToFill made = std::move(_toFill.back());
        _toFill.pop_back();
        Fill(object, made.authored);
        object.Awaken(); // with the root
        return &object;
    }
    SceneObject& object = SceneObject::CreateAsleep(type, &parent);
    Component& component = object.Add(*Type::Named(type));
    // The copy leaves the authored data whole. "type" has to go, because SetFields would report it
    // as an unknown field.
    Json fields = authored.Clone();
    fields.Remove("type");
    // The home is handed on, so "." in these fields still means the object in which the writing
    // began, not the new one made for the component.
    _toSet.push_back({&component, &home, fields});
    object.Awaken();
    return &component;
}

// Returns true while work is left. The count covers objects and components together: with 3
// objects and 10 components waiting, Step(5) fills the 3 and, if they add nothing to the first
// queue, sets the fields of 2.
bool ObjectBuilder::Step(int count)
{
    for (; count > 0 && !_toFill.empty(); --count) {
        ToFill next = std::move(_toFill.front());
        _toFill.pop_front();
        Fill(*next.object, next.authored);
    }
    for (; count > 0 && !_toSet.empty(); --count) {
        ToSet next = std::move(_toSet.front());
        _toSet.pop_front();
        SetFields(next);
    }
    // Fields may make objects in place, whose children join the first queue after its loop has
    // ended, so both queues are looked at again.
    if (!_toFill.empty() || !_toSet.empty())
        return true;
    // Needs can be judged only now, when no field is still to be set. Components found lacking go
    // first, so RemoveIncomplete no longer meets them. The lists are emptied as they are taken, so
    // a further call finds nothing to do.
    for (Component* component : std::exchange(_lacking, {}))
        DestroyNow(component);
    for (SceneObject* root : std::exchange(_roots, {}))
        RemoveIncomplete(*root, [this](Component& each, const Field& field) { return MayStay(each, field); });
    return false;
}

/// Offers a component to a field that isn't set, as if it were written in its place. Only references take it.
static bool Offer(Component& own, Component& component, const Field& field)
{
    // The field is read from an empty object, as if something were written in place, and
    // MakeInPlace hands out the candidate instead of making anything. Reports are swallowed; that
    // a candidate doesn't fit shows only in the count of problems.
    struct Offering : FieldReader {
        explicit Offering(Component& own) : _own(own) {}
        void Report(const std::string&) override {}
        SceneObject* FindObject(const std::string&) override { return nullptr; }
        Object* FindAsset(const std::string&) override { return nullptr; }
        Object* MakeInPlace(const Json&) override { return &_own; }

        Component& _own;
    } reader(own);
    field.read(static_cast<Object*>(&component), Json::Object(), reader);
    return reader.problems == 0;
}

/// Lets a reference that a component needs, and that isn't set, mean the only one on its object that fits.
static bool TakeOwn(Component& component, const Field& field)
{
    auto* self = static_cast<Object*>(&component);
    // An unset reference is written as null. Anything else has a value or isn't a reference, and
    // can't be filled in this way.
    if (!field.write(self).isNull())
        return false; // a text, or a list
    Component* fitting = nullptr;
    // An offer that fits has already set the field. When a second one fits too, the field must
    // therefore be put back to null before giving up.
    for (Component* each : component.object().components())
        if (each != &component && Offer(*each, component, field)) {
            if (fitting) {
                field.read(self, Json::Null(), Value::LoggingReader());
                return false; // nobody can tell which one
            }
            fitting = each;
        }
    // Offered again because other components were tried on the same field after it.
    return fitting && Offer(*fitting, component, field);
}

// Asked for a needed field that isn't set; false gives the component up. It may stay if a template
// left the field open on purpose, or if one fitting component on the same object can be taken. A
// field whose value was already reported as wrong isn't reported a second time, but the component
// still goes.
bool ObjectBuilder::MayStay(Component& component, const Field& field)
{
    if (_open.count({&component, &field}) || TakeOwn(component, field))
        return true;
    std::string name = component.type().name + "." + field.name;
    if (!_faulty.count({&component, &field}))
        Reader(*this, component.object(), name).Problem("is needed");
    return false;
}

/// What has another form than this would be passed over, with all that stands in it.
static const char* WrongForm(std::string_view key, const Json& value)
{
    if (key == "components" && !value.isObject())
        return "needs an object: each component's name, and its fields";
    if (key == "children" && !value.isArray())
        return "needs a list of objects";
    if (key == "parts" && !value.isObject())
        return "needs an object: what changes, by its path in the template";
    if (key == "template" && value.AsText().empty())
        return "needs the address of a template";
    bool isName = key == "id" || key == "name";
    return isName && !value.isText() ? "needs a text" : nullptr;
}

/// A row is one object, with all that stand in it below.
Json ObjectBuilder::SpreadRow(SceneObject& object, const Json& authored)
{
    Reader reader(*this, object, "row");
    RowOfCopies row;
    Value::Kind<RowOfCopies>::Read(authored["row"], row, reader);
    Vector3 from(0);
    if (authored.Has("position"))
        Value::Kind<Vector3>::Read(authored["position"], from, reader);
    constexpr int most = 1000; // a slip of the finger must not fill the memory
    // Two is the least because the distance is divided by count - 1. With the count set to 0 the
    // loop below makes no copies, and the object itself remains.
    if (row.count < 2 || row.count > most) {
        reader.Problem("needs a count from 2 to " + std::to_string(most));
        row.count = 0;
    }
    if (!authored["row"].Has("to"))
        reader.Problem("needs the position of its last one: \"to\"");

    Json whole = Json::Object(), each = authored.Clone(), children = Json::Array();
    each.Remove("row");
    // These belong to the row as a whole and are taken from the copies, which would otherwise
    // share one id and add the position twice. What is left, such as template, components,
    // rotation and scale, goes to each copy.
    for (const char* key : {"id", "name", "position", "active", "note"}) {
        if (authored.Has(key))
            whole.Set(key, authored[key]);
        each.Remove(key);
    }
    for (int i = 0; i < row.count; ++i) {
        Json next = each.Clone();
        next.Set("name", object.name() + " " + std::to_string(i + 1));
        // Children are placed relative to the whole, which already stands at `from`. With position
        // (2, 0, 0), "to" (10, 0, 0) and a count of 5, the copies get x = 0, 2, 4, 6 and 8, so the
        // last one stands at 10.
        next.Set("position",
                 Value::Kind<Vector3>::Write((row.to - from) * (float(i) / float(row.count - 1))));
        children.Add(next);
    }
    whole.Set("children", children);
    return whole;
}

/// Instead of a height it can say "ground".
void ObjectBuilder::ReadPosition(SceneObject& object, const Json& authored, Vector3& position, Reader& reader)
{
    if (authored.At(1).AsText() != "ground")
        return Value::Kind<Vector3>::Read(authored, position, reader);
    Json level = authored.Clone();
    // The height is 0 until StandOnGround finds the real one: [4, "ground", 7] is read as (4, 0,
    // 7).
    level.SetAt(1, 0);
    Value::Kind<Vector3>::Read(level, position, reader);
    if (_file.ends_with(".scene.json"))
        _onGround.push_back(&object);
    else
        reader.Problem("can only say \"ground\" in a scene");
}

void ObjectBuilder::StandOnGround()
{
    // The ray starts this far above the object and is twice as long, so ground is found from 500
    // above to 500 below it. The colliders of the ground must exist by then.
    constexpr float high = 500;
    // The list holds references, since an object may have been destroyed after it was noted.
    // Taking the list means that objects are placed once.
    for (const Ref<SceneObject>& object : std::exchange(_onGround, {})) {
        if (!object)
            continue;
        Vector3 place = object->transform().position();
        Hit hits[16];
        int count = Physics::RayCastAll(hits, {place + Math::up * high, -Math::up}, 2 * high,
                                        {Layers::Mask("Ground")});
        // Takes the first hit whose collider isn't below the object itself, so that it doesn't
        // stand on its own parts. Up to 16 hits are looked at.
        auto ground = std::find_if(hits, hits + count,
                                   [&](const Hit& hit) { return !hit.collider->object().IsBelow(*object); });
        if (ground == hits + count)
            Reader(*this, *object, "position").Problem("has no ground below it");
        else
            object->transform().SetPosition(ground->point);
    }
}

void ObjectBuilder::Fill(SceneObject& object, const Json& authored)
{
    // The spread data has no "row" any more, so this calls itself just once. The copies come in as
    // its children and go through Add, where each can have its template.
    if (authored.Has("row"))
        return Fill(object, SpreadRow(object, authored));

    Transform& transform = object.transform();
    // Starts from what the object has, so a template's copy keeps what the file doesn't mention.
    // The layer starts empty instead and is set only if one is written.
    Vector3 position = transform.localPosition(), scale = transform.localScale();
    Quaternion rotation = transform.localRotation();
    bool active = object.activeSelf();
    TagName tag = object.tag();
    LayerName layer;

    Reader reader(*this, object);
    if (!authored.isObject())
        reader.Problem("needs an object with name, components and children");
    for (const auto& [key, value] : authored.members()) {
        reader.field = key;
        if (const char* problem = WrongForm(key, value))
            reader.Problem(problem);
        else if (key == "position")
            ReadPosition(object, value, position, reader);
        else if (key == "rotation")
            Value::Kind<Quaternion>::Read(value, rotation, reader);
        else if (key == "scale")
            Value::Kind<Vector3>::Read(value, scale, reader);
        else if (key == "active")
            Value::Kind<bool>::Read(value, active, reader);
        else if (key == "tag")
            Value::Kind<TagName>::Read(value, tag, reader);
        else if (key == "layer")
            Value::Kind<LayerName>::Read(value, layer, reader);
        else if (key == "components")
            AddComponents(object, value);
        else if (key == "children")
            for (const Json& child : value.items())
                Add(child, &object).Awaken(); // wakes with the root
        else if (key == "parts")
            for (const auto& [path, part] : value.members()) {
                // A "template" in the part was used when Add copied the whole, so here it is
                // passed over like a note. What else the part says is filled in later as for an
                // object of its own.
                SceneObject* inside = object.Find(path);
                if (!inside)
                    reader.Problem("there is no \"" + path + "\" in the template");
                else if (part.Has("name") || part.Has("id"))
                    reader.Problem("\"" + path + "\" keeps its name, by which others refer to it");
                else
                    _toFill.push_back({inside, part});
            }
        else if (key != "id" && key != "name" && key != "template" && key != "note")
            reader.Problem("is not known");
    }
    // Set after the loop, so the order of the keys in the file makes no difference.
    transform.SetLocalPosition(position);
    transform.SetLocalRotation(rotation);
    transform.SetLocalScale(scale);
    object.SetActive(active);
    object.SetTag(tag);
    if (!layer.empty())
        object.SetLayer(Layers::Named(layer));
}

void ObjectBuilder::AddComponents(SceneObject& object, const Json& components)
{
    for (const auto& [name, fields] : components.members()) {
        const Type* type = Type::Named(name);
        if (!IsComponent(type)) {
            Reader(*this, object, "components")
                .Problem("there is no component \"" + name + "\"" + SuggestClass(name, true));
            continue;
        }
        size_t known = 0; // a template's copy has components already: the first fields are for them
        // If a copy has one component of this type and the file lists two, the first entry changes
        // the present one and the second adds another. A single object counts as a list of one.
        // The components exist at once, while their fields wait in _toSet, so references can find
        // components that are filled later.
        std::vector<Component*> present = object.components();
        std::erase_if(present, [&](Component* each) { return &each->type() != type; });
        for (const Json& each : fields.isArray() ? fields.items() : std::vector<Json>{fields})
            _toSet.push_back({known < present.size() ? present[known++] : &object.Add(*type), &object, each});
    }
}

void ObjectBuilder::SetFields(const ToSet& toSet)
{
    Component& component = *toSet.component;
    const Json& fields = toSet.fields;
    if (FieldReader::isChecking())
        _written.push_back(&component);
    Reader reader(*this, component.object(), *toSet.home, component.type().name);
    if (!fields.isObject())
        return reader.Problem("needs an object of fields");
    for (const auto& [name, value] : fields.members()) {
        reader.field = component.type().name + "." + name;
        if (name == "enabled") {
            bool enabled = true;
            Value::Kind<bool>::Read(value, enabled, reader);
            component.SetEnabled(enabled);
        } else if (const Field* field = component.type().FindField(name)) {
            // The count before and after tells whether this very field went wrong. MayStay then
            // knows that its fault has been reported.
            int problems = reader.problems;
            field->read(static_cast<Object*>(&component), value, reader);
            if (reader.problems > problems)
                _faulty.insert({&component, field});
            else if (value.isNull() && _file.ends_with(".template.json"))
                _open.insert({&component, field});
        } else if (name != "note") {
            reader.Problem("is not known" + SuggestField(component.type(), name));
        }
    }
    // Reports from here on concern the component, not the field that was read last.
    reader.field = component.type().name;
    Value::CheckShown(component.type(), static_cast<Object*>(&component), fields, reader);
    // Only noted here and destroyed by Step when both queues are empty, because entries still
    // waiting in _toSet hold plain pointers to components.
    if (reader.lacks)
        _lacking.push_back(&component);
}

void ObjectBuilder::Finish()
{
    // The number only divides the work into portions; the loop ends when Step has nothing left and
    // has removed what was incomplete.
    while (Step(1000)) {
    }
    // Objects still on this list have height 0 for now. Below a navigation surface that is too
    // late, so it is reported, and the list is left for StandOnGround.
    for (const Ref<SceneObject>& object : _onGround)
        if (object->GetInParents<NavigationSurface>(true))
            Reader(*this, *object, "position").Problem("needs a height: where one can walk is known before");
    // Filled only while checking. The references turn null for components that Step has destroyed,
    // and those are passed over. Checks of base classes run too, from the component's own class
    // upwards.
    for (const Ref<Component>& component : std::exchange(_written, {}))
        for (const Type* type = component ? &component->type() : nullptr; type; type = type->base)
            for (const auto& check : type->checks) {
                Reader reader(*this, component->object(), component->type().name);
                check(*component, reader);
            }
}

void CheckFile(const std::string& file,
               const std::function<void(const std::vector<SceneObject*>& roots)>& look)
{
    // Switched on before anything is loaded, because SetFields and MakeData ask for it while they
    // work. It is left on.
    FieldReader::isChecking() = true;
    if (!file.ends_with(".scene.json")) {
        // A template or asset belongs to the loaded assets and isn't destroyed here. `look` is
        // called only for templates, as other assets are no scene objects.
        auto* original = dynamic_cast<SceneObject*>(Assets::Find(file));
        if (original && look)
            look({original});
        return;
    }
    std::string problem;
    Json authored = Json::Parse(Files::Read(Files::content() / file).value_or(""), &problem);
    if (!problem.empty())
        Log::Content(file, problem);
    else if (!authored["objects"].isArray())
        Log::Content(file, "needs a list \"objects\"");
    ObjectBuilder builder(file);
    // Kept here as well, because the builder empties its own list of roots during Finish.
    std::vector<SceneObject*> roots;
    for (const Json& object : authored["objects"].items())
        roots.push_back(&builder.Add(object));
    builder.Finish();
    if (look)
        look(roots);
    // The scene was built just for this check and belongs to no one else, so it goes once `look`
    // has returned.
    for (SceneObject* root : roots)
        DestroyNow(root);
    DestroyRequested();
}
