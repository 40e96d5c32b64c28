/*
 * Checks which interface sounds are started by which messages, using the authored sound settings.
 * The fixture builds a UISoundManager, and Heard sends one message and counts the playing
 * instances of the sound that a settings field names. A second test needs a loaded level, because
 * finding an instrument is silent before one is ready.
 */
#include "audio/SoundWorld.h"
#include "core/levels/LevelSettings.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/object/SceneObject.h"
#include "levels/LevelManager.h"
#include "progress/inventory/ItemId.h"
#include "screens/menu/MainMenuPanel.h"
#include "screens/pause/PausePanel.h"
#include "screens/settings/SettingsPanel.h"
#include "screens/sounds/UISoundSettings.h"

/// The interface's sounds as they are authored.
class UISoundTest : public SoundWorld {
protected:
    UISoundTest()
    {
        ObjectBuilder builder("test");
        SceneObject& manager = builder.Add(Json::Parse(R"({"name": "Sounds", "components": {
            "UISoundManager": {"settings": "settings/UI Sounds",
                "locFlute": {"localisationId": "ITEM_FLUTE_TITLE"}}}})"));
        builder.Finish();
        // Woken before any test sends a message, so the manager is there to hear it.
        manager.Awaken();
    }

    /// How often a sound of the settings is heard when something is told.
    template <class Message>
    int Heard(std::string UISoundSettings::*sound, Message message)
    {
        // Earlier sounds are stopped and a frame passes, so the count belongs to this message
        // alone. The member pointer picks the settings field. A sound whose event cannot be found
        // gives -1, so an expected 0 means silence and not a missing event.
        Audio::StopAll();
        Frames();
        Messenger::Dispatch(message);
        const SoundEvent* event = Audio::Find(SoundHandler::WithScheme((*settings).*sound));
        return event ? int(Audio::InstancesOf(*event).size()) : -1;
    }

    Ref<UISoundSettings> settings = Assets::Load<UISoundSettings>("settings/UI Sounds");
    using Sounds = UISoundSettings;
};

TEST_F(UISoundTest, ScreensAndControlsAreHeard)
{
    // Held as RootPanel because the messages carry that type. Closing the pause panel has a sound
    // of its own, while closing another panel, or naming none, gives the back sound.
    RootPanel* pause = &SceneObject::Create("Pause").Add<PausePanel>();
    RootPanel* other = &SceneObject::Create("Settings").Add<SettingsPanel>();

    EXPECT_EQ(Heard(&Sounds::inventoryOpen, NOpenPanel{.panel = pause}), 1);
    EXPECT_EQ(Heard(&Sounds::inventoryClose, NClosePanel{.panel = pause}), 1);
    EXPECT_EQ(Heard(&Sounds::back, NClosePanel{.panel = pause}), 0);
    EXPECT_EQ(Heard(&Sounds::back, NClosePanel{.panel = other}), 1);
    EXPECT_EQ(Heard(&Sounds::back, NClosePanel{}), 1);
    EXPECT_EQ(Heard(&Sounds::boxUncheck, NCheckBoxToggle{.isToggled = false}), 1);
    EXPECT_EQ(Heard(&Sounds::arrowLeft, NTextCarouselBtn{.isLeftClicked = true}), 1);
    EXPECT_EQ(Heard(&Sounds::navigateMainMenus, NMainTabSelected{.isTopNavigating = true}), 0);
    EXPECT_EQ(Heard(&Sounds::quit, NMainMenuBtnClicked{.name = MainBtnNames::Quit}), 1);
    EXPECT_EQ(Heard(&Sounds::settingsMoveSelection, NSliderSelectySelected{}), 0); // no settings are shown

    // Heard stopped whatever played before, so the single instance counted below comes from these
    // two messages together.
    Messenger::Dispatch(NClosePanel{}); // twice in one frame
    Messenger::Dispatch(NClosePanel{});
    EXPECT_EQ(Playing("uI_menus_back"), 1);
}

TEST_F(UISoundTest, AnInstrumentIsHeardWhenItIsFoundNotWhenItIsLoaded)
{
    NInventoryItemUpdate flute{.itemId = Assets::Load<ItemId>("items/Flute")};
    EXPECT_EQ(Heard(&Sounds::inventoryInstrumentGetFlute, flute), 0);

    SceneObject::Create("Level Manager").Add<LevelManager>();
    LevelManager::LoadLevel(Assets::Load<LevelSettings>("Hut"), {}, false);
    // Gives up after 500 frames, so a level that never gets ready fails the check below instead of
    // hanging the test.
    for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
        Frames();
    // The same message as before is heard now; only the level makes the difference.
    EXPECT_EQ(Heard(&Sounds::inventoryInstrumentGetFlute, flute), 1);
}
