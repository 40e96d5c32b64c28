/*
 * Checks how input tags in a text are replaced for the device in hand: by a key's name for the
 * keyboard, by a sprite tag for gamepad and touch. A listener answers the query for the device
 * from two static variables, which the test changes between its expectations.
 */
#include "core/messages/ScreenMessages.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/text/SpriteSheet.h"
#include "input/navigation/ControllerType.h"
#include "input/prompts/InputLocalisedTextMapping.h"
#include "input/prompts/PromptPaths.h"
#include "text/localisation/LocalisationSettings.h"

static ControllerType device;
static ConsoleType family;

// The listener is given as a template argument and so cannot capture anything, which is why its
// answers lie in statics.
static void TellDevice(QConsoleType& query)
{
    query.controllerType = device;
    query.consoleType = family;
}

TEST_F(World, TextsShowTheButtonsOfTheDeviceInHand)
{
    Files::SetContent(CONTENT_DIR);
    Messenger::AddPersistentListener<QConsoleType, &TellDevice>();
    auto* mapping = Assets::Load<InputLocalisedTextMapping>("Assets/6. Settings/Input Texts");
    ASSERT_TRUE(mapping);
    LocalisationSettings::SetLanguageIndex(1);
    auto shown = [&](const char* text, MobilePath touch = MobilePath::none) {
        return mapping->GetReplacedText(text, touch);
    };

    device = ControllerType::Keyboard;
    EXPECT_EQ(shown("No tags"), "No tags");
    // An unknown action leaves nothing in place of its tag, while the text around it stays,
    // including the space before the exclamation mark.
    EXPECT_EQ(shown("<input Jump>, <input Jump> or <input Fly>!"), "Space, Space or !");

    device = ControllerType::Gamepad;
    for (auto [console, sheet] : {std::pair(ConsoleType::Playstation, "PlaystationAtlas"),
                                  std::pair(ConsoleType::Xbox, "XboxAtlas")}) {
        family = console;
        // The index is looked up on the sheet, so reordering its sprites does not break the test.
        std::string index = std::to_string(SpriteSheet::Named(sheet)->IndexOf("buttonSouth"));
        EXPECT_EQ(shown("<input Jump>"), std::string("<sprite=\"") + sheet + "\" index=" + index + ">");
    }

    // The family is still Xbox from the loop, yet touch has to win and take its own atlas.
    device = ControllerType::Touch;
    std::string marker = shown("<input Jump>", MobilePath::marker);
    EXPECT_TRUE(marker.starts_with("<sprite=\"TouchAtlas\" index=")) << marker;
    std::string own = std::to_string(SpriteSheet::Named("TouchAtlas")->IndexOf("running"));
    EXPECT_EQ(shown("Hold <input Sprint>"), "Hold <sprite=\"TouchAtlas\" index=" + own + ">");
}
