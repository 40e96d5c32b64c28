/*
 * Checks that settings take effect, survive a restart and cope with files that are strange,
 * damaged or impossible to write. A test assigns to the static members of SettingsManager, calls
 * Save, and then either reads the JSON on disk or calls Start to begin another run over the same
 * data folder. Initialise has to come before assignments, and in each run it is called anew.
 * Preferences are a second store beside the settings file, and some settings are taken from there.
 */
#include "audio/SoundHandler.h"
#include "engine/World.h"
#include "engine/json/Json.h"
#include "engine/run/Log.h"
#include "engine/run/Preferences.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/settings/SettingsManager.h"

/// The game's own content, and a device on which nothing is stored.
class SettingsTest : public World {
protected:
    SettingsTest()
    {
        // The language of the first run comes from the system, so a fixed locale keeps the machine
        // that runs the tests from deciding it. A test that wants another one overwrites this
        // before Initialise.
        setenv("LC_ALL", "C", 1);
        Start();
    }
    // The environment belongs to the whole process and would otherwise reach the tests that run
    // later. The variable is removed, not put back to what it was before.
    ~SettingsTest() override { unsetenv("LC_ALL"); }

    /// Another run of the game on the same device.
    void Start() const
    {
        // Only what is held in memory starts afresh. The files under the data folder stay, which
        // is what makes this a second run and not a new device.
        PerRunBase::ResetAll();
        Files::SetContent(CONTENT_DIR);
        Files::SetPersistentData(folder / "data");
    }

    // The path is asked for on each call because it depends on the folder that Start sets.
    static Files::Path File() { return Files::persistentData() / "SettingsData.json"; }
    // Reads the disk, not the manager, so it shows what was really written. A missing file counts
    // as empty text.
    static Json Saved() { return Json::Parse(Files::Read(File()).value_or(""))["settings"]; }
};

TEST_F(SettingsTest, TheFirstRunSpeaksTheSystemsLanguage)
{
    // Replaces the "C" of the constructor. A Russian system should lead to language index 1, which
    // is checked in the saved file below.
    setenv("LC_ALL", "ru_RU.UTF-8", 1);
    bool isDone = false;
    SettingsManager::Initialise([&] { isDone = true; });
    // The callback has run by the time Initialise returns, so no frames need to be played.
    EXPECT_TRUE(isDone);
    EXPECT_FALSE(SettingsManager::hasSettingsData());
    EXPECT_EQ(LocalisationSettings::GetTextValue("PANEL_PAUSE_MAP", true), "Карта");
    SettingsManager::Save();
    // A first save writes the full set, not only what differs from the defaults. Whoever adds or
    // removes a saved setting has to change this number.
    EXPECT_EQ(Saved().size(), 21u);
    EXPECT_EQ(Saved()["language"].AsInt(), 1);
}

TEST_F(SettingsTest, WhatIsSetTakesEffectAndComesBack)
{
    // Initialise has not run yet, so the assignment is dropped and the value stays at 1.
    SettingsManager::volumeUI = 0.5f;
    EXPECT_EQ(SettingsManager::volumeUI, 1) << "nothing can be set before loading";

    SettingsManager::Initialise();
    SettingsManager::volumeUI = 0.3f;
    SettingsManager::joystickEnabled = false;
    SettingsManager::useColorBlind = true;
    // This value is itself JSON kept as text, so its quotes have to survive being written into the
    // settings file and read back.
    SettingsManager::remapInputSettings = R"({"Jump":"<Keyboard>/j"})";
    SettingsManager::graphics = SettingsGraphicEnum::Low;
    SettingsManager::SetLanguage(1);
    // A volume reaches the sound code on assignment, before anything is saved.
    EXPECT_EQ(SoundHandler::volumeUI, 0.3f);
    SettingsManager::Save();

    // Clears the values in memory, so what is found after the next Initialise must come from the
    // file.
    Start();
    SettingsManager::Initialise();
    EXPECT_TRUE(SettingsManager::hasSettingsData());
    EXPECT_EQ(SettingsManager::volumeUI, 0.3f);
    EXPECT_EQ(SoundHandler::volumeUI, 0.3f);
    EXPECT_FALSE(SettingsManager::joystickEnabled);
    EXPECT_FALSE(SettingsManager::useColorBlind);
    EXPECT_EQ(SettingsManager::remapInputSettings.value(), R"({"Jump":"<Keyboard>/j"})");
    EXPECT_EQ(SettingsManager::graphics, SettingsGraphicEnum::Low);
    EXPECT_EQ(LocalisationSettings::languageIndex(), 1);

    // With the file gone, a save that writes would bring it back. Its absence afterwards proves
    // that Save skips the disk when nothing was changed since loading.
    std::filesystem::remove(File());
    SettingsManager::Save();
    EXPECT_FALSE(std::filesystem::exists(File())) << "nothing has changed";
}

TEST_F(SettingsTest, KeepsWhatItCanOfStrangeFiles)
{
    // One fault of each kind: an index out of range, text where a number belongs, a key nobody
    // knows, and an entry outside "settings". Each is handled alone, so the good 0.25 is kept
    // while 99 becomes 0 and "loud" becomes 1.
    Files::Write(File(), R"({"settings": {"language": 99, "volumeMusic": 0.25, "volumeSFX": "loud",
                             "useXLText": true, "hatColour": "green"}, "later": 1})");
    // No frame rate option matches 144, so the setting ends up at Thirty.
    Preferences::SetInt("orvan_fps", 144);
    SettingsManager::Initialise();
    EXPECT_EQ(SettingsManager::volumeMusic, 0.25f);
    EXPECT_EQ(SettingsManager::volumeSFX, 1);
    EXPECT_TRUE(SettingsManager::useXLText);
    EXPECT_EQ(SettingsManager::frameRate, SettingsFrameRateEnum::Thirty);
    EXPECT_EQ(SettingsManager::language(), 0);
    // Without a change Save would write nothing, and the check for the unknown key would only see
    // the old file.
    SettingsManager::volumeUI = 0;
    SettingsManager::Save();
    EXPECT_EQ(Saved()["hatColour"].AsText(), "green");

    Log::Capture log;
    Start();
    // The text breaks off inside a key. Loading still has to call back, or whoever waits for it
    // would wait for ever, and the volume is 1 again, not the 0.25 of the run before.
    Files::Write(File(), R"({"settings": {"language": 1, "vol)");
    bool isDone = false;
    SettingsManager::Initialise([&] { isDone = true; });
    EXPECT_TRUE(isDone);
    EXPECT_EQ(SettingsManager::volumeMusic, 1);
}

TEST_F(SettingsTest, DamagedPreferencesAreKeptBesideTheNewOnes)
{
    Files::Path file = Files::persistentData() / "Preferences.json";
    std::string damaged = R"({"letter": "Dear makers, )";
    Files::Write(file, damaged);
    Log::Capture log;
    // The first access reads the damaged file. Its text has to be set aside before the new
    // preferences are written, as they go to the same name.
    Preferences::SetInt("orvan_Graphics", 1);
    EXPECT_TRUE(log.Has("is damaged"));
    EXPECT_EQ(Files::Read(Files::persistentData() / "Preferences.damaged.json"), damaged);
}

/// What the first seconds in the menu found out about it, say.
TEST_F(SettingsTest, TheDevicesOwnSettingsNeedNoFile)
{
    // Written before Initialise, which picks it up although there is no settings file.
    // hasSettingsData speaks of that file alone and stays false.
    Preferences::SetInt("orvan_Graphics", int(SettingsGraphicEnum::Low));
    SettingsManager::Initialise();
    EXPECT_FALSE(SettingsManager::hasSettingsData());
    EXPECT_EQ(SettingsManager::graphics, SettingsGraphicEnum::Low);
}

TEST_F(SettingsTest, AFailedSaveIsTriedAgain)
{
    Log::Capture log;
    SettingsManager::Initialise();
    SettingsManager::Save();
    std::filesystem::remove(File());
    // A directory that is not empty now sits where the file should go, so writing there must fail.
    std::filesystem::create_directories(File() / "in the way");
    SettingsManager::volumeUI = 0;
    SettingsManager::Save();
    EXPECT_TRUE(log.Has("was not saved"));
    std::filesystem::remove_all(File());
    // Nothing was assigned since the failed attempt, so this writes only if the failure left the
    // change marked as unsaved.
    SettingsManager::Save();
    // The default of 1 differs from the expected 0, so a missing entry fails the test too.
    EXPECT_EQ(Saved()["volumeUI"].AsFloat(1), 0);
}

TEST_F(SettingsTest, OptionsAreListedInTheirOrder)
{
    using Rates = SettingsFrameRateEnumHelper;
    EXPECT_EQ(Rates::GetLocalisedData().back(), "No limit");
    EXPECT_EQ(Rates::GetIndexFromEnum(SettingsFrameRateEnum::Unlimited), 2);
    EXPECT_EQ(Rates::GetEnumFromIndex(1), SettingsFrameRateEnum::Sixty);
    // A value outside the list gives -1 for frame rates, whereas graphics fall back to index 1.
    // Code that uses the frame rate result as an index has to reckon with the -1.
    EXPECT_EQ(Rates::GetIndexFromEnum(SettingsFrameRateEnum(7)), -1);
    EXPECT_EQ(SettingsGraphicsEnumHelper::GetIndexFromEnum(SettingsGraphicEnum(7)), 1);
}
