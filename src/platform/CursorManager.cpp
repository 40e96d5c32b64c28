#include "platform/CursorManager.h"

#include "engine/object/Describe.h"
#include "engine/render/Texture.h"
#include "engine/window/Window.h"

COMPONENT(CursorManager).field("cursorTexture", &CursorManager::_cursorTexture);

void CursorManager::UseSystemCursor(bool use)
{
    Window::SetCursor(use || !hasInstance() ? nullptr : instance()->_cursorTexture.get());
}
