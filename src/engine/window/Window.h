#pragma once

#include <string>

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

/// Use Screen::SetSize.
void SetSize(int width, int height);
void SetFullscreen(bool isFullscreen);
void SetVerticalSync(bool isOn);

// ---- For drawing ----

/// From here on this thread can draw: into the window, or without one into pictures.
bool StartGraphics(std::string& problem);
void StopGraphics();
/// Shows what has been drawn.
void Present();

/// The player went to another program, or came back. Tells every component.
void SetFocused(bool isFocused);
} // namespace Window
