#include "backend/AppConfig.h"
#include "backend/OwnMachine.h"
#include "backend/WebRequest.h"
#include "engine/Reproducible.h"
#include "server/HostNames.h"
#include "server/Router.h"
#include "server/Translations.h"
#include "server/WebPage.h"
#include "server/calls/Calls.h"

// What a browser shows for the links that players hand on: it leads into the game, and says how to get there without
// it.
namespace warren {

namespace {

// What the client calls this server, unless it has an address for all. It becomes a part of a page's script.
std::string ServerOption(const Call& call) {
    if (const std::string& address = call.hostNames.PublicAddress(); !address.empty())
        return "?server=" + address;
    const std::string& host = call.request.host;
    const bool isPlain = host.find_first_not_of(std::string(AlphaNumerics) + ".-:[]") == host.npos;
    return isPlain && !host.empty() ? "?server=" + host : std::string();
}

// The link says which server it means: the game may be closed, or play on another one.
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

// Who gets the invitation needs to know where the others play, whoever has opened it first.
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
