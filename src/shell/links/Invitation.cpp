#include "shell/links/Invitation.h"

#include "backend/AppConfig.h"
#include "backend/ServerContext.h"
#include "shell/App.h"
#include "ui/panels/UIMessage.h"

#include <SDL2/SDL.h>

namespace warren::Invitation {

namespace {

void Copy(const std::string& address, const Component& button) {
    constexpr float Seconds = 0.5f;
    SDL_SetClipboardText(address.c_str());
    UIMessage::Display(*button.GetComponent<Element>(), "LINK_COPIED", Seconds);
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

void CopyLink(const Component& button) {
    Copy(PlaceToMeet(), button);
}

void CopyLevelLink(const std::string& sharingToken, const Component& button) {
    Copy(ServerContext::Instance().url + "/l/" + sharingToken, button);
}

} // namespace warren::Invitation
