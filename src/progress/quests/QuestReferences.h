#pragma once

#include "engine/object/Name.h"

bool HasQuest(const std::string& guidOrName);
using QuestName = Name<"quest", HasQuest>;

// How content names quests and their tasks.

/// Authored as "The Long Song".
struct QuestReference {
    QuestName questId;

    bool operator==(const QuestReference&) const = default;
};

/// A task of some quest: "The Long Song/Find the flute".
struct QuestAndTaskReference {
    std::string questId;
    std::string questTaskId;

    bool operator==(const QuestAndTaskReference&) const = default;
};

/// A task of the same quest: "Find the flute".
struct QuestTaskReference {
    std::string questTaskId;

    bool operator==(const QuestTaskReference&) const = default;
};

template <>
struct Value::Kind<QuestAndTaskReference> {
    static constexpr const char* form = "quest/task";
    static void Read(const Json& json, QuestAndTaskReference& value, FieldReader& reader);
    static Json Write(const QuestAndTaskReference& value);
    static void Copy(const QuestAndTaskReference& from, QuestAndTaskReference& to, const CopyMap&)
    {
        to = from;
    }
};
