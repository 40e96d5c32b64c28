#pragma once

#include "engine/object/EnumNames.h"
#include "engine/run/Files.h"

enum class FilePathRoot { None, DataPath, PersistentDataPath, StreamingAssetsPath };
ENUM_NAMES(FilePathRoot, {FilePathRoot::None, "None"}, {FilePathRoot::DataPath, "DataPath"},
           {FilePathRoot::PersistentDataPath, "PersistentDataPath"},
           {FilePathRoot::StreamingAssetsPath, "StreamingAssetsPath"})

Files::Path PathOf(FilePathRoot root);

/// How the files of a container are told from those of others.
enum class StandaloneStorageContainerBehaviour { Ignore, PrefixFilename, CreateSubdirectory };
ENUM_NAMES(StandaloneStorageContainerBehaviour, {StandaloneStorageContainerBehaviour::Ignore, "Ignore"},
           {StandaloneStorageContainerBehaviour::PrefixFilename, "PrefixFilename"},
           {StandaloneStorageContainerBehaviour::CreateSubdirectory, "CreateSubdirectory"})
