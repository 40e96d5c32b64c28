#include "screens/hud/BlackBarsPanel.h"

#include "core/messages/ScreenMessages.h"
#include "cutscenes/Letterbox.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectTransform.h"
#include "engine/object/Describe.h"
#include "levels/screens/UIController.h"
#include "screens/hud/InGameHudPanel.h"

COMPONENT(BlackBarsPanel)
    .base<RootPanel>()
    .field("upperBar", &BlackBarsPanel::_upperBar)
    .field("lowerBar", &BlackBarsPanel::_lowerBar);

void BlackBarsPanel::OnCreate()
{
    RootPanel::OnCreate();
    Messenger::AddPersistentListener<QCoveredEdges, &BlackBarsPanel::OnGetCoveredEdges>(this);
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

/// Speech bubbles keep between them.
void BlackBarsPanel::OnGetCoveredEdges(QCoveredEdges& query)
{
    if (!_upperBar || !_lowerBar || !isSeen())
        return;
    std::array<Vector3, 4> screen = RectTransform::Of(object()).worldCorners();
    float share = canvasGroup().alpha() / (screen[1].y - screen[0].y);
    query.top = std::max(query.top, (screen[1].y - _upperBar->worldCorners()[0].y) * share);
    query.bottom = std::max(query.bottom, (_lowerBar->worldCorners()[1].y - screen[0].y) * share);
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
