#include "shell/links/Invitation.h"

#include "backend/AppConfig.h"
#include "backend/ServerContext.h"
#include "shell/App.h"
#include "shell/Toast.h"

#include <SDL2/SDL.h>

namespace warren::Invitation {

namespace {

void Copy(const std::string& address) {
    SDL_SetClipboardText(address.c_str());
    Toast::DisplaySuccess("LINK_COPIED");
}

// The game's own page, or else where this player plays with others. A backend that is his alone can't be reached.
std::string PlaceToMeet() {
    const std::string& website = AppConfig::Instance().url.website;
    const bool isAlone = App::Instance()->GetOwnBackend() != nullptr;
    return website.empty() && !isAlone ? ServerContext::Instance().url + "/join" : website;
}

} // namespace

bool IsPossible() {
    return !PlaceToMeet().empty();
}

void CopyLink() {
    Copy(PlaceToMeet());
}

void CopyLevelLink(const std::string& sharingToken) {
    Copy(ServerContext::Instance().url + "/l/" + sharingToken);
}

} // namespace warren::Invitation
