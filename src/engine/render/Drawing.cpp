/*
 * Collects what is handed in during a frame and paints it in DrawFrame. The lists in the world go
 * through each camera's view, those on the screen come after the finish, and saved pictures are
 * read before the window shows the result. Only pointers to the lists are kept, so they must live
 * until the frame is drawn. All three collections are emptied at the end, painted or not, while
 * the target and the last cost stay for later frames.
 */
#include "engine/render/Drawing.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/RenderMyCustomPass.h"
#include "engine/render/gpu/Gpu.h"
#include "engine/render/gpu/View.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/window/Screen.h"
#include "engine/window/Window.h"

COMPONENT(RenderMyCustomPass).needs("materialToBlit", &RenderMyCustomPass::materialToBlit);

static PerRun<Ref<Material>> usualFinish, finish;

void RenderMyCustomPass::OnCreate()
{
    *usualFinish = materialToBlit;
}

void RenderMyCustomPass::SetMaterial(Material* material)
{
    *finish = material;
}

Material* RenderMyCustomPass::activeMaterial()
{
    // The material set by SetMaterial goes first; setting null brings back the one from the
    // component.
    return *finish ? *finish : *usualFinish;
}

namespace Drawing {

struct Frame {
    std::vector<View::Flat> onScreen, inWorld;
    std::vector<Files::Path> pictures;
    View view;
    std::unique_ptr<Gpu::Target> target;
    Cost cost;
};

static PerRun<Frame> frame;

void OnScreen(const DrawList& list, const Matrix4& toScreen)
{
    frame->onScreen.push_back({&list, toScreen, 0, 0});
}

void InWorld(const DrawList& list, const Matrix4& toWorld, int layer, int sortingOrder)
{
    frame->inWorld.push_back({&list, toWorld, layer, sortingOrder});
}

void SavePicture(Files::Path file)
{
    frame->pictures.push_back(std::move(file));
}

Cost LastCost()
{
    return frame->cost;
}

static void SavePictures(Gpu& gpu)
{
    Texture picture(Screen::width(), Screen::height());
    gpu.Read(*frame->target, picture);
    for (const Files::Path& file : frame->pictures) {
        std::string problem;
        if (!Files::Write(file, picture.ToPng(), &problem))
            Log::Error("a picture can't be saved: " + problem);
    }
}

void DrawFrame()
{
    bool isWanted = Window::isOpen() || !frame->pictures.empty();
    Gpu* gpu = isWanted ? Gpu::Use() : nullptr;
    std::unique_ptr<Gpu::Target>& target = frame->target;
    if (gpu) {
        // The target is kept between frames and made anew only when the screen's size changes.
        if (!target || target->width != Screen::width() || target->height != Screen::height())
            target = std::make_unique<Gpu::Target>(Screen::width(), Screen::height());
        gpu->Begin(*target);
    }
    for (Camera* camera : Camera::all()) {
        // Gathering happens even without a device, so the cameras look in frames that nobody sees.
        frame->view.Gather(*camera, camera->aspect(), frame->inWorld);
        if (gpu)
            gpu->Paint(*target, frame->view);
    }
    if (gpu) {
        gpu->Finish(*target, RenderMyCustomPass::activeMaterial());
        gpu->PaintOver(*target, frame->onScreen);
        frame->cost = gpu->TakeCost();
        if (!frame->pictures.empty())
            SavePictures(*gpu);
        if (Window::isOpen())
            gpu->Show(*target);
    }
    frame->onScreen.clear();
    frame->inWorld.clear();
    frame->pictures.clear();
}

} // namespace Drawing

void Camera::Render(Texture& into, void (*handIn)())
{
    Gpu* gpu = Gpu::Use();
    if (!gpu)
        return;
    // The frame's own lists are set aside, so that only what `handIn` adds is gathered for this
    // picture. They must be put back at the end, or the frame would lose what was handed in before
    // this call.
    auto onScreen = std::exchange(Drawing::frame->onScreen, {});
    auto inWorld = std::exchange(Drawing::frame->inWorld, {});
    if (handIn)
        handIn();
    Gpu::Target target(into.width(), into.height());
    View view;
    view.Gather(*this, float(into.width()) / float(into.height()), Drawing::frame->inWorld);
    gpu->Begin(target);
    gpu->Paint(target, view);
    gpu->Finish(target, RenderMyCustomPass::activeMaterial());
    gpu->Read(target, into);
    Drawing::frame->onScreen = std::move(onScreen);
    Drawing::frame->inWorld = std::move(inWorld);
}
