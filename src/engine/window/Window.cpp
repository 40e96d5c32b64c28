/*
 * Opens the game's window through SDL and hands on its events, or draws through EGL into pictures
 * when there is no window. Open fills the shared state in shown, and a null window there tells
 * later calls, such as SetSize or SetCursor, that they have nothing to do. Step runs once a frame:
 * it waits for the frame's time, then shares out the waiting events. StartGraphics comes after
 * Open, because the window it finds or doesn't find decides between SDL and EGL. Whether the
 * screen's size follows the window or a fixed picture hangs on hasOwnSize, which SetFullscreen
 * sets.
 */
#include "engine/window/Window.h"

#include "engine/input/InputFeed.h"
#include "engine/object/ComponentLists.h"
#include "engine/render/Texture.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/run/Preferences.h"
#include "engine/window/DisplayWatch.h"
#include "engine/window/Screen.h"

#include <SDL.h>
#include <algorithm>
#include <chrono>
#include <csignal>
#include <epoxy/egl.h>
#include <optional>
#include <thread>

namespace Window {

// A null window means that none was opened, and a null context that drawing into it hasn't
// started. The functions below test these instead of keeping a state of their own.
struct Shown {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    SDL_Cursor* cursor = nullptr;
    Vector2 fullPicture{0}; // how many pixels to draw in full screen, where it isn't the display's own
    bool hasOwnSize = true; // else the picture is drawn at that size, whatever the window's
    std::chrono::steady_clock::duration frameLength{0};
    // Starts at the clock's zero, so the first frame doesn't wait.
    std::chrono::steady_clock::time_point nextFrame;
    std::optional<DisplayWatch> display;

    ~Shown()
    {
        // The watch was made from the window, so it goes before the window does.
        display.reset(); // or this is the end, when it has gone
        if (cursor)
            SDL_FreeCursor(cursor);
        if (window)
            SDL_DestroyWindow(window);
        // Also covers an Open that started video but then failed, since it leaves the ending to
        // this destructor.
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

// What the player chose last, if anything. Kept on this device.
static constexpr const char* fullscreenKey = "fullscreen";

/// The library takes a display that nobody sees where there is no other.
static bool HasDisplay()
{
    const char* driver = SDL_GetCurrentVideoDriver();
    // A driver named "offscreen" counts as a display only if SDL_VIDEODRIVER is set, which means
    // that somebody asked for a certain driver.
    return driver && (SDL_getenv("SDL_VIDEODRIVER") || std::string_view(driver) != "offscreen");
}

static void SetFullscreen(bool isFull)
{
    // Decided before the window changes, so that the size events which follow are judged by the
    // new state in Hear. With a fullPicture of 1280 by 720 and isFull true it becomes false; with
    // a fullPicture of zero it stays true and the picture takes the display's size.
    shown->hasOwnSize = !isFull || shown->fullPicture == Vector2(0);
    SDL_SetWindowFullscreen(shown->window, isFull ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    // On the way back to a window nothing is set here: the size event brings the window's size to
    // the screen.
    if (!shown->hasOwnSize)
        Screen::SetSize(int(shown->fullPicture.x), int(shown->fullPicture.y));
}

bool Open(const std::string& title)
{
    // Takes the system's OpenGL ES library instead of desktop OpenGL, to suit the ES profile asked
    // for below.
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // a finger is no mouse as well
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        Log::Error(std::string("no window can be shown: ") + SDL_GetError());
        return false;
    }
    if (!HasDisplay()) {
        Log::Error("no window can be shown: there is no display");
        return false;
    }
    // SDL reads these when it makes the window, so they must come before it.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    shown->window =
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, Screen::width(),
                         Screen::height(), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    if (!shown->window) {
        Log::Error(std::string("no window can be shown: ") + SDL_GetError());
        return false;
    }
    shown->display.emplace(shown->window);
    // Who closes the terminal from which he plays ends the game as if he had closed its window, unless it was started
    // to outlive the terminal.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN);
    // Nor does it end in the middle of a frame when nobody reads any more what it writes.
    std::signal(SIGPIPE, SIG_IGN);
    // No fullPicture has been given yet at a first start, so this fills the display at its own
    // size until ShowFullscreen names another.
    if (Preferences::GetInt(fullscreenKey))
        SetFullscreen(true);
    return true;
}

// Stays true after Close, which only asks for the end; the window lives as long as shown does.
bool isOpen()
{
    return shown->window;
}

static void Hear(const SDL_WindowEvent& event)
{
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        // While a fixed picture fills the display, the window's size must not replace the
        // picture's.
        if (shown->hasOwnSize)
            Screen::SetSize(event.data1, event.data2);
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        ComponentLists::ApplicationFocus(true);
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        ComponentLists::ApplicationFocus(false);
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
        ComponentLists::ApplicationPause(true);
        break;
    case SDL_WINDOWEVENT_RESTORED:
        ComponentLists::ApplicationPause(false);
        break;
    }
}

/// Alt and Enter belong to the window; answers whether it was them.
static bool ToggleFullscreen(const SDL_Event& event)
{
    if (event.type != SDL_KEYDOWN || event.key.keysym.scancode != SDL_SCANCODE_RETURN ||
        !(event.key.keysym.mod & KMOD_ALT))
        return false;
    // The desktop kind of full screen contains this bit too, so one test finds both kinds.
    bool wasFull = SDL_GetWindowFlags(shown->window) & SDL_WINDOW_FULLSCREEN;
    // A held key repeats; without this test the window would flicker between both states. The
    // repeats are still answered with true, so they don't reach the input.
    if (!event.key.repeat) {
        Preferences::SetInt(fullscreenKey, !wasFull);
        SetFullscreen(!wasFull);
    }
    return true;
}

static void WaitForNextFrame()
{
    std::this_thread::sleep_until(shown->nextFrame);
    // The next time is counted from the planned one, not from now, so small delays don't add up.
    // With frames of 16 ms, one planned for 100 that wakes at 101 is followed by one at 116. If it
    // wakes at 150 instead, the next is due at 150, so missed frames aren't made up in a rush. A
    // length of 0 gives the present time and thus no wait.
    shown->nextFrame = std::max(shown->nextFrame + shown->frameLength, std::chrono::steady_clock::now());
}

bool Step()
{
    WaitForNextFrame();
    // Asked before SDL is, so that no events are fetched from a display that has gone. Needs a
    // window, since Open makes the watch.
    if (shown->display->isLost()) {
        Log::Error("the display has gone");
        return false;
    }
    bool goesOn = true;
    SDL_Event event;
    // A wish to leave doesn't stop the loop: what is still waiting is handed on before the answer
    // is given.
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_QUIT)
            goesOn = false;
        else if (event.type == SDL_WINDOWEVENT)
            Hear(event.window);
        else if (!ToggleFullscreen(event))
            InputFeed::FromWindow(event);
    }
    return goesOn;
}

void Close()
{
    // Goes through the queue, so Step answers false when it next reads the events, just as when
    // the player closes the window.
    SDL_Event event{};
    event.type = SDL_QUIT;
    if (shown->window)
        SDL_PushEvent(&event);
}

void SetSize(int width, int height)
{
    int nowWidth = 0, nowHeight = 0;
    if (!shown->window || !shown->hasOwnSize)
        return;
    SDL_GetWindowSize(shown->window, &nowWidth, &nowHeight);
    // A size that came from the window itself is the same as now and isn't asked for again.
    if (width != nowWidth || height != nowHeight)
        SDL_SetWindowSize(shown->window, width, height);
}

void ShowFullscreen(int width, int height)
{
    if (!shown->window)
        return;
    shown->fullPicture = {width, height};
    // Without an earlier choice full screen is the default here. If the player chose a window, the
    // size is still kept for the next Alt and Enter.
    if (Preferences::GetInt(fullscreenKey, true))
        SetFullscreen(true);
}

void SetVerticalSync(int refreshes)
{
    if (shown->context)
        SDL_GL_SetSwapInterval(refreshes);
}

void SetFrameRate(int frames)
{
    using namespace std::chrono;
    // Whole ticks, rounded down: on a clock of nanoseconds 60 frames give 16666666. Testing for
    // above 0 also keeps the division from meeting a zero.
    shown->frameLength = frames > 0 ? steady_clock::duration(seconds(1)) / frames : steady_clock::duration(0);
}

Vector2 displaySize()
{
    SDL_DisplayMode mode{};
    if (!shown->window || SDL_GetDesktopDisplayMode(0, &mode) != 0)
        return {0, 0};
    return {mode.w, mode.h};
}

std::vector<Vector2> displaySizes()
{
    std::vector<Vector2> sizes;
    SDL_DisplayMode mode{};
    // Ends at the first index that SDL refuses. Modes that differ only in refresh rate give the
    // same size more than once.
    for (int i = 0; shown->window && SDL_GetDisplayMode(0, i, &mode) == 0; ++i)
        sizes.emplace_back(mode.w, mode.h);
    return sizes;
}

Vector2 pixels()
{
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(shown->window, &width, &height);
    return {width, height};
}

static bool StartUnseen(std::string& problem)
{
    Unseen& now = *unseen;
    now.display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    // A surface type of 0 asks for no kind of surface, since the context is made current without
    // one.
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
    // With no surface bound there is no default framebuffer, so drawing needs framebuffers of its
    // own.
    if (!now.context || !eglMakeCurrent(now.display, EGL_NO_SURFACE, EGL_NO_SURFACE, now.context)) {
        problem = "OpenGL ES 3 can't be started";
        return false;
    }
    return true;
}

void SetCursor(const Texture* picture)
{
    if (!shown->window)
        return;
    SDL_Cursor* cursor = nullptr;
    if (picture && picture->format() == Texture::Format::Color) {
        // Our rows begin at the bottom.
        int width = picture->width(), height = picture->height(), row = width * 4;
        // Holds the turned copy. The surface below uses this memory without owning it, so it must
        // outlive the surface.
        std::vector<uint8_t> pixels(picture->pixels().size());
        // With a height of 32, row 0 goes to row 31 and row 31 to row 0.
        for (int y = 0; y < height; ++y)
            std::copy_n(&picture->pixels()[size_t(y) * row], row, &pixels[size_t(height - 1 - y) * row]);
        SDL_Surface* surface =
            SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, row, SDL_PIXELFORMAT_RGBA32);
        cursor = surface ? SDL_CreateColorCursor(surface, 0, 0) : nullptr;
        SDL_FreeSurface(surface);
    }
    // The new cursor is set before the old one is freed, so the one in use is never the one taken
    // away. A picture of another format, or a failure, ends at the system's own.
    SDL_SetCursor(cursor ? cursor : SDL_GetDefaultCursor());
    if (SDL_Cursor* old = std::exchange(shown->cursor, cursor))
        SDL_FreeCursor(old);
}

void ShowCursor(bool isShown)
{
    if (shown->window)
        SDL_ShowCursor(isShown ? SDL_ENABLE : SDL_DISABLE);
}

void ShowMessage(const std::string& text)
{
    // Without a window the watch is empty and the box is still tried, with no parent.
    if (!shown->display || !shown->display->isLost())
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Lirrowand", text.c_str(), shown->window);
}

bool OpenUrl(const std::string& url)
{
    return SDL_OpenURL(url.c_str()) == 0;
}

bool StartGraphics(std::string& problem)
{
    if (!shown->window)
        return StartUnseen(problem);
    shown->context = SDL_GL_CreateContext(shown->window);
    if (!shown->context)
        problem = SDL_GetError();
    // Does nothing if the context couldn't be made, so the failure goes straight on to the answer.
    SetVerticalSync(1);
    return shown->context;
}

void StopGraphics()
{
    // Emptying the field as it is read makes a second call harmless.
    if (shown->context)
        SDL_GL_DeleteContext(std::exchange(shown->context, nullptr));
    if (unseen->context) {
        // EGL puts off destroying a context that is still current, so it is let go first.
        eglMakeCurrent(unseen->display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroyContext(unseen->display, std::exchange(unseen->context, EGL_NO_CONTEXT));
    }
}

void Present()
{
    // Needs a window. After a loss nothing is swapped, and the next Step ends the loop.
    if (!shown->display->isLost())
        SDL_GL_SwapWindow(shown->window);
}

} // namespace Window
