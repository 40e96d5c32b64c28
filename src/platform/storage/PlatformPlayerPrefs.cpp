#include "platform/storage/PlatformPlayerPrefs.h"

#include "engine/render/Texture.h"
#include "engine/run/Log.h"
#include "platform/BasePlatformSDK.h"
#include "platform/Platform.h"
#include "platform/PlatformSettings.h"
#include "platform/storage/StorageContainer.h"

#include <bit>

// ---- The file ----

/// Least significant byte first.
static void Write(std::string& bytes, uint32_t number)
{
    for (int shift = 0; shift < 32; shift += 8)
        bytes += char(number >> shift);
}

/// Behind its length in bytes, of which each byte holds 7 bits.
static void Write(std::string& bytes, const std::string& text)
{
    size_t length = text.size();
    for (; length >= 0x80; length >>= 7)
        bytes += char(length | 0x80);
    bytes += char(length);
    bytes += text;
}

std::string PlayerPrefsSaveData::ToBytes() const
{
    std::string bytes;
    for (size_t count : {savedInt.size(), savedFloat.size(), savedString.size()})
        Write(bytes, uint32_t(count));
    for (const auto& [key, value] : savedInt) {
        Write(bytes, key);
        Write(bytes, uint32_t(value));
    }
    for (const auto& [key, value] : savedFloat) {
        Write(bytes, key);
        Write(bytes, std::bit_cast<uint32_t>(value));
    }
    for (const auto& [key, value] : savedString) {
        Write(bytes, key);
        Write(bytes, value);
    }
    return bytes;
}

static std::string_view Take(std::string_view& bytes, size_t count)
{
    if (bytes.size() < count)
        throw std::runtime_error("The player prefs end too early");
    std::string_view taken = bytes.substr(0, count);
    bytes.remove_prefix(count);
    return taken;
}

static uint32_t TakeNumber(std::string_view& bytes)
{
    uint32_t number = 0;
    for (int shift = 0; char each : Take(bytes, 4)) {
        number |= uint32_t(uint8_t(each)) << shift;
        shift += 8;
    }
    return number;
}

static std::string TakeText(std::string_view& bytes)
{
    uint64_t length = 0;
    for (int shift = 0;; shift += 7) {
        if (shift > 28)
            throw std::runtime_error("The player prefs have a text without end");
        auto part = uint8_t(Take(bytes, 1)[0]);
        length |= uint64_t(part & 0x7f) << shift;
        if (part < 0x80)
            return std::string(Take(bytes, length));
    }
}

PlayerPrefsSaveData PlayerPrefsSaveData::FromBytes(std::string_view bytes)
{
    PlayerPrefsSaveData data;
    auto ints = int(TakeNumber(bytes)), floats = int(TakeNumber(bytes)), texts = int(TakeNumber(bytes));
    while (ints-- > 0) {
        std::string key = TakeText(bytes);
        data.savedInt[key] = int(TakeNumber(bytes));
    }
    while (floats-- > 0) {
        std::string key = TakeText(bytes);
        data.savedFloat[key] = std::bit_cast<float>(TakeNumber(bytes));
    }
    while (texts-- > 0) {
        std::string key = TakeText(bytes);
        data.savedString[key] = TakeText(bytes);
    }
    return data;
}

// ---- Loading and saving ----

/// Waits for what the back-end does in its own time.
template <class File>
class PlayerPrefsRequest : public AsyncRequest<> {
protected:
    static BaseStorageContainer& Storage(const ContainerID& container)
    {
        if (!Platform::SDK())
            throw std::runtime_error("Platform is not initialized!");
        return Platform::SDK()->Storage(container);
    }

    void OnUpdate() override
    {
        if (!_file->isCompleted())
            return;
        if (_file->error())
            return Fail(_file->error());
        OnDone();
        Success();
    }
    virtual void OnDone() {}

    RequestRef<File> _file;
};

class PlayerPrefsLoadRequest : public PlayerPrefsRequest<std::string> {
public:
    PlayerPrefsLoadRequest(ContainerID container, std::string filename)
        : _container(std::move(container)), _filename(std::move(filename))
    {
    }

    PlayerPrefsSaveData data;

private:
    void OnStarted() override { _file = Storage(_container).LoadBytes(_filename); }
    void OnDone() override { data = PlayerPrefsSaveData::FromBytes(_file->result()); }

    ContainerID _container;
    std::string _filename;
};

class PlayerPrefsSaveRequest : public PlayerPrefsRequest<void> {
public:
    PlayerPrefsSaveRequest(ContainerID container, std::string filename,
                           std::shared_ptr<PlayerPrefsSaveData> data)
        : _container(std::move(container)), _filename(std::move(filename)), _data(std::move(data))
    {
    }

private:
    void OnStarted() override { _file = Storage(_container).SaveBytes(_filename, _data->ToBytes()); }

    ContainerID _container;
    std::string _filename;
    std::shared_ptr<PlayerPrefsSaveData> _data;
};

void PlatformPlayerPrefs::Initialize(PlatformSettings* settings)
{
    _settings = settings;
}

void PlatformPlayerPrefs::Update()
{
    _scheduler.Update();
}

RequestRef<> PlatformPlayerPrefs::Load(const ContainerID& container, const std::string& filename)
{
    _container = container;
    _filename = filename;
    _scheduler.AbortAll();
    auto load = std::make_shared<PlayerPrefsLoadRequest>(container, filename);
    auto chain = load->ContinueWith([this, load = load.get()](AsyncRequest<>&) {
        if (load->error())
            Log::Warning("Loading player prefs failed, using default data");
        _data = std::make_shared<PlayerPrefsSaveData>(load->data);
        _isLoaded = true;
    });
    _scheduler.Schedule(chain);
    return chain;
}

RequestRef<> PlatformPlayerPrefs::Save()
{
    if (!_isLoaded)
        return std::make_shared<NoopAsyncRequest<>>(std::runtime_error("Data was never loaded!"));
    RequestRef<> save = std::make_shared<PlayerPrefsSaveRequest>(_container, _filename, _data);
    BasePlatformSDK* sdk = Platform::SDK();
    if (sdk && sdk->AreFeaturesSupported(PlatformFeature::StorageMetadata)) {
        PlatformPlayerPrefsSettings settings =
            _settings ? _settings->playerPrefs : PlatformPlayerPrefsSettings();
        StorageContainerMetadata shown{.image = settings.PlayerPrefsImage(),
                                       .title = settings.playerPrefsTitle};
        save = save->Continue(sdk->Storage(_container).SetMetadata(shown));
    }
    _scheduler.Schedule(save);
    return save;
}

RequestRef<> PlatformPlayerPrefs::DeleteAll()
{
    *_data = {};
    return Save();
}

// ---- Values ----

void PlatformPlayerPrefs::DeleteKey(const std::string& key)
{
    _data->savedInt.erase(key);
    _data->savedFloat.erase(key);
    _data->savedString.erase(key);
}

bool PlatformPlayerPrefs::HasKey(const std::string& key) const
{
    return _data->savedFloat.contains(key) || _data->savedInt.contains(key) ||
           _data->savedString.contains(key);
}

template <class T>
static T ValueOr(const std::map<std::string, T>& values, const std::string& key, const T& fallback)
{
    auto found = values.find(key);
    return found == values.end() ? fallback : found->second;
}

int PlatformPlayerPrefs::GetInt(const std::string& key, int fallback) const
{
    return ValueOr(_data->savedInt, key, fallback);
}

float PlatformPlayerPrefs::GetFloat(const std::string& key, float fallback) const
{
    return ValueOr(_data->savedFloat, key, fallback);
}

std::string PlatformPlayerPrefs::GetString(const std::string& key, const std::string& fallback) const
{
    return ValueOr(_data->savedString, key, fallback);
}
