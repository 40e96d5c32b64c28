/*
 * Checks how player preferences are turned into bytes, kept in a file and read back. The first
 * test fixes the byte form itself, and the others go through Platform::PlayerPrefs() with an
 * Android SDK, so loads and saves are requests that need frames to finish. Loading has to come
 * before saving, and a failed load leaves default data that can be changed and saved.
 */
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/render/Texture.h"
#include "engine/run/Files.h"
#include "platform/AndroidPlatformSDK.h"
#include "platform/Platform.h"
#include "platform/PlatformSettings.h"
#include "platform/PlatformWorld.h"
#include "platform/storage/AndroidStorageContainer.h"
#include "platform/storage/PlatformPlayerPrefs.h"

using namespace std::string_literals;
using State = AsyncRequestState;

// The form starts with three little-endian 32-bit counts, for ints, floats and strings, followed
// by the entries in that order. Texts have their length in front, seven bits to a byte with the
// high bit meaning more: 200 is 72 + 128, written c8 01. Files already saved depend on this form,
// so a change here makes them unreadable.
TEST(PlayerPrefsFileTest, HasOneFormForEver)
{
    const struct {
        PlayerPrefsSaveData data;
        std::string bytes;
    } cases[] = {
        {{}, std::string(12, '\0')},
        {{{{"a", 5}}}, "\1\0\0\0\0\0\0\0\0\0\0\0\1a\5\0\0\0"s},
        {{{}, {{"a", 1}}, {{"a", "-"}}}, "\0\0\0\0\1\0\0\0\1\0\0\0\1a\0\0\x80\x3f\1a\1-"s},
        {{{{std::string(200, 'k'), -2}}},
         "\1\0\0\0\0\0\0\0\0\0\0\0\xc8\1"s + std::string(200, 'k') + "\xfe\xff\xff\xff"},
    };
    for (const auto& [data, bytes] : cases) {
        EXPECT_EQ(data.ToBytes(), bytes);
        // Bytes after the last entry are ignored, but losing even one byte of an entry must throw.
        EXPECT_EQ(PlayerPrefsSaveData::FromBytes(bytes + "more"), data);
        if (bytes.size() > 12) {
            EXPECT_ANY_THROW(
                PlayerPrefsSaveData::FromBytes(std::string_view(bytes).substr(0, bytes.size() - 1)));
        }
    }
    // Counts of ff ff ff ff are -1 as signed numbers and are read as no entries. In the line
    // after, the length of a key has its high bit set in each byte and so does not end, which must
    // throw.
    EXPECT_EQ(PlayerPrefsSaveData::FromBytes(std::string(12, '\xff')), PlayerPrefsSaveData());
    EXPECT_ANY_THROW(PlayerPrefsSaveData::FromBytes("\1\0\0\0\0\0\0\0\0\0\0\0\xff\xff\xff\xff\xff\xff"s));
}

/// Shows what it keeps, with a picture.
struct Console : AndroidPlatformSDK {
    struct Container : AndroidStorageContainer {
        using AndroidStorageContainer::AndroidStorageContainer;
        RequestRef<> SetMetadata(const StorageContainerMetadata& metadata) override
        {
            shown = metadata;
            return std::make_shared<CompletedAsyncRequest>();
        }
        // Static because the SDK creates the container itself, so the test reads the metadata
        // through the type.
        static inline StorageContainerMetadata shown;
    };

    SystemIdentifier systemId() const override { return system; }
    PlatformFeature supportedFeatures() const override { return PlatformFeature::StorageMetadata; }
    std::unique_ptr<BaseStorageContainer> CreateContainer(const ContainerID& id) override
    {
        return std::make_unique<Container>(_requestQueue, id, FilePathRoot::PersistentDataPath,
                                           StandaloneStorageContainerBehaviour::CreateSubdirectory);
    }

    // Static so that a test can choose the system before Platform creates the SDK.
    static inline SystemIdentifier system;
};
COMPONENT(Console);

class PlayerPrefsTest : public PlatformTest {
protected:
    PlatformPlayerPrefs& prefs() { return Platform::PlayerPrefs(); }
    const Files::Path file = Files::persistentData() / "SaveData/PlayerPrefs";
};

TEST_F(PlayerPrefsTest, AreThereAgainAfterARestart)
{
    EXPECT_EQ(prefs().Save()->problem(), "Data was never loaded!");
    RequestRef<> early = prefs().Load();
    // Nothing is initialised, so no frame drives the request. Update is called by hand until the
    // load gives up, which is what ends this loop.
    while (!early->isCompleted())
        prefs().Update();
    EXPECT_EQ(early->problem(), "Platform is not initialized!");

    Platform::RegisterPlatformSDK<AndroidPlatformSDK>();
    Platform::Init(nullptr);
    // A new load takes the place of the pending one, which is aborted at once.
    RequestRef<> replaced = prefs().Load(), load = prefs().Load();
    EXPECT_EQ(replaced->problem(), "Request manualy aborted");
    EXPECT_EQ(Done(load)->state(), State::Fail) << "there is no file yet";
    EXPECT_TRUE(log.Has("Loading player prefs failed, using default data"));

    prefs().SetInt("hat", 3);
    // Ints, floats and strings are kept apart, so one key can hold 3 and "red" together, and
    // GetFloat("hat", 7) below still falls back to 7.
    prefs().SetString("hat", "red");
    RequestRef<> save = prefs().Save();
    prefs().SetFloat("scarf", 0.5f); // still in time
    EXPECT_EQ(Done(save)->problem(), "");
    // Changes the data in memory only. No save follows, so the next load brings "hat" back from
    // the file.
    prefs().DeleteKey("hat");
    EXPECT_FALSE(prefs().HasKey("hat"));

    EXPECT_EQ(Done(prefs().Load())->problem(), "");
    EXPECT_EQ(prefs().GetInt("hat"), 3);
    EXPECT_EQ(prefs().GetString("hat"), "red");
    EXPECT_EQ(prefs().GetFloat("scarf"), 0.5f);
    EXPECT_EQ(prefs().GetFloat("hat", 7), 7);

    // The header promises one int and the file ends there. The load fails, and the earlier values
    // are gone instead of staying half valid.
    Files::Write(file, "\1\0\0\0\0\0\0\0\0\0\0\0"s);
    EXPECT_EQ(Done(prefs().Load())->state(), State::Fail);
    EXPECT_FALSE(prefs().HasKey("hat"));
    // DeleteAll also writes the file: without a call of Save it now holds three counts of zero.
    EXPECT_EQ(Done(prefs().DeleteAll())->problem(), "");
    EXPECT_EQ(Files::Read(file), std::string(12, '\0'));
}

TEST_F(PlayerPrefsTest, HaveTheirPictureWhereThePlatformShowsOne)
{
    const auto begin = std::chrono::system_clock::now();
    for (SystemIdentifier system : {SystemIdentifier::PS4, SystemIdentifier::Android}) {
        PerRunBase::ResetAll();
        Texture picture(2, 2);
        PlatformSettings settings;
        settings.playerPrefs.playstation4ContainerImage = &picture;
        Console::system = system;
        Platform::RegisterPlatformSDK<Console>();
        Platform::Init(&settings);
        // Save refuses data that was never loaded, so a load comes first even if it finds no file.
        Done(prefs().Load());
        EXPECT_EQ(Done(prefs().Save())->problem(), "");
        EXPECT_EQ(Console::Container::shown.title, "UserData");
        EXPECT_GT(Console::Container::shown.lastUpdated, begin);
        // The picture is set in both rounds, but is passed on for PS4 alone; Android gets null.
        EXPECT_EQ(Console::Container::shown.image.get(),
                  system == SystemIdentifier::PS4 ? &picture : nullptr);
    }
}
