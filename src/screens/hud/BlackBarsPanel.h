#pragma once

#include "ui/panels/RootPanel.h"

struct QCoveredEdges;

/// The letterbox bars of cutscenes. The HUD keeps out of their way.
class BlackBarsPanel : public RootPanel {
public:
    bool coversHud() const override { return true; }
    bool blocksMenus() const override { return true; }

    /// From the start of a hide until the bars show again.
    bool isHiding() const { return _isHiding; }

protected:
    void OnCreate() override;
    void OnShowStart() override;
    void OnHideStart() override;
    void OnHideComplete() override;

private:
    friend struct Description<BlackBarsPanel>;

    void OnGetCoveredEdges(QCoveredEdges& query);

    Ref<RectTransform> _upperBar, _lowerBar;
    bool _isHiding = false;
};
