#include "screens/hud/BlackBarsPanel.h"

#include "core/messages/ScreenMessages.h"
#include "cutscenes/Letterbox.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectTransform.h"
#include "engine/object/Describe.h"
#include "levels/screens/UIController.h"
#include "screens/hud/InGameHudPanel.h"

COMPONENT(BlackBarsPanel).base<RootPanel>().field("upperBar", &BlackBarsPanel::_upperBar);

void BlackBarsPanel::OnCreate()
{
    RootPanel::OnCreate();
    Messenger::AddPersistentListener<QCoveredTop, &BlackBarsPanel::OnGetCoveredTop>(this);
}

void BlackBarsPanel::OnShowStart()
{
    _isHiding = false;
    RootPanel::OnShowStart();
    auto* hud = UIController::Find<InGameHudPanel>();
    if (hud && hud->isShowing())
        hud->HideForced();
}

void BlackBarsPanel::OnHideStart()
{
    RootPanel::OnHideStart();
    _isHiding = true;
    Messenger::Dispatch(NBlackBarsPanelHiding{});
}

void BlackBarsPanel::OnHideComplete()
{
    RootPanel::OnHideComplete();
    UIController::instance()->TryShowHud();
}

/// Speech bubbles keep below them.
void BlackBarsPanel::OnGetCoveredTop(QCoveredTop& query)
{
    if (!_upperBar || !isSeen())
        return;
    std::array<Vector3, 4> screen = RectTransform::Of(object()).worldCorners();
    float covered = (screen[1].y - _upperBar->worldCorners()[0].y) / (screen[1].y - screen[0].y);
    query.share = std::max(query.share, covered * canvasGroup().alpha());
}

// ---- For cutscenes ----

void Letterbox::Show()
{
    if (auto* bars = UIController::Find<BlackBarsPanel>())
        bars->Show();
}

void Letterbox::Hide()
{
    if (auto* bars = UIController::Find<BlackBarsPanel>(); bars && bars->isShowing())
        bars->Hide();
}

void Letterbox::Remove()
{
    if (auto* bars = UIController::Find<BlackBarsPanel>(); bars && bars->isSeen())
        bars->HideForced();
}
