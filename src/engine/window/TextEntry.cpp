/*
 * Reaches the clipboard and the screen keyboard through SDL; without SDL's video, copied text
 * stays in a string of the run.
 */
#include "engine/window/TextEntry.h"

#include "engine/run/PerRun.h"

#include <SDL.h>

static PerRun<std::string> ownClipboard;

std::string TextEntry::clipboard()
{
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        return *ownClipboard;
    char* text = SDL_GetClipboardText();
    // SDL may return null; its text is copied because it has to be freed here.
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void TextEntry::SetClipboard(const std::string& text)
{
    if (SDL_WasInit(SDL_INIT_VIDEO))
        SDL_SetClipboardText(text.c_str());
    else
        *ownClipboard = text;
}

void TextEntry::ShowKeyboard(bool isWanted)
{
    if (!SDL_WasInit(SDL_INIT_VIDEO) || !SDL_HasScreenKeyboardSupport())
        return;
    if (isWanted)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}
