#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"

class BasePopup;
class ControllerIconMapper;
class RootPanel;
class SceneObject;
class Transform;
enum class ConsoleType : int;
enum class ControllerPath : int;
enum class ControllerType : int;
enum class KeyMousePath : int;
enum class MainBtnNames : int;

// ---- Panels ----

struct CTriggerUI : IMessage {
    RootPanel* panel = nullptr;
    bool mustOpen = false; // else an open one closes
    bool disableInput = false;
};

struct NOpenPanel : IMessage {
    RootPanel* panel = nullptr;
};

struct NClosePanel : IMessage {
    RootPanel* panel = nullptr;
};

/// A tab's screen became the last one shown.
struct NLastPanelOpen : IMessage {
    RootPanel* panel = nullptr;
};

/// The panel of an important dialogue, or of a cutscene's, is there; and it has gone.
struct NDialoguePanelOpened : IMessage {
    RootPanel* panel = nullptr;
};
struct NDialoguePanelClosed : IMessage {
    RootPanel* panel = nullptr;
};

/// Sent by every popup when it comes and when it goes.
struct NPopupChangedShowing : IMessage {
    bool isShowing = false;
    bool stopPlayerInput = false;
};

/// One has fully shown; one has gone.
struct NPopupShowing : IMessage {
    BasePopup* popup = nullptr;
    bool isInstruction = false; // it shows how something is done
};
struct NPopupClosing : IMessage {};

/// How much of the screen popups or black bars cover, from its upper and its lower edge, as a share of its height. They come
/// and go gently.
struct QCoveredEdges : IMessage {
    float top = 0;
    float bottom = 0;
};

/// How far the display reaches from the screen's upper corners, in shares of its size. It comes and goes gently.
struct QHudCorners : IMessage {
    Vector2 left{0};
    Vector2 right{0};
};

/// The game is over.
struct CShowEndPanel : IMessage {
    float delay = 0;
};

struct NBlackBarsPanelHiding : IMessage {};

/// The darkness behind a dialogue goes, so that what the camera shows is seen, or comes back.
struct CSetDialogueBGTransparency : IMessage {
    bool transparent = true;
    float duration = 0; // seconds
};

/// Whether the screen may fade back from black.
struct QCanFadeOutBlack : IMessage {
    bool doFadeOut = true;
};

/// The part of the screen that the game uses has another size, in pixels.
struct NScreenRatioChanged : IMessage {
    Vector2 size{0};
};

/// How many pixels of the canvas the camera's picture covers.
struct QScreenSizeFromCanvas : IMessage {
    Vector2 size{0};
};

/// The player wants larger or plainer letters, or no longer.
struct NReadabilityChanged : IMessage {};

// ---- Devices and their buttons' pictures ----

/// The active device or console family changed.
struct NControllerUpdate : IMessage {
    ControllerIconMapper* scheme = nullptr;
    ConsoleType consoleType{};
    ControllerType controllerType{};
};

struct QConsoleType : IMessage {
    ConsoleType consoleType{};
    ControllerType controllerType{};
};

/// Which prompt shows an input.
struct QTriggerControllerIconUpdate : IMessage {
    ControllerPath controllerPath{};
    KeyMousePath keyMousePath{};
    SceneObject* icon = nullptr; // a template
    ConsoleType consoleType{};
    ControllerType controllerType{};
    bool allowRebinding = true;
};

/// Updates prompts by console family.
struct CUpdatePromptByConsoletype : IMessage {
    static ConsoleType consoleType() { return Messenger::Ask<QConsoleType>().consoleType; }
};

/// Where the inspiration bar is in the world, at the asker's depth.
struct QInspirationBarPosition : IMessage {
    Transform* t = nullptr; // who asks
    Vector3 position{0};
};

// ---- Buttons and other widgets, mostly for their sounds ----

struct NStartGame : IMessage {};
struct NButtonSelected : IMessage {};
struct NButtonHover : IMessage {};
struct NButtonClicked : IMessage {};
struct NLocalScalySelected : IMessage {};
struct NSliderSelectySelected : IMessage {};
struct NSettingsNavigate : IMessage {};
struct NMainTabClicked : IMessage {};
struct NSubTabSelected : IMessage {};
struct NMainMenuBtnSelected : IMessage {};

struct NTextCarouselBtn : IMessage {
    bool isLeftClicked = false;
};

struct NCheckBoxToggle : IMessage {
    bool isToggled = false;
};

struct NMainTabSelected : IMessage {
    bool isTopNavigating = false;
};

struct NMainMenuBtnClicked : IMessage {
    MainBtnNames name{};
};
