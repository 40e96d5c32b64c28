#pragma once

#include "engine/object/Component.h"

#include <string>

class ControllerIconMapper;
class InputUser;
enum class ConsoleType : int;
enum class ControllerType : int;
struct ActionEvent;
struct NInputDeviceChanged;
struct QConsoleType;

/// Knows whose buttons prompts show: the kind of the player's device, and the family whose buttons look like
/// its. Tells everybody when either changes. One serves the whole game.
class ConsoleDetector : public Component {
public:
    /// The one that the game uses; none without a detector.
    static ControllerIconMapper* iconMapper();

    bool isReady() const { return _isReady; }
    ConsoleType consoleType();
    ControllerType controllerType();

    /// Looks at the player's devices again. `None` leaves it to them of which kind the one in hand is.
    void OnDeviceUpdate(ControllerType kind);

    void OnCreate() override;
    void OnStart() override;

private:
    friend struct Description<ConsoleDetector>;

    void Refresh();
    bool hasPotentialPCInput() const;
    void OnAction(const ActionEvent& event);
    void OnInputDeviceReady();
    void OnInputDeviceChanged(NInputDeviceChanged& message);
    void OnConsoleTypeAsked(QConsoleType& query);

    Ref<InputUser> _playerInput;
    Ref<ControllerIconMapper> _iconMapper;
    bool _hasBeenPCInput = false; // counts as a mouse

    bool _isReady = false;
    std::string _deviceName; // of the device seen last
    ConsoleType _consoleType{};
    ControllerType _controllerType{};
};
