/*
 * Declares a panel whose listening to buttons is tied to its being shown: OnShowComplete begins
 * it, and Hide or a press ends it.
 */
#pragma once

#include "engine/event/Listening.h"
#include "ui/panels/RootPanel.h"

class SoundEventEmitter;
struct ActionEvent;
struct CShowEndPanel;

/// The end of the tale. Any button leads on to the credits.
class EndPanel : public RootPanel {
public:
    bool coversHud() const override { return true; }
    bool blocksMenus() const override { return true; }

    // Goes through the virtual Show, so music and input are dealt with here too.
    void ShowEndPanel(float delay) { Show(delay); }

    void Initialise() override;
    void Show(float delay = 0) override;
    void Hide(float delay = 0) override;

protected:
    void OnShowComplete() override;

private:
    friend struct Description<EndPanel>;

    void OnShowCommand(CShowEndPanel& command);
    void OnLevelUnloading();
    void OnAnyButton(const ActionEvent&);

    Ref<SoundEventEmitter> _endMusic;
    Listening _whileShown;
};
