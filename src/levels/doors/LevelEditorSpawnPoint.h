#pragma once

#include "core/authoring/EditorOnlyBehaviour.h"

#include <string>

struct QGetEditorSpawnPoint;

/// Where a maker begins who starts this level by itself. Players don't.
class LevelEditorSpawnPoint : public EditorOnlyBehaviour {
public:
    /// Its place in the world as "1.5, -2, 30", to be copied from one place to another. Other words move nothing.
    std::string parsePosition() const;
    void SetParsePosition(const std::string& position);

    void OnCreate() override;

private:
    void OnGetEditorSpawnPoint(QGetEditorSpawnPoint& query);
};
