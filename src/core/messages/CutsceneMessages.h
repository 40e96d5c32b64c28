#pragma once

#include "core/bus/Messenger.h"

class SceneObject;

// Cutscenes that fill the screen. The panel that shows them hears these in every level.

struct CStartCutscene : IMessage {
    SceneObject* cutsceneTemplate = nullptr;
    bool autoHideCutscene = true;
    SceneObject* owner = nullptr; // for whom it may have been prepared
};

/// It will be wanted soon.
struct CPreloadCutscene : IMessage {
    SceneObject* cutsceneTemplate = nullptr;
    SceneObject* owner = nullptr;
};

/// The one that was started is over.
struct NCutsceneComplete : IMessage {};
