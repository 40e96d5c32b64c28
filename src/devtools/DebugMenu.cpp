/*
 * Keeps a tree of menu entries and shows each open submenu as a column. Key commands move a
 * selection through the tree, and clicks on the drawn buttons end in the same Submit methods as
 * the keys. Both just change flags on the entries, IsSelected and IsExpanded; the picture follows
 * at the next Draw, which builds it anew when its text has changed. Drawn rows point back at their
 * entries, so the canvas has to go before the tree does.
 */
#include "devtools/DebugMenu.h"

#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/GraphicRaycaster.h"
#include "engine/canvas/controls/Button.h"
#include "engine/canvas/controls/InputField.h"
#include "engine/canvas/controls/ScrollView.h"
#include "engine/canvas/layout/Layout.h"
#include "engine/run/Log.h"
#include "engine/text/Label.h"

#include <algorithm>

// ---- The tree ----

static MenuNavigationEntry* AsNavigation(MenuEntry& entry)
{
    // Null for labels, buttons and text fields, which callers use to tell submenus from the rest.
    return dynamic_cast<MenuNavigationEntry*>(&entry);
}

MenuNavigationEntry* MenuNavigationEntry::ExpandedChild(bool last) const
{
    MenuNavigationEntry* found = nullptr;
    // With last set, later finds replace earlier ones; without it the first one stays. When the
    // first and third children are open, true gives the third and false the first.
    for (const auto& each : ChildEntries)
        if (auto* navigation = AsNavigation(*each); navigation && navigation->IsExpanded && (last || !found))
            found = navigation;
    return found;
}

int MenuNavigationEntry::FirstSelectable() const
{
    // Labels and text fields are passed over: a label followed by a button gives 1.
    auto found = std::find_if(ChildEntries.begin(), ChildEntries.end(),
                              [](const auto& each) { return each->IsSelectable(); });
    return found == ChildEntries.end() ? -1 : int(found - ChildEntries.begin());
}

void MenuNavigationEntry::CloseChildren(const MenuEntry* but)
{
    for (const auto& each : ChildEntries) {
        if (each.get() == but)
            continue;
        auto* navigation = AsNavigation(*each);
        if (!navigation) {
            each->Deselect();
            continue;
        }
        // Deselect() would leave IsExpanded as it is, so both flags are cleared here, and then
        // those of everything below.
        navigation->IsExpanded = navigation->IsSelected = false;
        navigation->CloseChildren();
    }
}

// Opens the submenu as soon as the selection reaches it. Closing the siblings and then everything
// below leaves one open branch at this level, with the selection at its end.
void MenuNavigationEntry::Select()
{
    IsSelected = IsExpanded = true;
    if (Parent)
        Parent->CloseChildren(this);
    CloseChildren();
}

// Clears the selection in the whole branch but leaves IsExpanded alone, so open columns stay open.
void MenuNavigationEntry::Deselect()
{
    IsSelected = false;
    for (const auto& each : ChildEntries)
        each->Deselect();
}

// On an entry that is selected and open, the first Submit closes it, and the second opens it again
// and moves the selection to its first selectable child. A click on one that isn't selected opens
// it without moving in.
void MenuNavigationEntry::Submit()
{
    IsExpanded = !IsExpanded;
    if (!IsExpanded)
        return;
    if (Parent)
        Parent->CloseChildren(this);
    int first = FirstSelectable();
    if (!IsSelected || first < 0)
        return;
    // Has to come before the child is selected: Current() searches from the root and would stop at
    // this entry.
    Deselect();
    ChildEntries[size_t(first)]->Select();
}

void ButtonEntry::Submit()
{
    // Clear() frees this entry, so the function runs from a local copy and no member is read after
    // it. The menu is toggled first, so a callback that sets Active has the last word.
    auto call = callback; // which may clear the menu
    debugMenu->Toggle();
    if (call)
        call();
}

DebugMenu::DebugMenu(std::string name) : _name(std::move(name))
{
    Clear();
}

DebugMenu::~DebugMenu()
{
    // The members, and with them the tree, go after this body, so the buttons are gone before the
    // entries they refer to.
    Destroy(_canvas.get());
}

// Pointers that the Add methods gave out are invalid after this, since the whole tree is replaced.
void DebugMenu::Clear()
{
    Destroy(_canvas.get()); // its buttons know the entries
    _canvas = nullptr;
    _root = std::make_unique<MenuNavigationEntry>();
    _root->Name = _name;
    Active = false;
}

// Every segment but the last names a submenu, made when it isn't there yet. "Weather/Rain/Begin"
// finds or makes Weather, then Rain in it, and puts the entry into Rain as Begin. The last name
// isn't compared with others, so the same path twice gives two entries.
template <class T>
T* DebugMenu::Add(std::unique_ptr<T> entry, const MenuPath& path)
{
    MenuNavigationEntry* place = _root.get();
    // Written as i + 1 because size() - 1 would wrap round to a huge number for an empty list.
    for (size_t i = 0; i + 1 < path.segments.size(); ++i) {
        const std::string& segment = path.segments[i];
        auto known = std::find_if(place->ChildEntries.begin(), place->ChildEntries.end(),
                                  [&](const auto& each) { return each->Name == segment; });
        if (known == place->ChildEntries.end()) {
            auto made = std::make_unique<MenuNavigationEntry>();
            made->Name = segment;
            made->Parent = place;
            // The insertion may move the storage, so the iterator is taken anew from its result.
            known = place->ChildEntries.insert(known, std::move(made));
        }
        place = AsNavigation(**known);
        // A submenu made just now is empty, so this can happen only below ones that were there
        // before. Nothing has been added to the tree by then.
        if (!place) {
            Log::Error("Unable to add new entry at path " + segment +
                       " because it's not an navigation menu entry!");
            return nullptr;
        }
    }
    if (!path.segments.empty())
        entry->Name = path.segments.back();
    // Taken before the move empties entry. The tree owns the object from then on.
    T* added = entry.get();
    place->ChildEntries.push_back(std::move(entry));
    return added;
}

LabelEntry* DebugMenu::AddLabel(const MenuPath& path)
{
    return Add(std::make_unique<LabelEntry>(), path);
}

ButtonEntry* DebugMenu::AddButton(std::function<void()> callback, const MenuPath& path)
{
    auto button = std::make_unique<ButtonEntry>();
    button->callback = std::move(callback);
    button->debugMenu = this;
    return Add(std::move(button), path);
}

TextFieldEntry* DebugMenu::AddTextField(std::string defaultValue, const MenuPath& path)
{
    auto field = std::make_unique<TextFieldEntry>();
    field->Value = std::move(defaultValue);
    return Add(std::move(field), path);
}

// ---- By keys ----

DebugMenu::Selection DebugMenu::Current() const
{
    // Goes through the same columns that OpenColumns() gives, so a selection inside a closed
    // submenu isn't found.
    for (MenuNavigationEntry* in = _root.get(); in; in = in->ExpandedChild(true))
        for (size_t i = 0; i < in->ChildEntries.size(); ++i)
            if (in->ChildEntries[i]->IsSelected)
                return {in, int(i)};
    // Index 0 stands for no selection and may not exist, as the root can be empty. Callers have to
    // check before they use it.
    return {_root.get(), 0};
}

void DebugMenu::Step(int direction)
{
    auto [in, index] = Current();
    int count = int(in->ChildEntries.size());
    // Tries the other entries in turn, round the ends, until one is selectable. From index 0 of 4
    // with direction -1 the first try is (0 - 1 + 4) % 4 = 3. When none fits, the selection stays.
    for (int step = 1; step < count; ++step) {
        MenuEntry& next = *in->ChildEntries[size_t((index + direction * step % count + count) % count)];
        if (!next.IsSelectable())
            continue;
        in->ChildEntries[size_t(index)]->Deselect();
        return next.Select();
    }
}

void DebugMenu::Right()
{
    auto [in, index] = Current();
    // Enters the open submenu of this column, whichever entry is selected. The -1 below covers
    // both no open submenu and one with nothing to select.
    MenuNavigationEntry* open = in->ExpandedChild(false);
    int first = open ? open->FirstSelectable() : -1;
    if (first < 0)
        return;
    in->ChildEntries[size_t(index)]->Deselect();
    open->ChildEntries[size_t(first)]->Select();
}

void DebugMenu::Left()
{
    auto [in, index] = Current();
    if (in == _root.get())
        return;
    in->ChildEntries[size_t(index)]->Deselect();
    // Select() closes what lies deeper but keeps this submenu open, so Right() can go back in.
    in->Select();
}

void DebugMenu::Submit()
{
    auto [in, index] = Current();
    if (!in->ChildEntries.empty())
        in->ChildEntries[size_t(index)]->Submit();
}

// ---- The picture ----

/// A copy of one of the column's kinds of entries, with that text.
static SceneObject& AddRow(SceneObject& column, const char* kind, const std::string& text)
{
    // The column template needs the kind below "Kinds", a place at "Window/Rows" and a Label in
    // the row; none of them is checked.
    SceneObject& row = Clone(*column.Find("Kinds")->Find(kind), column.Find("Window/Rows"));
    row.GetInChildren<Label>(true)->SetText(text);
    return row;
}

static void AddButton(SceneObject& column, MenuEntry& entry)
{
    auto* button = AddRow(column, "Button", entry.Label()).Get<Button>();
    button->onClick.Add(button, [&entry] { entry.Submit(); });
}

void LabelEntry::Draw(SceneObject& column)
{
    AddRow(column, "Label", Label());
}

void MenuNavigationEntry::Draw(SceneObject& column)
{
    AddButton(column, *this);
}

void ButtonEntry::Draw(SceneObject& column)
{
    AddButton(column, *this);
}

void TextFieldEntry::Draw(SceneObject& column)
{
    if (!Name.empty())
        AddRow(column, "Label", Name);
    auto* field = AddRow(column, "Field", Value).Get<InputField>();
    field->SetText(Value);
    // Typing changes Value but not the text that Draw() compares, so the field isn't rebuilt under
    // the user's hands.
    field->onValueChanged.Add(field, [this](const std::string& text) { Value = text; });
}

std::vector<MenuNavigationEntry*> DebugMenu::OpenColumns() const
{
    std::vector<MenuNavigationEntry*> open;
    for (MenuNavigationEntry* each = _root.get(); each && Active; each = each->ExpandedChild(true))
        open.push_back(each);
    return open;
}

void DebugMenu::Draw()
{
    std::string look; // changes whenever the picture has to
    for (const MenuNavigationEntry* column : OpenColumns()) {
        look += "\n" + column->Name;
        for (const auto& each : column->ChildEntries)
            look += "\n\t" + each->Label();
    }
    // The second test catches a menu with the same text as before but no canvas, as after Clear().
    // It also tries again at each Draw() while the template can't be loaded.
    if (look == _shown && bool(_canvas) == Active)
        return;
    _shown = look;
    Destroy(_canvas.get());
    _canvas = nullptr;
    SceneObject* model = Active ? Assets::Load<SceneObject>("templates/debug/Menu Column") : nullptr;
    if (!model)
        return;

    _canvas = &SceneObject::Create(_name);
    auto& canvas = _canvas->Add<Canvas>();
    canvas.SetReferenceSize({1920, 1080});
    canvas.SetSortingOrder(1000);
    _canvas->Add<GraphicRaycaster>();
    constexpr float width = 0.25f; // of the screen
    float left = 0;
    for (MenuNavigationEntry* each : OpenColumns()) {
        SceneObject& column = Clone(*model, _canvas.get());
        // Columns stand side by side: the third spans 0.5 to 0.75 of the width.
        RectTransform::Of(column).SetAnchors({left, 0}, {left + width, 1});
        left += width;
        AddRow(column, "Label", each->Name);
        for (const auto& entry : each->ChildEntries)
            entry->Draw(column);
        auto* view = column.Get<ScrollView>();
        // The content needs its final size before a relative scroll position can be applied to it.
        Layout::RebuildNow(*view->content());
        view->SetNormalizedPosition(each->Scroll);
        // The position is kept in the entry, as the view itself is lost at the next rebuild.
        view->onValueChanged.Add(view, [each](Vector2 position) { each->Scroll = position; });
    }
}
