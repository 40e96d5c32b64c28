#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/window/Window.h"

/// Leads to the game's page in the store. It isn't there while there is no such page.
struct VisitSteamPageButton : Component {
    void OnCreate() override { object().SetActive(!URL.empty()); }

    void VisitURL()
    {
        if (!Window::OpenUrl(URL))
            Log::Warning(URL + " can't be opened");
    }

    std::string URL;
};

COMPONENT(VisitSteamPageButton)
    .field("URL", &VisitSteamPageButton::URL)
    .call("VisitURL", &VisitSteamPageButton::VisitURL);
