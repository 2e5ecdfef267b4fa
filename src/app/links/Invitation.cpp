/*
 * Shares the website address from AppConfig through the SDL clipboard. CopyLink() doesn't test
 * whether the address is empty; IsPossible() does.
 */
#include "app/links/Invitation.h"

#include "app/Toast.h"
#include "backend/AppConfig.h"

#include <SDL2/SDL.h>

namespace warren::Invitation {

bool IsPossible() {
    return !AppConfig::Instance().url.website.empty();
}

void CopyLink() {
    SDL_SetClipboardText(AppConfig::Instance().url.website.c_str());
    Toast::DisplaySuccess("LINK_COPIED");
}

} // namespace warren::Invitation
