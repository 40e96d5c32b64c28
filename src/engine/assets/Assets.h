#pragma once

#include "engine/assets/Asset.h"
#include "engine/event/Delegate.h"
#include "engine/json/Json.h"
#include "engine/object/SceneObject.h"
#include "engine/run/Files.h"

#include <string>
#include <vector>

/// What an asynchronous load reports. `asset` is none when it failed.
struct AssetResult {
    Ref<Object> asset;
    std::string problem;
};

/// Finds and loads what designers authored, each file once in a run. An address is a file's path below the content
/// folder, with or without its ending. content/catalogue.json can say that addresses with some beginning stand in
/// another folder, and gives files their labels.
class Assets {
public:
    /// None when there is no such asset or it is no `T`; that is reported. Templates load as their root object.
    template <class T>
    static T* Load(const std::string& address)
    {
        return As<T>(Find(address), address);
    }

    /// The same for what lies in the folder "resources".
    template <class T>
    static T* LoadResource(const std::string& path)
    {
        return Load<T>("resources/" + path);
    }

    static Object* Find(const std::string& address, std::string* problem = nullptr);
    static bool Exists(const std::string& address);
    /// Reports in a later frame.
    static void LoadAsync(const std::string& address, Delegate<const AssetResult&> onLoaded);

    /// Everything with that label, in the order of the addresses.
    static std::vector<Object*> WithLabel(const std::string& label);
    /// Their files, below the content folder.
    static std::vector<std::string> FilesWithLabel(const std::string& label);

    /// The file of an address; empty when there is none.
    static Files::Path File(const std::string& address);
    /// The address of a file below the content folder, as the catalogue has it, without its ending.
    static std::string AddressOf(const std::string& file);
    /// All addresses whose file has that ending.
    static std::vector<std::string> WithEnding(std::string_view ending);

    /// What a file below the content folder says, in whatever form it is written. Nothing is loaded.
    static Json Read(const std::string& file, std::string& problem);

    /// How files of one ending are loaded. Make a static one beside the class that it loads.
    struct Loader {
        Loader(const char* ending, Object* (*load)(const Files::Path& file, std::string& problem));
    };

    /// How data assets and templates are read from files that aren't JSON, by their ending. Likewise a static one.
    /// Parts of the data can have a note such as "line 12", by which reports then name their place.
    struct TextForm {
        TextForm(const char* ending, Json (*read)(const std::string& text, std::string& problem));
    };

    /// The frame's part: reports asynchronous loads.
    static void StepLoads();

private:
    template <class T>
    static T* As(Object* asset, const std::string& address)
    {
        T* found = ObjectAs<T>(asset);
        if (asset && !found)
            ReportKind(address, Type::Of<T>());
        return found;
    }
    static void ReportKind(const std::string& address, const Type& wanted);
};
