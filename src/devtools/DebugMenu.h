#pragma once

#include "engine/math/Math.h"
#include "engine/object/SceneObject.h"
#include "engine/text/Strings.h"

#include <functional>
#include <memory>

class DebugMenu;
class MenuNavigationEntry;

/// Something in a column of a `DebugMenu`.
class MenuEntry {
public:
    virtual ~MenuEntry() = default;

    std::string Name;
    bool IsSelected = false;

    std::string Label() const { return IsSelected ? Name + " <-" : Name; }

    virtual bool IsSelectable() const = 0;
    /// Puts it at the end of a column.
    virtual void Draw(SceneObject& column) = 0;
    virtual void Submit() {}
    virtual void Select() { IsSelected = IsSelected || IsSelectable(); }
    virtual void Deselect() { IsSelected = IsSelected && !IsSelectable(); }
};

/// Opens a column of its own.
class MenuNavigationEntry : public MenuEntry {
public:
    MenuNavigationEntry* Parent = nullptr;
    std::vector<std::unique_ptr<MenuEntry>> ChildEntries;
    bool IsExpanded = false;
    Vector2 Scroll{0, 1}; // of its column

    bool IsSelectable() const override { return true; }
    void Draw(SceneObject& column) override;
    void Submit() override;
    void Select() override;
    void Deselect() override;

    MenuNavigationEntry* ExpandedChild(bool last) const;
    int FirstSelectable() const; // -1 when there is none
    void CloseChildren(const MenuEntry* but = nullptr);
};

class LabelEntry : public MenuEntry {
public:
    bool IsSelectable() const override { return false; }
    void Draw(SceneObject& column) override;
};

class ButtonEntry : public MenuEntry {
public:
    std::function<void()> callback;
    DebugMenu* debugMenu = nullptr;

    bool IsSelectable() const override { return true; }
    void Draw(SceneObject& column) override;
    void Submit() override;
};

class TextFieldEntry : public MenuEntry {
public:
    std::string Value;

    bool IsSelectable() const override { return false; }
    void Draw(SceneObject& column) override;
};

/// Where something stands in the tree.
struct MenuPath {
    MenuPath(const char* path) : segments(Split(path, '/')) {}
    MenuPath(const std::string& path) : segments(Split(path, '/')) {}
    MenuPath(std::vector<std::string> list) : segments(std::move(list)) {}

    std::vector<std::string> segments;
};

/// A tree of things to try, over the whole screen, each at a path such as "Weather/Rain/Begin". Every submenu that is
/// open has a column. It works with a pointer, and with the five commands below.
class DebugMenu {
public:
    explicit DebugMenu(std::string name);
    ~DebugMenu();

    bool Active = false;

    void Clear();
    void Toggle() { Active = !Active; }

    // At a path, or at a list of its segments, which may have a "/" in them. None when something else stands there.
    LabelEntry* AddLabel(const MenuPath& path);
    ButtonEntry* AddButton(std::function<void()> callback, const MenuPath& path);
    TextFieldEntry* AddTextField(std::string defaultValue, const MenuPath& path);

    void Up() { Step(-1); }
    void Down() { Step(1); }
    void Left();
    void Right();
    void Submit();

    /// Once a frame: shows it as it is now, or not at all while it isn't active.
    void Draw();

    const MenuNavigationEntry& root() const { return *_root; }

private:
    struct Selection {
        MenuNavigationEntry* in;
        int index;
    };

    template <class T>
    T* Add(std::unique_ptr<T> entry, const MenuPath& path);
    Selection Current() const;
    void Step(int direction);
    std::vector<MenuNavigationEntry*> OpenColumns() const;

    std::string _name;
    std::unique_ptr<MenuNavigationEntry> _root;
    Ref<SceneObject> _canvas;
    std::string _shown; // how it looked when it was drawn
};
