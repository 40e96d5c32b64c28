#pragma once

#include "core/lifetime/SceneSingleton.h"

class Texture;

/// Has the game's own picture for the mouse pointer.
class CursorManager : public SceneSingleton<CursorManager> {
public:
    /// The system's pointer, or the game's own if there is a manager.
    static void UseSystemCursor(bool use);

private:
    friend struct Description<CursorManager>;

    Ref<Texture> _cursorTexture;
};
