#include "engine/window/Window.h"

#include "engine/input/InputFeed.h"
#include "engine/object/ComponentLists.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/window/Screen.h"

#include <SDL.h>
#include <epoxy/egl.h>

namespace Window {

struct Shown {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;

    ~Shown()
    {
        if (window)
            SDL_DestroyWindow(window);
        if (SDL_WasInit(SDL_INIT_VIDEO))
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
};

/// Draws into pictures only.
struct Unseen {
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;
};

static PerRun<Shown> shown;
static PerRun<Unseen> unseen;

bool Open(const std::string& title)
{
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // a finger is no mouse as well
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        Log::Error(std::string("no window can be shown: ") + SDL_GetError());
        return false;
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    shown->window =
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, Screen::width(),
                         Screen::height(), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    if (!shown->window)
        Log::Error(std::string("no window can be shown: ") + SDL_GetError());
    return shown->window;
}

bool isOpen()
{
    return shown->window;
}

void SetFocused(bool isFocused)
{
    for (Component* each : Scenes::GetAll<Component>())
        ComponentLists::Guard(*each, "OnApplicationFocus", [&] { each->OnApplicationFocus(isFocused); });
}

static void SetPaused(bool isPaused)
{
    for (Component* each : Scenes::GetAll<Component>())
        ComponentLists::Guard(*each, "OnApplicationPause", [&] { each->OnApplicationPause(isPaused); });
}

static void Hear(const SDL_WindowEvent& event)
{
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        Screen::SetSize(event.data1, event.data2);
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        SetFocused(true);
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        SetFocused(false);
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
        SetPaused(true);
        break;
    case SDL_WINDOWEVENT_RESTORED:
        SetPaused(false);
        break;
    }
}

bool Step()
{
    bool goesOn = true;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_QUIT)
            goesOn = false;
        else if (event.type == SDL_WINDOWEVENT)
            Hear(event.window);
        else
            InputFeed::FromWindow(event);
    }
    return goesOn;
}

void SetSize(int width, int height)
{
    int nowWidth = 0, nowHeight = 0;
    if (!shown->window)
        return;
    SDL_GetWindowSize(shown->window, &nowWidth, &nowHeight);
    if (width != nowWidth || height != nowHeight)
        SDL_SetWindowSize(shown->window, width, height);
}

void SetFullscreen(bool isFullscreen)
{
    if (shown->window)
        SDL_SetWindowFullscreen(shown->window, isFullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void SetVerticalSync(bool isOn)
{
    if (shown->context)
        SDL_GL_SetSwapInterval(isOn);
}

static bool StartUnseen(std::string& problem)
{
    Unseen& now = *unseen;
    now.display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0, EGL_NONE};
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    if (!eglInitialize(now.display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API) ||
        !eglChooseConfig(now.display, wanted, &config, 1, &count) || count < 1) {
        problem = "there is no OpenGL ES 3";
        return false;
    }
    now.context = eglCreateContext(now.display, config, EGL_NO_CONTEXT, version);
    if (!now.context || !eglMakeCurrent(now.display, EGL_NO_SURFACE, EGL_NO_SURFACE, now.context)) {
        problem = "OpenGL ES 3 can't be started";
        return false;
    }
    return true;
}

bool StartGraphics(std::string& problem)
{
    if (!shown->window)
        return StartUnseen(problem);
    shown->context = SDL_GL_CreateContext(shown->window);
    if (!shown->context)
        problem = SDL_GetError();
    SetVerticalSync(true);
    return shown->context;
}

void StopGraphics()
{
    if (shown->context)
        SDL_GL_DeleteContext(std::exchange(shown->context, nullptr));
    if (unseen->context) {
        eglMakeCurrent(unseen->display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroyContext(unseen->display, std::exchange(unseen->context, EGL_NO_CONTEXT));
    }
}

void Present()
{
    SDL_GL_SwapWindow(shown->window);
}

} // namespace Window
