#pragma once

#include "engine/math/Math.h"

#include <string>
#include <vector>

class Texture;

/// The game's window. Without one, everything works and pictures can still be taken. A program's main loop:
///
///     Window::Open("Lirrowand");
///     while (Window::Step())
///         PlayFrame(secondsSinceTheLast);
namespace Window {
/// False, with the reason in the log, when this machine shows no windows.
bool Open(const std::string& title);
bool isOpen();

/// Hands what happened to the input, the screen and the components. False when the player wants to leave.
bool Step();
/// As if the player had closed it.
void Close();

/// Use Screen::SetSize.
void SetSize(int width, int height);
/// A mouse pointer that points with its upper left corner; the system's own when none.
void SetCursor(const Texture* picture);
void ShowCursor(bool isShown);
/// Tells the player something in a small window of its own, and waits until it is closed.
void ShowMessage(const std::string& text);
/// Leaves a web address to the program that the player uses for them.
bool OpenUrl(const std::string& url);
/// Fills the display with a picture of that many pixels, which is then the screen's size. With Alt and Enter the
/// player changes between that and a window, and that choice holds.
void ShowFullscreen(int width, int height);
/// How many of the display's refreshes a frame waits for.
void SetVerticalSync(int refreshes);
/// How many frames there are in a second at most; no limit when it is not above 0.
void SetFrameRate(int frames);

/// The main display's; zero without one.
Vector2 displaySize();
/// All that it offers.
std::vector<Vector2> displaySizes();

// ---- For drawing ----

/// From here on this thread can draw: into the window, or without one into pictures.
bool StartGraphics(std::string& problem);
void StopGraphics();
/// The window's own.
Vector2 pixels();
/// Shows what has been drawn.
void Present();
} // namespace Window
