#include "backend/AppConfig.h"
#include "backend/OwnMachine.h"
#include "backend/WebRequest.h"
#include "engine/Reproducible.h"
#include "server/HostNames.h"
#include "server/Router.h"
#include "server/Translations.h"
#include "server/WebPage.h"
#include "server/calls/Calls.h"

// The web pages behind the links that players share. They open the game, and explain how to start it.
namespace warren {

namespace {

// Adds the server's address to a link: the public one, or the one that the browser has used. Checks its characters,
// because it becomes part of a script on the page.
std::string ServerOption(const Call& call) {
    if (const std::string& address = call.hostNames.PublicAddress(); !address.empty())
        return "?server=" + address;
    const std::string& host = call.request.host;
    const bool isPlain = host.find_first_not_of(std::string(AlphaNumerics) + ".-:[]") == host.npos;
    return isPlain && !host.empty() ? "?server=" + host : std::string();
}

// Creates a page with a link that opens the game. The link contains the server's address, because the game may be
// closed or connected to another server.
WebPage IntoGame(const Call& call, std::string_view term, std::string_view about, const std::string& place) {
    const std::string& language = call.request.language;
    const std::string open = call.translations.Text("Links/OPEN", language);
    const std::string address = AppConfig::Instance().url.deepLinkScheme + place + ServerOption(call);
    return MakePage(call.translations,
                    {.term = term, .language = language, .about = about, .below = open, .address = address});
}

WebPage ShowLevelLink(Call& call) {
    Rows level =
        call.data.Select("SELECT published ->> 'name' FROM levels WHERE sharingToken = upper(?)", call.arguments[0]);
    const std::string name = level.Next() ? level.Text(0) : std::string();
    return IntoGame(call, "Links/LEVEL", name, "play/" + Url::Escape(call.arguments[0]));
}

WebPage ShowGiftLink(Call& call) {
    return IntoGame(call, "Links/GIFT", {}, "redeemCode/" + Url::Escape(call.arguments[0]));
}

WebPage ShowLogin(Call& call) {
    return IntoGame(call, "Links/LOGIN", {}, "");
}

// Shows the command that joins this server. Uses an address that works on other machines, too.
WebPage ShowInvitation(Call& call) {
    const std::string& address = call.hostNames.PublicAddress();
    const std::string start =
        "./play --server " + (address.empty() ? "http://" + OwnMachine::ReachableAddress(call.request.host) : address);
    return MakePage(call.translations, {.term = "Links/JOIN", .language = call.request.language, .below = start});
}

} // namespace

void AddLinkCalls(Router& router) {
    router.Add("GET /l/{token}", Access::Public, ShowLevelLink);
    router.Add("GET /g/{code}", Access::Public, ShowGiftLink);
    router.Add("GET /join", Access::Public, ShowInvitation);
    router.Add("GET /users/login", Access::Public, ShowLogin);
}

} // namespace warren
