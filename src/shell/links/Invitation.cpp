#include "shell/links/Invitation.h"

#include "backend/AppConfig.h"
#include "backend/OwnMachine.h"
#include "backend/ServerContext.h"
#include "level/Level.h"
#include "ui/panels/UIMessage.h"

#include <SDL2/SDL.h>

namespace warren::Invitation {

namespace {

void Copy(const std::string& address, const Component& button) {
    constexpr float Seconds = 0.5f;
    SDL_SetClipboardText(address.c_str());
    DisplayUIMessage(*button.GetComponent<Element>(), "LINK_COPIED", Seconds);
}

// The address of the joined server. If the server runs on this machine, returns an address that others can reach.
std::string ReachableServer() {
    return OwnMachine::ReachableAddress(ServerContext::Instance().url);
}

// The game's website; if there is none, the page of the server that the player has joined.
std::string InvitationAddress() {
    const std::string& website = AppConfig::Instance().url.website;
    return website.empty() && !IsAlone() ? ReachableServer() + "/join" : website;
}

} // namespace

bool IsAlone() {
    return ServerContext::Instance().folder.empty();
}

bool IsPossible() {
    return !InvitationAddress().empty();
}

bool IsPossibleTo(const Level& level) {
    return !level.sharingToken.empty() && !IsAlone();
}

void CopyLink(const Component& button) {
    Copy(InvitationAddress(), button);
}

void CopyLevelLink(const std::string& sharingToken, const Component& button) {
    Copy(ReachableServer() + "/l/" + sharingToken, button);
}

} // namespace warren::Invitation
