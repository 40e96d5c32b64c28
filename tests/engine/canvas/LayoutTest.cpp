/*
 * Checks how layout groups place and size their children. A group gets its fields from a short
 * JSON text and its children a known size, and Place measures the outcome from the group's upper
 * left. Changes only mark the layout for rebuilding, so a place that is read before Frames or
 * Layout::RebuildNow is still the old one.
 */
#include "engine/canvas/CanvasPainter.h"
#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/layout/LayoutGroup.h"
#include "engine/object/Describe.h"

/// As wide as one line of its letters, and higher the narrower it has to be.
struct Text : Graphic {
    int letters = 0;

    Vector2 preferredSize() const override
    {
        float perLine = std::max(1.0f, std::floor(rectTransform().size().x / 10));
        return {letters * 10, std::ceil(letters / perLine) * 20};
    }
    // Painting belongs to the graphics phase of the canvas; a call outside it fails the test.
    void Paint(CanvasPainter&) override { EXPECT_TRUE(Canvas::isRebuildingGraphics()); }
    void Write(int count)
    {
        letters = count;
        // The preferred size depends on the letters, so the layout has to be renewed along with
        // the drawing.
        RedrawAndLayout();
    }
};

class LayoutTest : public CanvasWorld {
protected:
    template <class T>
    T& Group(const char* fields, Vector2 size)
    {
        SceneObject& object = Box("Group", canvas->object(), {0, 0, size.x, size.y});
        return Add<T>(object, fields);
    }

    template <class T>
    static T& Add(SceneObject& object, const char* fields)
    {
        T& added = object.Add<T>();
        Json authored = Json::Parse(fields);
        // Fields are matched by name along the whole chain of types, since a group inherits some
        // of them from its bases. A name that is found nowhere is passed over, and the default
        // stays.
        for (const auto& [name, value] : authored.members())
            for (const Type* type = &added.type(); type; type = type->base)
                for (const Field& field : type->fields)
                    if (field.name == name)
                        field.read(static_cast<Object*>(&added), value, Value::LoggingReader());
        return added;
    }

    static RectTransform& Add(LayoutGroup& group, Vector2 size)
    {
        RectTransform& rect = RectTransform::Of(SceneObject::Create("R", &group.object()));
        rect.SetSize(size);
        return rect;
    }

    /// Left and top edge, width and height, all from the group's upper left.
    static Rect Place(const RectTransform& rect)
    {
        // Corner 1 is the upper left. World y grows upwards, so its difference is taken the other
        // way round to count downwards.
        Vector3 top = rect.worldCorners()[1],
                origin = rect.object().parent()->Get<RectTransform>()->worldCorners()[1];
        return {top.x - origin.x, origin.y - top.y, rect.size().x, rect.size().y};
    }
};

TEST_F(LayoutTest, RowsKeepSizesOrShareTheRoom)
{
    struct Case {
        const char* fields;
        Rect first, second;
    };
    // The children need 80 of 300. At the lower right they start at 300 - 80 = 220, with tops at
    // 100 - 20 = 80 and 100 - 40 = 60. With expandWidth alone each slot gets half of the spare
    // 220: the first child is centred in 160 and lands at 55, the second at 160 + 55 = 215. With
    // controlWidth as well, the children themselves become 150 wide.
    const Case cases[] = {
        {R"({ "spacing": 10, "padding": [5, 5, 7, 7] })", {5, 7, 50, 20}, {65, 7, 30, 40}},
        {R"({ "alignment": "LowerRight" })", {220, 80, 50, 20}, {270, 60, 30, 40}},
        {R"({ "alignment": "MiddleCenter", "expandWidth": true })", {55, 40, 50, 20}, {215, 30, 30, 40}},
        {R"({ "controlWidth": true, "expandWidth": true })", {0, 0, 150, 20}, {150, 0, 150, 40}},
        {R"({ "controlHeight": true, "expandHeight": true })", {0, 0, 50, 100}, {50, 0, 30, 100}},
    };
    for (const Case& each : cases) {
        auto& row = Group<HorizontalLayoutGroup>(each.fields, {300, 100});
        RectTransform& first = Add(row, {50, 20});
        // An inactive child between the two takes neither room nor spacing.
        Add(row, {99, 99}).object().SetActive(false);
        RectTransform& second = Add(row, {30, 40});
        Frames();
        EXPECT_EQ(Place(first), each.first) << each.fields;
        EXPECT_EQ(Place(second), each.second) << each.fields;
    }
}

TEST_F(LayoutTest, ElementsAskAndShareWhatIsLeft)
{
    auto& row = Group<HorizontalLayoutGroup>(R"({ "controlWidth": true })", {300, 100});
    RectTransform& fixed = Add(row, {1, 1});
    fixed.object().Add<LayoutElement>().SetPreferredSize({100, -1});
    RectTransform& growing = Add(row, {1, 1});
    Add<LayoutElement>(growing.object(), R"({ "flexibleSize": [1, -1] })");
    RectTransform& apart = Add(row, {1, 1});
    // If this one took part, it would get half of the 200 that the fixed one leaves. Ignored, it
    // keeps its width of 1.
    Add<LayoutElement>(apart.object(), R"({ "ignoreLayout": true, "flexibleSize": [1, -1] })");
    Frames();
    EXPECT_EQ(Place(fixed).width, 100);
    EXPECT_EQ(Place(growing).width, 200);

    fixed.Get<LayoutElement>()->SetPreferredSize({0, -1}); // how a button is taken out of a row
    Frames();
    EXPECT_EQ(Place(growing).width, 300);
    EXPECT_EQ(Place(growing).x, 0);
    EXPECT_EQ(Place(apart).width, 1);
}

TEST_F(LayoutTest, AColumnFitsItsTexts)
{
    auto& column = Group<VerticalLayoutGroup>(
        R"({ "controlWidth": true, "controlHeight": true, "expandWidth": true })", {100, 5});
    Add<ContentSizeFitter>(column.object(), R"({ "verticalFit": "PreferredSize" })");
    Text& text = Add(column, {1, 1}).object().Add<Text>();
    Text& below = Add(column, {1, 1}).object().Add<Text>();
    text.Write(25);
    below.Write(3);
    // Widths must be settled before heights: at the starting width of 1 the 25 letters would ask
    // for 25 lines, at 100 for 3. The fitter then makes the column 60 + 20 = 80 high.
    Frames();
    EXPECT_EQ(Place(text.rectTransform()), (Rect{0, 0, 100, 60}));
    EXPECT_EQ(Place(below.rectTransform()), (Rect{0, 60, 100, 20}));
    EXPECT_EQ(RectTransform::Of(column.object()).size().y, 80);

    text.Write(5); // at once when asked, else by the frame's end
    EXPECT_EQ(Place(below.rectTransform()).y, 60);
    // Five letters fit on one line, so the lower text moves up from 60 to 20.
    Layout::RebuildNow(RectTransform::Of(column.object()));
    EXPECT_EQ(Place(below.rectTransform()).y, 20);
    Destroy(&text.object());
    Frames(2);
    EXPECT_EQ(Place(below.rectTransform()).y, 0);
    EXPECT_FALSE(Canvas::isRebuildingLayout());
}

TEST_F(LayoutTest, GridsFillRowByRow)
{
    // Two cells and the gap take 90 of the 100, so the third cell starts a new row at 30 + 5 = 35.
    auto& grid = Group<GridLayoutGroup>(R"({ "cellSize": [40, 30], "spacing": [10, 5] })", {100, 100});
    std::vector<RectTransform*> cells;
    for (int i = 0; i < 3; ++i)
        cells.push_back(&Add(grid, {1, 1}));
    Frames();
    EXPECT_EQ(Place(*cells[1]), (Rect{50, 0, 40, 30}));
    EXPECT_EQ(Place(*cells[2]), (Rect{0, 35, 40, 30}));
    // Cells follow the order of the siblings, and a change of that order alone has to bring a new
    // layout.
    cells[2]->object().SetSiblingIndex(0);
    Frames();
    EXPECT_EQ(Place(*cells[2]), (Rect{0, 0, 40, 30}));
}
