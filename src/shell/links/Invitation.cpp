#include "shell/links/Invitation.h"

#include "backend/AppConfig.h"
#include "shell/Toast.h"

#include <SDL2/SDL.h>

namespace warren::Invitation {

bool IsPossible() {
    return !AppConfig::Instance().url.website.empty();
}

void CopyLink() {
    CopyLink(AppConfig::Instance().url.website);
}

void CopyLink(const std::string& address) {
    SDL_SetClipboardText(address.c_str());
    Toast::DisplaySuccess("LINK_COPIED");
}

} // namespace warren::Invitation
