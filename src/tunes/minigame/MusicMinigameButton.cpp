/*
 * Passes presses of the main pointer on one on-screen button to the game, and shows that button's
 * state. The face and the glow are read back from the game each frame, so they also follow presses
 * made on other devices.
 */
#include "tunes/minigame/MusicMinigameButton.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "tunes/minigame/MusicMinigame.h"

COMPONENT(MusicMinigameButton)
    .needs("musicGame", &MusicMinigameButton::_musicGame)
    .field("button", &MusicMinigameButton::_button)
    .needs("face", &MusicMinigameButton::_face)
    .needs("glow", &MusicMinigameButton::_glow);

void MusicMinigameButton::OnPointerDown(const PointerEvent& event)
{
    if (event.isMain())
        _musicGame->PressDot(_button, true);
}

void MusicMinigameButton::OnPointerUp(const PointerEvent& event)
{
    if (event.isMain())
        _musicGame->PressDot(_button, false);
}

void MusicMinigameButton::OnUpdate()
{
    _face->transform().SetLocalScale(Vector3(_musicGame->IsDown(_button) ? 0.88f : 1));
    _glow->SetAlpha(_musicGame->IsDue(_button) ? 1 : 0);
}
