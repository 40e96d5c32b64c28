#pragma once

/// The black bars of cutscenes. The screens stand higher, so it is defined there, in screens/hud/BlackBarsPanel.cpp.
namespace Letterbox {
void Show();
void Hide();
/// At once, as nobody sees it.
void Remove();
} // namespace Letterbox
