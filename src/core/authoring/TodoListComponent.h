#pragma once

#include "core/authoring/EditorOnlyBehaviour.h"
#include "engine/object/EnumNames.h"

#include <string>
#include <vector>

/// Something that is still to be done on an object.
struct TodoTask {
    enum class Department { None = 0, Art = 1, Code = 2, Design = 4, Audio = 8, All = -1 };
    enum class Status { Todo, InProgress, Complete };

    std::string _description = "Task description Here.";
    Department department = Department::None; // one or several
    Status status = Status::Todo;

    /// `flags` has a bit for each status.
    bool HasStatus(int flags) const { return flags & (1 << int(status)); }
};
ENUM_NAMES(TodoTask::Department, {TodoTask::Department::None, "None"}, {TodoTask::Department::Art, "Art"},
           {TodoTask::Department::Code, "Code"}, {TodoTask::Department::Design, "Design"},
           {TodoTask::Department::Audio, "Audio"}, {TodoTask::Department::All, "All"})
ENUM_NAMES(TodoTask::Status, {TodoTask::Status::Todo, "Todo"}, {TodoTask::Status::InProgress, "InProgress"},
           {TodoTask::Status::Complete, "Complete"})

/// What is still to be done on its object.
class TodoListComponent : public EditorOnlyBehaviour {
public:
    const std::vector<TodoTask>& tasks() const { return _tasks; }

private:
    friend struct Description<TodoListComponent>;

    std::vector<TodoTask> _tasks;
};
