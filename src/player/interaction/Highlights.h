#pragma once

#include "player/interaction/InteractionContracts.h"

class Renderer;

/// What shows that its object, or one above it, is the chosen one.
class Highlight : public Component, public IHighlight {};

/// Lights the highlights of another object, too.
class HighlightRellay : public Highlight {
public:
    void SetHighlight(bool active) override;

private:
    friend struct Description<HighlightRellay>;

    Ref<SceneObject> _target;
    std::optional<std::vector<Ref<IHighlight>>> _highlights; // as they were at first
};

/// Gives a surface other values while it is lit.
class MaterialHighlight : public Highlight {
public:
    struct FloatProperty {
        std::string name;
        float ofValue = 0;
        float onValue = 0;
    };
    struct ColorProperty {
        std::string name;
        Color ofValue;
        Color onValue;
    };

    void SetHighlight(bool active) override;

private:
    friend struct Description<MaterialHighlight>;

    Ref<Renderer> _renderer;
    std::vector<FloatProperty> _floatProperties; // those that the material doesn't have are skipped
    std::vector<ColorProperty> _colorProperties;
};

/// Where the interact button floats.
class InteractionPromptPosition : public Highlight {
public:
    void SetHighlight(bool active) override;
    void OnDisable() override { SetHighlight(false); }

private:
    bool _isShown = false;
};

/// Where the jump button floats.
class JumpPromptPosition : public Highlight {
public:
    void SetHighlight(bool active) override;
    void OnDisable() override { SetHighlight(false); }

private:
    bool _isShown = false;
};
