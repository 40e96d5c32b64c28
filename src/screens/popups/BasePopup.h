#pragma once

#include "engine/event/Listening.h"
#include "ui/panels/RootPanel.h"

#include <string>
#include <vector>

class Image;
class Label;
class ParticleSystem;
class RevealBgEffect;
class Sprite;

/// A small panel that tells the player of something. It is filled anew each time; `PopupInstance` leads it from
/// its coming to its going.
class BasePopup : public RootPanel {
public:
    /// What the request said, cut at its commas. False when that can't be used.
    virtual bool OnOpen(const std::vector<std::string>& fields) = 0;
    /// Writes and paints it. False when there is nothing to show.
    virtual bool UpdateContent() = 0;
    /// Whether it shows how something is done.
    virtual bool isInstruction() const { return false; }

    StandardButton& btnClose() const { return *_btnClose; }
    StandardButton* btnCloseContent() const { return _btnCloseContent; }
    RevealBgEffect* bgEffect() const { return _bgEffect; }
    CanvasGroup* contentCG() const { return _contentCG; }

    /// Whether the hero has to wait until it has gone.
    bool stopPlayerInput = true;

    void Show(float delay = 0) override;
    void OnCreate() override;

protected:
    friend struct Description<BasePopup>;

    void OnShowStart() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    /// None for the usual one.
    void SetIcon(Sprite* sprite);
    void SetTitle(const std::string& text);
    void SetDescription(const std::string& text);

    Ref<ParticleSystem> _particleSystem;

private:
    void OnLanguageChanged() { UpdateContent(); }

    Ref<StandardButton> _btnClose;        // comes when the popup may be closed
    Ref<StandardButton> _btnCloseContent; // such as the whole card
    Ref<Image> _itemIcon;
    Ref<Label> _title;
    Ref<Label> _description;
    Ref<RevealBgEffect> _bgEffect;
    Ref<CanvasGroup> _contentCG; // fades in once the background is there

    Ref<Sprite> _usualIcon;
    Listening _whileInLevel;
};
