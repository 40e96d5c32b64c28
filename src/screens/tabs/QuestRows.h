#pragma once

#include "engine/event/Event.h"
#include "engine/object/Component.h"
#include "engine/object/Ref.h"
#include "ui/buttons/StandardRadioButton.h"

#include <string>

class Image;
class Label;
class QuestSettings;
class SelectableFady;
class Sprite;
class StandardButton;
struct QuestTaskData;
enum class QuestTaskStatus : int;

/// A quest in the list of the quest log.
class QuestSlot : public Component {
public:
    Event<QuestSlot&> onSelected; // the player has come to it
    Event<QuestSlot&> onDeselected;
    Event<QuestSlot&> onClicked;

    const std::string& questId() const { return _questId; }
    SelectableFady& selectable() const;

    void UpdateContent(const QuestSettings& quest, Sprite* icon);
    /// Whether it can be used.
    void SetInteractable(bool isInteractable);

    void OnCreate() override;

private:
    friend struct Description<QuestSlot>;

    void OnSelected();
    void OnDeselected();
    void OnClick(StandardButton& button);

    Ref<Image> _icon;
    Ref<Label> _title;
    std::string _questId;
};

/// A quest among others of which one is chosen.
class QuestButton : public StandardRadioButton {
public:
    const std::string& label() const;
    void SetLabel(const std::string& label);

    Ref<QuestSettings> settings;

private:
    friend struct Description<QuestButton>;

    Ref<Label> _textfield;
};

/// A task of the quest that is shown, with how much of it is done.
class QuestTaskInfo : public Component {
public:
    void SetData(const QuestSettings& quest, const QuestTaskData& task, QuestTaskStatus status);

private:
    friend struct Description<QuestTaskInfo>;

    Sprite* GetSpriteFromStatus(QuestTaskStatus status) const;

    Ref<Image> _icon;
    Ref<Label> _textfield;
    Ref<Sprite> _iconLocked;
    Ref<Sprite> _iconUnlocked;
    Ref<Sprite> _iconCompleted;
};
