#include "devtools/TextTemplateShotter.h"

#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/run/Log.h"

#include <algorithm>
#include <ctime>

COMPONENT(TextTemplateShotter)
    .field("templates", &TextTemplateShotter::_templates)
    .needs("canvas", &TextTemplateShotter::_canvas)
    .needs("cam", &TextTemplateShotter::_cam)
    .field("resWidth", &TextTemplateShotter::_resWidth)
    .field("resHeight", &TextTemplateShotter::_resHeight)
    .field("path", &TextTemplateShotter::_path)
    .call("DoSnapshots", &TextTemplateShotter::DoSnapshots);

/// What lets the background through shows as the difference between a black and a white one.
static void CutOut(Texture& onBlack, const Texture& onWhite)
{
    for (int y = 0; y < onBlack.height(); ++y)
        for (int x = 0; x < onBlack.width(); ++x) {
            Color dark = onBlack.Pixel(x, y), light = onWhite.Pixel(x, y);
            float alpha = std::clamp(1 - (light.g - dark.g), 0.f, 1.f);
            if (alpha > 0)
                dark = {dark.r / alpha, dark.g / alpha, dark.b / alpha, alpha};
            onBlack.SetPixel(x, y, alpha > 0 ? dark : Color{0, 0, 0, 0});
        }
}

void TextTemplateShotter::DoSnapshot(const SceneObject& original, Canvas& canvas, Camera& camera,
                                     const Delegate<>& callback)
{
    SceneObject& shown = Clone(original, &canvas.object());
    shown.SetActive(true);
    camera.SetAspect(1);
    camera.orthographic = true;
    camera.orthographicSize = 1;
    camera.nearClip = 0.1f;

    Camera::Background background = std::exchange(camera.background, Camera::Background::Color);
    Texture onBlack(_resWidth, _resHeight), onWhite(_resWidth, _resHeight);
    camera.backgroundColor = {1, 1, 1, 1};
    camera.Render(onWhite, &Canvas::DrawAll);
    camera.backgroundColor = {0, 0, 0, 0};
    camera.Render(onBlack, &Canvas::DrawAll);
    camera.background = background;
    CutOut(onBlack, onWhite);

    SavePNG(onBlack, _path, SanitizeFilename(original.name()) + " - templateShot");
    DestroyNow(&shown);
    callback();
}

void TextTemplateShotter::DoSnapshots()
{
    for (const Ref<SceneObject>& each : std::vector(_templates))
        if (each)
            DoSnapshot(*each, *_canvas, *_cam, {});
}

void TextTemplateShotter::SavePNG(const Texture& image, const Files::Path& path, const std::string& fileName)
{
    std::string problem = "no folder is set for it";
    if (path.empty() || !Files::Write(path / (fileName + ".png"), image.ToPng(), &problem))
        Log::Error("The picture of " + fileName + " can't be saved: " + problem);
}

std::string TextTemplateShotter::SanitizeFilename(std::string_view text)
{
    constexpr std::string_view invalid = "/\\:*?\"<>|";
    auto isInvalid = [&](char c) { return invalid.find(c) != std::string_view::npos || uint8_t(c) < ' '; };
    size_t end = text.find_last_not_of('.') + 1; // trailing full stops, and what is invalid just before them
    bool endsInDots = end < text.size();
    while (endsInDots && end > 0 && isInvalid(text[end - 1]))
        --end;
    std::string safe;
    for (size_t i = 0; i < end; ++i)
        if (!isInvalid(text[i]))
            safe += text[i];
        else if (i == 0 || !isInvalid(text[i - 1]))
            safe += '_';
    return endsInDots ? safe + '_' : safe;
}

void TextTemplateShotter::FileNameFromTime()
{
    char name[32];
    std::time_t now = std::time(nullptr);
    std::strftime(name, sizeof name, "%Y-%m-%d-%H-%M-%S", std::localtime(&now));
    _screenshotName = name;
}
