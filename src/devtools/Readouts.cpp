#include "core/utils/BuildVersionManager.h"
#include "engine/canvas/RectTransform.h"
#include "engine/object/Describe.h"
#include "engine/run/RoutineSlot.h"
#include "engine/run/Time.h"
#include "engine/text/Label.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

/// Tells how many pictures there were in a second: the fewest and the mean of the last ones. Hidden until it is asked for.
struct FramerateDisplay : Component {
    void OnCreate() override
    {
        if (text)
            text->object().SetActive(false);
    }

    void OnUpdate() override
    {
        if (Time::realDelta() > 0)
            frameTimings[size_t(timingIndex++) % frameTimings.size()] = 1 / Time::realDelta();
    }

    void GetFramerate(float& average, float& min) const
    {
        average =
            std::accumulate(frameTimings.begin(), frameTimings.end(), 0.0f) / float(frameTimings.size());
        min = *std::min_element(frameTimings.begin(), frameTimings.end());
    }

    Routine ShowFps()
    {
        for (float average, min;; co_await Seconds{0.1f}) {
            GetFramerate(average, min);
            text->SetText(std::to_string(std::lrint(min)) + " / " + std::to_string(std::lrint(average)));
        }
    }

    void Toggle()
    {
        if (!text)
            return;
        bool isShown = !text->object().activeSelf();
        text->object().SetActive(isShown);
        if (isShown)
            _showing.Start(this, ShowFps());
        else
            _showing.Stop();
    }

    Ref<Label> text;
    std::array<float, 60> frameTimings{};
    int timingIndex = 0; // where the next one goes

private:
    RoutineSlot _showing;
};

COMPONENT(FramerateDisplay).field("text", &FramerateDisplay::text).call("Toggle", &FramerateDisplay::Toggle);

/// Tells which build this is, so far from the upper left of what it stands in.
struct VersionGUIRenderer : Component {
    void OnStart() override
    {
        auto* label = Get<Label>();
        if (!label)
            return;
        const auto& build = BuildVersionManager::GetBuildInfo();
        label->SetText(build.mainVersion + "." + build.subVersion + " " + build.buildSource + " " +
                       build.gitBranch + " " + build.gitCommit);
        label->SetEnabled(!hideGui);
        RectTransform::Of(object()).SetAnchoredPosition({position.x, -position.y});
    }

    bool hideGui = false;
    Vector2 position{30, 20};
};

COMPONENT(VersionGUIRenderer)
    .field("hideGui", &VersionGUIRenderer::hideGui)
    .field("position", &VersionGUIRenderer::position);
