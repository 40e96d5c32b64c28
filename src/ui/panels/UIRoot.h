#pragma once

#include "ui/panels/RootPanel.h"

struct NInputDeviceChanged;

/// For equality only: a sum of two does neither.
enum class UIControllerSetupType {
    Nothing = 0,
    DontDestroyOnLoad = 2,
    EnableInputAfterHidingAllPanels = 4,
    Everything = -1
};

/// Finds all panels below it and leads the player through them: one normal panel is current, hiding it shows
/// the one before, and one modal panel can stand on top. See UIRootController.h for what the game derives
/// from.
class UIRoot : public Component {
public:
    RootPanel* currentPanel() const { return _currentPanel; }
    RootPanel* currentModal() const { return _currentModal; }
    RectTransform& rectTransform() const { return RectTransform::Of(object()); }
    Canvas* canvas() const;

    /// Finds the panels, and starts to listen. Once.
    virtual void Initialise();
    /// Takes in a panel that stands elsewhere, as if it had been found.
    void AddPanel(RootPanel& panel);

    void ShowStartPanel(bool isAnimating = false);

    /// The panel of exactly that class, else the first of a class based on it. Throws when there is none.
    RootPanel& GetPanelByType(const Type& type) const;
    template <class P>
    P* GetPanel() const
    {
        return static_cast<P*>(&GetPanelByType(Type::Of<P>()));
    }

    void Show(const Type& type, float delay = 0) { GetPanelByType(type).Show(delay); }
    template <class P>
    void Show(float delay = 0)
    {
        GetPanel<P>()->Show(delay);
    }
    template <class P>
    void ShowForced()
    {
        GetPanel<P>()->ShowForced();
    }
    template <class P>
    void Hide(float delay = 0)
    {
        GetPanel<P>()->Hide(delay);
    }
    void HideAll(float delay = 0);
    void HideAllByType(PanelType panelType, float delay = 0);
    void TryHideCurrentPanel(float delay = 0);

    // ---- The normal panels on the way here, the current one last ----

    using History = std::vector<Ref<RootPanel>>;
    History CopyPanelHistory() const { return _panelHistory; }
    void PastePanelHistory(History history) { _panelHistory = std::move(history); }
    void ClearPanelHistory() { _panelHistory.clear(); }
    bool IsPanelInHistory(const Type& type) const;
    template <class P>
    bool IsPanelInHistory() const
    {
        return IsPanelInHistory(Type::Of<P>());
    }

protected:
    friend struct Description<UIRoot>;

    virtual void InitialisePanels();
    virtual Routine InvokeReady();

    // What the panels tell. Overriders call these.
    virtual void OnShowPanelStart(RootPanel& panel);
    virtual void OnShowPanelComplete(RootPanel& panel);
    virtual void OnHidePanelStart(RootPanel& panel);
    virtual void OnHidePanelComplete(RootPanel& panel);

    /// A singleton may be told to initialise itself twice.
    bool isInitialised() const { return _isInitialised; }
    /// None when there is none.
    RootPanel* FindPanel(const Type& type) const;
    const std::vector<Ref<RootPanel>>& panels() const { return _panels; }

    UIControllerSetupType _setup = UIControllerSetupType::Everything;

private:
    void TryAddingPanelToHistory(RootPanel& panel);
    bool TryRemovingPanelInHistory(const RootPanel& panel);
    void Activate(RootPanel& panel);

    RootPanel* topPanel() const; // the one that the player can use; may be none
    void CancelCurrentModalOrPanel();
    void OnInputDeviceChanged(NInputDeviceChanged& message);
    void OnPreloaderReady();

    Ref<RootPanel> _startPanel;
    std::string _inputActionRefCancel; // such as "UI/Cancel"

    bool _isInitialised = false;
    std::vector<Ref<RootPanel>> _panels;
    History _panelHistory;
    Ref<RootPanel> _currentPanel;
    Ref<RootPanel> _currentModal;
};
