/*
 * Takes the first of SDL's preferred locales, which come in order of preference, and copies its
 * language before the list is freed.
 */
#include "platform/services/Language.h"

#include <SDL.h>

namespace platform {

std::string languageCode() {
    SDL_Locale* const locales = SDL_GetPreferredLocales();
    const std::string code = locales && locales->language ? locales->language : "en";
    SDL_free(locales);
    return code;
}

}  // namespace platform
