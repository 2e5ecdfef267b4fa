#include "shell/links/Invitation.h"

#include "backend/AppConfig.h"
#include "backend/ServerContext.h"
#include "shell/Toast.h"

#include <SDL2/SDL.h>

namespace warren::Invitation {

namespace {

void Copy(const std::string& address) {
    SDL_SetClipboardText(address.c_str());
    Toast::DisplaySuccess("LINK_COPIED");
}

} // namespace

bool IsPossible() {
    return !AppConfig::Instance().url.website.empty();
}

void CopyLink() {
    Copy(AppConfig::Instance().url.website);
}

void CopyLevelLink(const std::string& sharingToken) {
    Copy(ServerContext::Instance().url + "/l/" + sharingToken);
}

} // namespace warren::Invitation
