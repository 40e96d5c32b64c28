#pragma once

#include "engine/event/Delegate.h"
#include "engine/object/SceneObject.h"
#include "engine/run/Files.h"

class Camera;
class Canvas;
class Texture;

/// Makes pictures with a see-through background of what stands on a canvas, such as a title: one of each template.
class TextTemplateShotter : public Component {
public:
    void DoSnapshot(const SceneObject& original, Canvas& canvas, Camera& camera, const Delegate<>& callback);
    /// All of them, with its own canvas and camera.
    void DoSnapshots();
    static void SavePNG(const Texture& image, const Files::Path& path, const std::string& fileName);

    static std::string SanitizeFilename(std::string_view text);
    /// Names the next one after the time.
    void FileNameFromTime();

private:
    friend struct Description<TextTemplateShotter>;

    std::vector<Ref<SceneObject>> _templates;
    Ref<Canvas> _canvas;
    Ref<Camera> _cam;
    int _resWidth = 256;
    int _resHeight = 256;
    std::string _path; // the folder of the pictures
    std::string _screenshotName;
};
