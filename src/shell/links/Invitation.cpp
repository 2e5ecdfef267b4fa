#include "shell/links/Invitation.h"

#include "backend/AppConfig.h"
#include "backend/ServerContext.h"
#include "shell/App.h"
#include "shell/Toast.h"

#include <SDL2/SDL.h>

namespace warren::Invitation {

namespace {

// A backend that is the player's alone can't be reached from elsewhere.
bool IsAlone() {
    return App::Instance()->GetOwnBackend() != nullptr;
}

void Copy(const std::string& address, const char* news = "LINK_COPIED") {
    SDL_SetClipboardText(address.c_str());
    Toast::DisplaySuccess(news);
}

// The game's own page, or else where this player plays with others.
std::string PlaceToMeet() {
    const std::string& website = AppConfig::Instance().url.website;
    return website.empty() && !IsAlone() ? ServerContext::Instance().url + "/join" : website;
}

} // namespace

bool IsPossible() {
    return !PlaceToMeet().empty();
}

void CopyLink() {
    Copy(PlaceToMeet());
}

void CopyLevelLink(const std::string& sharingToken) {
    Copy(ServerContext::Instance().url + "/l/" + sharingToken, IsAlone() ? "LINK_COPIED_ALONE" : "LINK_COPIED");
}

} // namespace warren::Invitation
