/*
 * Turns what a script names into a pixel on the screen, and saves pictures of it. FindOnScreen
 * tries the visible labels first and scene objects second; both go through PlaceOf, which treats
 * canvas rectangles differently from things in the world. VisibleText decides what counts as seen,
 * for this search as well as for the noun "text".
 */
#include "engine/journey/Place.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectTransform.h"
#include "engine/journey/Journey.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/run/Frame.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"
#include "engine/window/Screen.h"

Vector2 PlaceOnScreen(Vector2 share)
{
    return share * Screen::size();
}

Vector2 PlaceOnScreen(Vector3 inWorld)
{
    return Vector2(Camera::main() ? Camera::main()->WorldToScreen(inWorld) : Math::zero);
}

/// In pixels; false when no camera or canvas shows it.
static bool PlaceOf(const SceneObject& object, Vector2& place)
{
    if (auto* rectangle = object.Get<RectTransform>()) {
        Canvas* canvas = object.GetInParents<Canvas>();
        if (!canvas || !canvas->enabled())
            return false;
        Vector3 middle = object.transform().ToWorld(Vector3(rectangle->rect().center(), 0));
        // On a canvas of this mode, world coordinates are used as pixels directly. Other canvases
        // stand in the world and need the camera.
        if (canvas->mode() == Canvas::Mode::Screen) {
            place = Vector2(middle);
            return true;
        }
        place = PlaceOnScreen(middle);
        return Camera::main();
    }
    if (!Camera::main())
        return false;
    Vector3 onScreen = Camera::main()->WorldToScreen(object.transform().position());
    place = Vector2(onScreen);
    // A point behind the camera also gets screen coordinates, so only the depth tells that it
    // can't be seen.
    return onScreen.z > 0;
}

/// What a label shows to the player now; empty when it shows nothing.
static std::string VisibleText(const Label& label)
{
    Canvas* canvas = label.canvas();
    CanvasGroup* group = label.GetInParents<CanvasGroup>();
    bool isVisible = label.isActiveAndEnabled() && canvas && canvas->isActiveAndEnabled() &&
                     canvas->root().isActiveAndEnabled() && label.color().a > 0.05f &&
                     (!group || group->totalAlpha() > 0.05f);
    // Markup is removed, so scripts name the characters that the player reads.
    return isVisible ? ToUtf8(ReadMarkup(label.text()).characters) : std::string();
}

bool FindOnScreen(const std::string& textOrObject, Vector2& place, std::string& problem)
{
    // The whole text has to match here, whereas AskText is content with a part of it.
    for (const Label* label : Scenes::GetAll<Label>())
        if (VisibleText(*label) == textOrObject && PlaceOf(label->object(), place))
            return true;
    SceneObject* object = Scenes::FindObject(textOrObject);
    if (object && PlaceOf(*object, place))
        return true;
    problem = "\"" + textOrObject + "\" is neither a text nor an object on the screen";
    return false;
}

/// "shown" when some text on the screen contains the words.
static Json AskText(const Journey::Words& words)
{
    std::string wanted;
    for (const std::string& word : words)
        wanted += (wanted.empty() ? "" : " ") + word;
    for (const Label* label : Scenes::GetAll<Label>())
        if (VisibleText(*label).find(wanted) != std::string::npos)
            return "shown";
    return "missing";
}

static const Journey::Noun text("text", AskText);

bool TakePicture(const Files::Path& file)
{
    std::error_code ignored;
    // The old picture goes first, so that a file found at the end must be new. The frame has to be
    // played in between, because SavePicture only asks for the picture.
    std::filesystem::remove(file, ignored);
    Drawing::SavePicture(file);
    PlayFrame(1 / 60.0f);
    return std::filesystem::exists(file, ignored);
}
