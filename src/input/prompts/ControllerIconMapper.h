#pragma once

#include "engine/object/Component.h"
#include "input/prompts/PromptPaths.h"

#include <string_view>

class ConsoleDetector;
class ControllerIconMapSettings;
struct QTriggerControllerIconUpdate;

/// Finds the icon of a control: as it looks on the device in hand, and the one that the player has put in its
/// place. Designers name controls as the game binds them at first.
class ControllerIconMapper : public Component {
public:
    /// A template; none when there is no such icon, and for touch.
    SceneObject* OnUpdateBindingDisplay(ControllerPath controllerPath, KeyMousePath keyMousePath,
                                        bool allowRebinding) const;
    /// On the gamepad in hand.
    SceneObject* GetControllerIcon(ControllerPath controllerPath) const;

    // What a binding's path names.
    static ControllerPath GetControllerPath(std::string_view path);
    static KeyMousePath GetKeyMousePath(std::string_view path);

    /// Replaces both by what the player has bound in their place.
    static void ConvertToEffectivePath(ControllerPath& controllerPath, KeyMousePath& keyMousePath);

    void OnCreate() override;

private:
    friend struct Description<ControllerIconMapper>;

    void OnTriggerIconUpdate(QTriggerControllerIconUpdate& query);
    SceneObject* GamepadIcon(ConsoleType console, ControllerPath path) const;

    Ref<ControllerIconMapSettings> _iconMapSettings;
    Ref<ConsoleDetector> _consoleDetector;
};
