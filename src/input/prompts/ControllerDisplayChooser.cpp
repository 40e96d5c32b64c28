/*
 * Puts the icon of a control into its holder and swaps it when the device changes. `GetIcon` sends
 * a query with the configured paths, and from the answer chooses between the default PC picture,
 * the touch template and the icon in the reply. `Show` fills the holder, and a routine places the
 * new icon at the end of the frame.
 */
#include "input/prompts/ControllerDisplayChooser.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "input/prompts/IconHolder.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"

COMPONENT(ControllerDisplayChooser)
    .field("iconHolder", &ControllerDisplayChooser::_iconHolder)
    .field("controlPath", &ControllerDisplayChooser::_controlPath)
    .field("keyMousePath", &ControllerDisplayChooser::_keyMousePath)
    .field("mobilePath", &ControllerDisplayChooser::_mobilePath)
    .field("mobileIcon", &ControllerDisplayChooser::_mobileIcon)
    .field("controllerLoc", &ControllerDisplayChooser::_controllerLoc)
    .field("keyMouseLoc", &ControllerDisplayChooser::_keyMouseLoc)
    .field("allowRebinding", &ControllerDisplayChooser::_allowRebinding)
    .field("useDefaultPCIcon", &ControllerDisplayChooser::_useDefaultPCIcon)
    .field("defaultPCIcon", &ControllerDisplayChooser::_defaultPCIcon)
    .field("showBg", &ControllerDisplayChooser::_showBg)
    .field("defaultBg", &ControllerDisplayChooser::_defaultBg);

void ControllerDisplayChooser::OnEnable()
{
    _whileEnabled.To<NControllerUpdate, &ControllerDisplayChooser::GetIcon>(this);
    // `NControllerUpdate` comes only on changes, so the present state has to be fetched once here.
    GetIcon();
}

void ControllerDisplayChooser::OnDisable()
{
    _whileEnabled.End();
    // Keeps a placement that is still waiting from running after the component is disabled.
    _waitRoutine.Stop();
}

SceneObject* ControllerDisplayChooser::ctrlPrefab()
{
    // Asks anew before answering, which also refills the holder.
    GetIcon();
    return _ctrlPrefab;
}

void ControllerDisplayChooser::GetIcon()
{
    QTriggerControllerIconUpdate query{
        .controllerPath = _controlPath, .keyMousePath = _keyMousePath, .allowRebinding = _allowRebinding};
    // The reply is read from `query` right after this, so listeners must fill it in during the
    // dispatch.
    Messenger::Dispatch(query);

    bool isGamepad = query.controllerType == ControllerType::Gamepad;
    if (KeepIcon(query.controllerType))
        return;
    // Set once and not cleared here: from then on a reply of `None` leaves the icon and background
    // alone.
    _hasSeenGamepad |= isGamepad;

    // The default picture needs both the flag and an assigned object; with either missing, the
    // icon from the query is used.
    bool isDefault = !isGamepad && _useDefaultPCIcon && _defaultPCIcon;
    if (_defaultPCIcon)
        _defaultPCIcon->SetActive(isDefault);
    if (_defaultBg)
        _defaultBg->SetEnabled(isDefault || _showBg);

    bool isTouch = query.controllerType == ControllerType::Touch && _mobileIcon;
    SceneObject* icon = isTouch ? _mobileIcon.get() : query.icon;
    // A missing icon keeps the last template, so `ctrlPrefab` can return an earlier one.
    if (icon)
        _ctrlPrefab = icon;
    // The default picture stands in for the icon, so none is passed on, though `_ctrlPrefab` has
    // still been updated.
    Show(isDefault ? nullptr : icon);
}

void ControllerDisplayChooser::Show(const SceneObject* icon)
{
    if (!_iconHolder)
        return;
    _clone = FillIconHolder(_iconHolder->object(), icon);
    if (!_clone)
        return;
    auto* prompt = _clone->Get<OrvanelMobilePromptIcon>();
    if (prompt && _mobilePath != MobilePath::none)
        prompt->SetIconOverride(_mobilePath);
    _waitRoutine.Start(this, WaitPositionIcon());
}

Routine ControllerDisplayChooser::WaitPositionIcon()
{
    co_await EndOfFrame{};
    // Both are tested again, since either may have gone during the wait.
    if (_clone && _iconHolder)
        RectTransform::Of(*_clone).SetAnchoredPosition(_iconHolder->anchoredPosition());
}
