/*
 * Turns addresses into files and files into live objects, and keeps what it has loaded by file
 * name for the run. An address passes through the catalogue to a file below the content folder. If
 * the cache lacks that file, its ending picks the way in: JSON and registered text forms become a
 * template or a data asset, other endings go to a registered loader. Data assets enter the cache
 * before their fields are read, so references between them may form a circle. The tables of
 * loaders and text forms are filled by static registrars, while catalogue and cache are held per
 * run.
 */
#include "engine/assets/Assets.h"

#include "engine/assets/ObjectBuilder.h"
#include "engine/object/Describe.h"
#include "engine/object/Suggestion.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/text/Utf8.h"

#include <algorithm>
#include <map>
#include <set>

using LoadFile = Object* (*)(const Files::Path&, std::string&);

// A static inside the function is made on the first call, so registrars in other source files can
// add to it during static initialisation, in whatever order they run.
static std::map<std::string, LoadFile>& Loaders()
{
    static std::map<std::string, LoadFile> loaders;
    return loaders;
}

Assets::Loader::Loader(const char* ending, LoadFile load)
{
    // The ending needs its dot, as in ".png", because it is compared with the path's extension. A
    // second registration for the same ending replaces the first.
    Loaders()[ending] = load;
}

using ReadForm = Json (*)(const std::string&, std::string&);

// Find asks this table before the loaders, so an ending that stands in both is read as a document.
static std::map<std::string, ReadForm>& TextForms()
{
    static std::map<std::string, ReadForm> forms;
    return forms;
}

Assets::TextForm::TextForm(const char* ending, ReadForm read)
{
    TextForms()[ending] = read;
}

/// Which file stands at which address.
class Catalogue {
public:
    Catalogue()
    {
        Files::Path file = Files::content() / "catalogue.json";
        if (std::optional<std::string> text = Files::Read(file)) {
            std::string problem;
            _authored = Json::Parse(*text, &problem);
            if (!problem.empty())
                Log::Content(file.string(), problem);
        }
        std::error_code error;
        // The error code makes a missing folder an empty walk instead of an exception. Generic
        // strings have forward slashes on each platform, on which the beginnings in the catalogue
        // rely.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Files::content(), error))
            if (entry.is_regular_file())
                _files.insert(std::filesystem::relative(entry.path(), Files::content()).generic_string());

        // Players have the pictures, without the drawings that they were made from.
        Files::Path pictures = Files::build() / "pictures";
        // "pictures/ui/heart.png" in the build folder is listed as "ui/heart.svg", so its address
        // is the same whether or not the drawing is there.
        if (std::filesystem::is_directory(Files::build() / "content", error))
            for (const auto& entry : std::filesystem::recursive_directory_iterator(pictures, error))
                if (entry.path().extension() == ".png")
                    _files.insert(
                        entry.path().lexically_relative(pictures).replace_extension(".svg").generic_string());
    }

    /// Below the content folder; empty when there is none.
    std::string File(const std::string& address) const
    {
        // The first beginning under which a file is listed wins. One that matches but leads
        // nowhere passes on to the next, and finally to the address as written. If "ui/" stands
        // for "art/interface/", then "ui/heart" is first sought as "art/interface/heart".
        for (const auto& [beginning, folder] : _authored["folders"].members())
            if (address.starts_with(beginning))
                if (std::string file = Lookup(folder.AsText() + address.substr(beginning.size()));
                    !file.empty())
                    return file;
        return Lookup(address);
    }

    // The way back from File: swaps a folder for its beginning, then drops the ending. If "ui/"
    // stands for "art/interface/", the file "art/interface/heart.svg" gives "ui/heart". An empty
    // folder name is skipped, since every file name would begin with it.
    std::string AddressOf(const std::string& file) const
    {
        std::string address = file;
        for (const auto& [beginning, folder] : _authored["folders"].members())
            if (!folder.AsText().empty() && file.starts_with(folder.AsText())) {
                address = beginning + file.substr(folder.AsText().size());
                break;
            }
        // Longer endings stand before ".json", so "town.scene.json" becomes "town" and not
        // "town.scene".
        for (const char* ending : endings)
            if (address.ends_with(ending) && *ending)
                return address.substr(0, address.size() - std::string_view(ending).size());
        return address;
    }

    std::string Suggest(const std::string& address) const
    {
        Suggestion suggestion(address);
        for (const std::string& file : _files)
            suggestion.Consider(AddressOf(file));
        return suggestion.text();
    }

    std::vector<std::string> WithLabel(const std::string& label) const
    {
        // The set sorts the files and lists a file once even if both it and its folder have the
        // label. A place with a slash at its end means what lies below it; another must be the
        // whole file name with its ending.
        std::set<std::string> found;
        for (const Json& place : _authored["labels"][label].items())
            for (const std::string& file : _files)
                if (file == place.AsText() ||
                    (place.AsText().ends_with('/') && file.starts_with(place.AsText())))
                    found.insert(file);
        return {found.begin(), found.end()};
    }

    const std::set<std::string>& files() const { return _files; }

private:
    // The order decides which file an address without ending means: with "hero.template.json" and
    // "hero.png" side by side, "hero" is the template. The empty ending lets whole file names
    // serve as addresses.
    static constexpr const char* endings[] = {
        ".scene.json", ".template.json", ".asset.json", ".quest.json", ".person.json", ".json", ".dialogue",
        ".talk",       ".mind",          ".png",        ".svg",        ".webm",        ".mp4",  ""};

    std::string Lookup(const std::string& address) const
    {
        for (const char* ending : endings)
            if (_files.count(address + ending))
                return address + ending;
        return {};
    }

    Json _authored;
    std::set<std::string> _files;
};

struct LoadedAssets {
    // Owns the objects: a plain pointer to one of them must not outlive this struct.
    std::map<std::string, Object*> byFile;
    std::set<std::string> loading;
    std::set<std::string> broken; // and reported
    std::vector<std::pair<std::string, Delegate<const AssetResult&>>> requested;

    ~LoadedAssets()
    {
        for (auto& [file, asset] : byFile) {
            if (dynamic_cast<SceneObject*>(asset))
                DestroyNow(asset);
            else
                delete asset;
        }
    }
};

static PerRun<Catalogue> catalogue;
static PerRun<LoadedAssets> loaded;

/// Reports with the file and the field of a data asset.
class AssetReader : public FieldReader {
public:
    AssetReader(std::string file, Json authored) : _file(std::move(file)), _authored(std::move(authored)) {}

    void Report(const std::string& what) override
    {
        std::string place = Place();
        Log::Content(place.empty() ? _file : _file + ", " + place, what);
    }

    SceneObject* FindObject(const std::string& reference) override
    {
        // Assets know no scene; what they name can only be another file.
        return dynamic_cast<SceneObject*>(FindAsset(reference));
    }

private:
    /// The field, from the last line on that is known: "line 12, mood" for "lines[3].entryEffects[0].mood".
    std::string Place() const
    {
        std::string place = field;
        Json part = _authored;
        for (size_t at = 0; at < field.size();) {
            size_t end = std::min(field.find_first_of(".[]", at), field.size());
            std::string step = field.substr(at, end - at);
            at = std::min(field.find_first_not_of(".[]", end), field.size());
            part = part.isArray() ? part.At(size_t(std::atoi(step.c_str()))) : part[step];
            if (std::string line = part["note"].AsText(); line.starts_with("line "))
                place = at < field.size() ? line + ", " + field.substr(at) : line;
        }
        return place;
    }

    std::string _file;
    Json _authored;
};

Json Assets::Read(const std::string& file, std::string& problem)
{
    std::optional<std::string> text = Files::Read(Files::content() / file);
    if (!text) {
        problem = "can't be read";
        return {};
    }
    // Only the last ending counts here, ".json" for "town.scene.json". A file without a registered
    // form is parsed as JSON.
    auto form = TextForms().find(Files::Path(file).extension().string());
    if (form == TextForms().end())
        return Json::Parse(*text, &problem);
    if (ToCodePoints(*text).find(0xFFFD) == std::u32string::npos)
        return form->second(*text, problem);
    problem = "isn't written in UTF-8";
    return {};
}

static Object* MakeTemplate(const std::string& file, const Json& authored)
{
    ObjectBuilder builder(file);
    SceneObject& root = builder.Add(authored);
    // Fields and references are set here, so the root must not be handed out before.
    builder.Finish();
    return &root;
}

static Object* MakeData(const std::string& file, const Json& authored, std::string& problem)
{
    const Type* type = Type::Named(authored["type"].AsText());
    Object* object = type && type->create && !type->isComponent ? type->create() : nullptr;
    auto* asset = dynamic_cast<Asset*>(object);
    // Reached for an unknown type, a component, a type that can't be created, or a class that is
    // no Asset. Only the last leaves an object to delete; for the others the pointer is null and
    // the delete does nothing.
    if (!asset) {
        delete object;
        std::string name = authored["type"].AsText();
        problem = name.empty() ? "needs a \"type\""
                               : "there is no type \"" + name + "\"" + SuggestClass(name, false);
        return nullptr;
    }
    loaded->byFile[file] = asset; // before its fields, which may lead back here
    // Going through the address drops double endings: "pear.quest.json" is named "pear", where the
    // stem alone would be "pear.quest".
    asset->SetName(Files::Path(Assets::AddressOf(file)).stem().string());
    AssetReader reader(file, authored);
    for (const auto& [name, value] : authored.members()) {
        reader.field = name;
        if (const Field* field = type->FindField(name))
            field->read(static_cast<Object*>(asset), value, reader);
        else if (name != "type" && name != "note")
            reader.Problem("is not known" + SuggestField(*type, name));
    }
    if (const Field* guid = type->FindField("guid"); guid && authored["guid"].AsText().empty())
        guid->read(static_cast<Object*>(asset), asset->name(), reader); // a file's name is its identity
    // Otherwise what the checks report would be blamed on the field that was read last.
    reader.field.clear();
    Value::CheckShown(*type, static_cast<Object*>(asset), authored, reader);
    for (const Type* each = type; each && FieldReader::isChecking(); each = each->base)
        for (const auto& check : each->checks)
            check(*asset, reader);
    return asset;
}

static Object* LoadDocument(const std::string& file, std::string& problem)
{
    Json authored = Assets::Read(file, problem);
    if (!problem.empty())
        return nullptr;
    // A document with "components" is a template whatever its ending says; the rest must name a
    // "type".
    bool isTemplate = file.ends_with(".template.json") || authored.Has("components");
    return isTemplate ? MakeTemplate(file, authored) : MakeData(file, authored, problem);
}

// A caller who passes `problem` takes over the reporting: nothing is logged then, and the text is
// written only on failure. Without it a broken file is logged once in a run, but an address
// without a file each time.
Object* Assets::Find(const std::string& address, std::string* problem)
{
    std::string reason;
    std::string file = catalogue->File(address);
    // Asked before the loading set, because a data asset that is still being read is already here
    // and may be referred to. A template gets here only when it is finished, so one that leads
    // back to itself is refused below.
    if (auto found = loaded->byFile.find(file); found != loaded->byFile.end())
        return found->second;

    Object* object = nullptr;
    if (file.empty()) {
        reason = "there is no asset \"" + address + "\"" + catalogue->Suggest(address);
    } else if (!loaded->loading.insert(file).second) {
        reason = "contains itself";
    } else {
        std::string ending = Files::Path(file).extension().string();
        auto loader = Loaders().find(ending);
        if (ending == ".json" || TextForms().count(ending))
            object = LoadDocument(file, reason);
        else if (loader != Loaders().end())
            object = loader->second(Files::content() / file, reason);
        else
            reason = "files of this kind can't be loaded";
        // Taken out after a failure too, so a later call tries the file again instead of saying
        // that it contains itself.
        loaded->loading.erase(file);
    }

    if (object) {
        loaded->byFile[file] = object;
        // The address is the one by which the file was first loaded; later calls with another
        // spelling return early and leave it. OnLoaded comes last, when fields, name and address
        // are set.
        if (auto* asset = dynamic_cast<Asset*>(object)) {
            asset->_address = address;
            if (asset->_name.empty())
                asset->_name = Files::Path(file).stem().string();
            asset->OnLoaded();
        }
    } else if (problem) {
        *problem = (file.empty() ? "" : file + ": ") + reason;
    } else if (file.empty()) {
        Log::Content("assets", reason);
    } else if (loaded->broken.insert(file).second) {
        Log::Content(file, reason);
    }
    return object;
}

bool Assets::Exists(const std::string& address)
{
    return !catalogue->File(address).empty();
}

void Assets::LoadAsync(const std::string& address, Delegate<const AssetResult&> onLoaded)
{
    loaded->requested.emplace_back(address, std::move(onLoaded));
}

void Assets::StepLoads()
{
    // The queue is emptied before the first callback, so a callback may ask for another load
    // without disturbing this loop; that one waits for the next step. The loading itself happens
    // here, within the call.
    for (const auto& [address, onLoaded] : std::exchange(loaded->requested, {})) {
        AssetResult result;
        result.asset = Find(address, &result.problem);
        onLoaded(result);
    }
}

std::vector<Object*> Assets::WithLabel(const std::string& label)
{
    std::vector<Object*> found;
    // Files that fail to load are left out of the result; Find has reported them.
    for (const std::string& file : FilesWithLabel(label))
        if (Object* asset = Find(file))
            found.push_back(asset);
    return found;
}

std::vector<std::string> Assets::FilesWithLabel(const std::string& label)
{
    return catalogue->WithLabel(label);
}

Files::Path Assets::File(const std::string& address)
{
    std::string file = catalogue->File(address);
    return file.empty() ? Files::Path() : Files::content() / file;
}

std::string Assets::AddressOf(const std::string& file)
{
    return catalogue->AddressOf(file);
}

std::vector<std::string> Assets::WithEnding(std::string_view ending)
{
    // The result holds file names with their endings, in sorted order. The ending ".json" also
    // finds ".scene.json" and the other double ones.
    std::vector<std::string> found;
    for (const std::string& file : catalogue->files())
        if (file.ends_with(ending))
            found.push_back(file);
    return found;
}

void Assets::ReportKind(const std::string& address, const Type& wanted)
{
    Log::Content(address, "is no " + wanted.name);
}
