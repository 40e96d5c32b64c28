#include "devtools/DebugMenu.h"

#include "engine/World.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/controls/Button.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"

class DebugMenuTest : public World {
protected:
    DebugMenuTest() { Files::SetContent(CONTENT_DIR); }

    static std::string Selected(const MenuNavigationEntry& in)
    {
        for (const auto& each : in.ChildEntries)
            if (each->IsSelected)
                return each->Name;
        MenuNavigationEntry* open = in.ExpandedChild(true);
        return open ? Selected(*open) : "";
    }
    std::string selected() const { return Selected(menu.root()); }

    DebugMenu menu{"Tools"};
};

TEST_F(DebugMenuTest, FindsItsWayByPathsAndKeys)
{
    std::string done;
    menu.AddLabel("Hello");
    menu.AddButton([&] { done += "rain "; }, "Weather/Wet/Rain");
    menu.AddLabel("Weather/Wet/Cold");
    menu.AddButton([&] { done += "snow "; }, "Weather/Wet/Snow");
    menu.AddButton([&] { done += "quit "; }, "Quit");
    EXPECT_EQ(menu.AddLabel("Quit/Really"), nullptr);
    ASSERT_EQ(menu.root().ChildEntries.size(), 3u);
    EXPECT_EQ(menu.AddLabel(std::vector<std::string>{"Weather", "Wet", "Wind/Rain"})->Name, "Wind/Rain");

    menu.Toggle();
    menu.Down();
    EXPECT_EQ(selected(), "Weather");
    menu.Down();
    EXPECT_EQ(selected(), "Quit");
    menu.Down(); // around, past the label
    menu.Right();
    EXPECT_EQ(selected(), "Wet");
    menu.Right();
    EXPECT_EQ(selected(), "Rain");
    menu.Up();
    EXPECT_EQ(selected(), "Snow");
    menu.Submit();
    EXPECT_EQ(done, "snow ");
    EXPECT_FALSE(menu.Active);
    menu.Left();
    EXPECT_EQ(selected(), "Wet");
}

TEST_F(DebugMenuTest, IsPressedOnTheScreenWhileItIsOpen)
{
    int rained = 0;
    menu.AddButton(
        [&] {
            ++rained;
            menu.Clear();
        },
        "Rain");
    menu.Draw();
    EXPECT_TRUE(Scenes::GetAll<Button>().empty());
    menu.Toggle();
    menu.Draw();
    Frames();
    ASSERT_EQ(Scenes::GetAll<Button>().size(), 1u);
    Scenes::GetAll<Button>().front()->Click();
    menu.Draw();
    Frames();
    EXPECT_EQ(rained, 1);
    EXPECT_TRUE(Scenes::GetAll<Button>().empty());
}
