#include "engine/canvas/CanvasGroup.h"
#include "engine/journey/Journey.h"
#include "engine/object/Scene.h"
#include "engine/text/Label.h"
#include "ui/buttons/StandardButton.h"

static bool IsLit(const StandardButton& button)
{
    auto* group = button.GetInParents<CanvasGroup>();
    return button.isActiveAndEnabled() && (button.isHighlighted() || button.isSelected()) &&
           (!group || group->totalAlpha() > 0.05f);
}

/// `check lit is Settings`: what the lit buttons say; those without words are called as in "Small Talk/Switch".
static const Journey::Noun lit("lit", [](const Journey::Words&) {
    std::string all;
    for (const StandardButton* each : Scenes::GetAll<StandardButton>()) {
        if (!IsLit(*each))
            continue;
        const Label* label = each->GetInChildren<Label>();
        all += (all.empty() ? "" : ", ") +
               (label ? label->text() : each->object().parent()->name() + "/" + each->name());
    }
    return all.empty() ? Json() : Json(all);
});
