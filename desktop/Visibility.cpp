/*
 * Compares the window's SDL flags with the last known state and calls the application only on a
 * change.
 */
#include "desktop/Visibility.h"

#include <SDL.h>

void Visibility::follow() {
    const uint32_t flags = SDL_GetWindowFlags(SDL_GL_GetCurrentWindow());
    const bool visible = !(flags & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED));
    if (visible == wasVisible) return;
    wasVisible = visible;
    visible ? application.willEnterForeground() : application.didEnterBackground();
}
