#pragma once

#include "ui/panels/RootPanel.h"

struct QCoveredTop;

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

    void OnGetCoveredTop(QCoveredTop& query);

    Ref<RectTransform> _upperBar;
    bool _isHiding = false;
};
