#pragma once

#include "engine/event/Listening.h"
#include "engine/object/Ref.h"
#include "engine/tween/TweenSlot.h"

#include <memory>
#include <optional>
#include <string>

class BasePopup;
class RootPanel;

/// How long popups stay, in real seconds.
struct PopupTimes {
    float canCloseDelayTime = 1;           // after it has fully shown
    std::optional<float> popupDisplayTime; // of those that close by themselves
};

/// Leads one popup from its coming to its going, all in real time. It lives until its panel has hidden.
class PopupInstance : public Object, public std::enable_shared_from_this<PopupInstance> {
public:
    /// `data` is cut at its commas: the first field is the popup's own, the second one its delay in seconds. False when
    /// there is nothing to show; else `onComplete` is called once the popup has gone, with whether there was time to
    /// read it.
    static bool Show(BasePopup& popup, const std::string& data, PopupTimes times, Delegate<bool> onComplete);

private:
    PopupInstance(BasePopup& popup, PopupTimes times, Delegate<bool> onComplete);

    void Show(float delay);
    void OnShowStart(RootPanel&);
    void RevealContent();
    void OnShowComplete(RootPanel&);
    void AllowClosing();
    void OnCancel();
    void Close();
    void OnHideComplete();

    const Ref<BasePopup> _popup;
    const PopupTimes _times;
    const Delegate<bool> _onPopupComplete;

    bool _canClose = false;
    TweenSlot _delayCanClose;
    TweenSlot _delayedClosePopup;
    Listening _whileShown;
};
