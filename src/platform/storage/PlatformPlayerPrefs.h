#pragma once

#include "engine/object/Ref.h"
#include "platform/AsyncRequest.h"
#include "platform/PlatformTypes.h"

#include <map>

class PlatformSettings;

/// Three independent tables: a key can hold something in each.
struct PlayerPrefsSaveData {
    std::map<std::string, int> savedInt;
    std::map<std::string, float> savedFloat;
    std::map<std::string, std::string> savedString;

    bool operator==(const PlayerPrefsSaveData&) const = default;

    // The file: three counts, then all numbers, floats and texts, each behind its key.
    std::string ToBytes() const;
    /// Throws when they are damaged.
    static PlayerPrefsSaveData FromBytes(std::string_view bytes);
};

/// Small values that are kept where the platform keeps files. They are there once a `Load` has ended; what was set
/// before it is gone then.
class PlatformPlayerPrefs {
public:
    static constexpr const char* usualContainer = "SaveData";
    static constexpr const char* usualFile = "PlayerPrefs";

    void Initialize(PlatformSettings* settings);
    void Update(); // the frame's part

    /// Ends what is under way. Without a file that can be read they are empty, and the request fails.
    RequestRef<> Load(const ContainerID& container = usualContainer, const std::string& filename = usualFile);
    RequestRef<> Save();
    /// And saves that.
    RequestRef<> DeleteAll();

    // Nothing of this saves.
    void DeleteKey(const std::string& key);
    bool HasKey(const std::string& key) const;
    int GetInt(const std::string& key, int fallback = 0) const;
    float GetFloat(const std::string& key, float fallback = 0) const;
    std::string GetString(const std::string& key, const std::string& fallback = "") const;
    void SetInt(const std::string& key, int value) { _data->savedInt[key] = value; }
    void SetFloat(const std::string& key, float value) { _data->savedFloat[key] = value; }
    void SetString(const std::string& key, const std::string& value) { _data->savedString[key] = value; }

private:
    Ref<PlatformSettings> _settings;
    std::shared_ptr<PlayerPrefsSaveData> _data = std::make_shared<PlayerPrefsSaveData>();
    bool _isLoaded = false;
    ContainerID _container;
    std::string _filename;
    AsyncRequestScheduler _scheduler;
};
