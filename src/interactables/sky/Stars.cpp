#include "engine/animation/Animator.h"
#include "engine/input/InputAction.h"
#include "engine/input/InputDevice.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "engine/window/Screen.h"

// A sky for the mouse: its stars are joined to pictures, and what lies before it drifts. Code never asks for these
// components, so they have no header.

static Vector2 MousePosition()
{
    InputDevice* mouse = InputDevices::Current("Mouse");
    return mouse ? mouse->Find("position")->value() : Vector2(-1);
}

// ---- Clicking ----

class IClickable {
public:
    virtual ~IClickable() = default;
    virtual void OnClick() = 0;
};

/// Hands each click to what lies under the mouse.
struct MouseClicks : Component {
    void OnStart() override
    {
        click.performed.Add(this, [this](const ActionEvent&) { Click(); });
        click.Enable();
    }

    void Click()
    {
        const Camera* camera = Camera::main();
        std::optional<Hit> hit;
        if (camera && isActiveAndEnabled())
            hit = Physics::RayCast(camera->ScreenRay(MousePosition()));
        if (IClickable* clickable = hit ? hit->collider->Get<IClickable>() : nullptr)
            clickable->OnClick();
    }

    InputAction click{"click", "<Mouse>/leftButton"};
};

COMPONENT(MouseClicks);

// ---- Stars ----

/// Draws lines to the stars that it belongs to, once.
struct StargazerStar : Component, IClickable {
    void OnClick() override
    {
        if (std::exchange(_isClicked, true))
            return;
        for (const Ref<SceneObject>& each : _starPoints)
            if (each)
                DrawLineTo(each->transform().position());
        if (auto* animator = Get<Animator>())
            animator->SetTrigger("StarSelected");
    }

    void DrawLineTo(Vector3 star) const
    {
        LineRenderer& line = Clone(*_lineRendererTemplate, object().parent());
        Vector3 start = line.transform().ToLocal(transform().position());
        line.points = {start, start};
        Tween::Between(&line, start, line.transform().ToLocal(star), 1,
                       [&line](Vector3 end) { line.SetPoint(1, end); });
    }

    Ref<LineRenderer> _lineRendererTemplate;
    std::vector<Ref<SceneObject>> _starPoints;
    bool _isClicked = false;
};

COMPONENT(StargazerStar)
    .needs("lineRendererTemplate", &StargazerStar::_lineRendererTemplate)
    .field("starPoints", &StargazerStar::_starPoints);

// ---- What lies before the sky ----

/// Drifts gently against the mouse.
struct ParallaxBg : Component {
    void OnStart() override { _startPos = transform().position(); }

    void OnUpdate() override
    {
        Vector2 mouse = MousePosition();
        const Camera* camera = Camera::main();
        if (!camera || !Rect{0, 0, float(Screen::width()), float(Screen::height())}.Contains(mouse))
            return;
        constexpr float paceAside = 2, paceUp = 0.25f; // shares of the way in a second
        Vector2 drift = mouse / Screen::size() * float(_moveModifier);
        Vector3 place = transform().position();
        place.x = Math::Lerp(place.x, _startPos.x - drift.x, paceAside * Time::delta());
        place.y = Math::Lerp(place.y, _startPos.y - drift.y, paceUp * Time::delta());
        place.z = _startPos.z;
        transform().SetPosition(place);
    }

    int _moveModifier = 0; // how far it drifts over the whole picture
    Vector3 _startPos{0};
};

COMPONENT(ParallaxBg).field("moveModifier", &ParallaxBg::_moveModifier);
