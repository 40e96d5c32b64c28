/*
 * Shows the end panel on command with its music and the player's input off, and hides it when the
 * level unloads. A button is heard only between the end of the showing and the first press or
 * Hide.
 */
#include "screens/menu/EndPanel.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "engine/object/Describe.h"
#include "input/InputManager.h"
#include "levels/LevelManager.h"
#include "ui/effects/FadeController.h"

COMPONENT(EndPanel).base<RootPanel>().field("endMusic", &EndPanel::_endMusic);

void EndPanel::Initialise()
{
    if (isInitialised())
        return;
    RootPanel::Initialise();
    Messenger::AddPersistentListener<CShowEndPanel, &EndPanel::OnShowCommand>(this);
    Messenger::AddPersistentListener<NLevelUnloading, &EndPanel::OnLevelUnloading>(this);
}

void EndPanel::OnShowCommand(CShowEndPanel& command)
{
    ShowEndPanel(command.delay);
}

void EndPanel::OnLevelUnloading()
{
    if (isShowing())
        Hide();
}

void EndPanel::Show(float delay)
{
    AudioUtils::StartSound(_endMusic);
    InputManager::DisablePlayerInput();
    RootPanel::Show(delay);
}

void EndPanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    // Listening starts here and not in Show, so a press during the delay doesn't skip the panel.
    // Ending the old listening first keeps it single.
    _whileShown.End();
    _whileShown.To(InputManager::instance()->anyButton().performed, this, &EndPanel::OnAnyButton);
}

void EndPanel::Hide(float delay)
{
    RootPanel::Hide(delay);
    _whileShown.End();
}

void EndPanel::OnAnyButton(const ActionEvent&)
{
    // Comes first, so that a second press can't unload the level again.
    _whileShown.End();
    FadeController::SetToBlack();
    LevelManager::instance()->UnloadForCredits();
}
