/*
 * Turns web addresses and links in the game's own scheme into navigation, gift code requests and
 * scene changes. `OnDeepLinkActivated` stores an incoming link, and passes it to `Follow` if a
 * user is logged in; `Follow` clears the stored link when the attempt ends, unless the game has
 * gone by then. `HandleDeepLinkURI` brings both kinds of link into one form, compares the link's
 * server with the current one, and gives the first two parts of the path to
 * `HandleDeepLinkSubPath`. Failures come back as values, and `OnDeepLinkFailure` shows them.
 */
#include "shell/links/DeepLinks.h"

#include "backend/AppConfig.h"
#include "backend/PlayersLanguage.h"
#include "backend/ServerContext.h"
#include "backend/items/RemoteGiftCodeManager.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "core/Logger.h"
#include "shell/App.h"
#include "shell/BuilderNavigator.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"
#include "shell/levels/GameplayScene.h"
#include "shell/links/Invitation.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/modals/SystemModals.h"

#include <algorithm>
#include <array>
#include <utility>

namespace warren {

namespace {

constexpr std::string_view LinkTag = "DeepLinks";

RequestFailureInfo InvalidLink() {
    return RequestFailureInfo::Refusal(406, ServerContext::Instance().Localized("Pullout/Play/INVALID_LINK"),
                                       RequestError::Code::Cancelled);
}

// Removes the gift code from a link that is logged. Players send the log with bug reports, and anyone who knows a gift
// code can redeem it.
std::string WithoutGiftCode(const std::string& link) {
    for (const std::string_view place : {"redeemCode/", "/g/"}) {
        if (const size_t start = link.find(place); start != link.npos)
            return link.substr(0, start + place.size()) + "...";
    }
    return link;
}

constexpr std::string_view ServerOption = "?server=";

std::string HostOf(std::string_view address) {
    // Leaves out the scheme, so that http and https alone don't make two addresses differ. If
    // `server` is empty, `npos + 3` wraps around to 2, and `min` brings it back to 0, which keeps
    // `substr` in range.
    const std::string server = Url::ServerAddress(address);
    return server.substr(std::min(server.find("://") + 3, server.size()));
}

RequestFailureInfo OnOtherServer(const std::string& server) {
    RequestFailureInfo failure = InvalidLink();
    failure.error->message = ServerContext::Instance().Localized("Pullout/Play/OTHER_SERVER") + " " + HostOf(server);
    return failure;
}

// When the scene ends, closes the message that says that a level is gone: another link may have opened a level that
// exists.
Routine CloseWithScene(Ref<GameplayScene> scene, ModalDisplayer& displayer, Ref<Modal> modal) {
    while (scene && modal)
        co_await NextFrame();
    // The loop also ends if the modal goes first, and then there is nothing to dismiss.
    if (modal)
        displayer.Dismiss(*modal);
}

// Removes the next part of a path, including its separator, and returns it.
std::string TakePart(std::string_view& path) {
    // Cuts at the first separator: "play/TOKEN?server=ADDRESS" gives "play" and leaves
    // "TOKEN?server=ADDRESS". Without a separator, takes the whole path; the second `min` then
    // keeps `remove_prefix` from going past the end.
    const size_t end = std::min(path.find_first_of("/?#"), path.size());
    std::string part(path.substr(0, end));
    path.remove_prefix(std::min(end + 1, path.size()));
    return part;
}

} // namespace

std::string DeepLinks::ConvertWebLinkToDeepLink(std::string_view link) {
    struct Page {
        std::string_view path;
        std::string_view place;
    };
    constexpr std::array Pages = {Page{"/g/", "redeemCode/"}, Page{"/l/", "play/"}};
    const AppConfig::Url& urls = AppConfig::Instance().url;
    if (!link.starts_with("https://") && !link.starts_with("http://"))
        return std::string(link);
    for (const Page& page : Pages) {
        const size_t found = link.find(page.path);
        if (found == link.npos)
            continue;
        const std::string host = HostOf(link);
        // The website counts as joined too, so its pages get no server option. `HandleDeepLinkURI`
        // treats a link without that option as one for the current server.
        const bool isJoined = host == HostOf(urls.website) || host == HostOf(ServerContext::Instance().url);
        std::string_view rest = link.substr(found + page.path.size());
        return urls.deepLinkScheme + std::string(page.place) + TakePart(rest) +
               (isJoined ? std::string() : std::string(ServerOption) + Url::ServerAddress(link));
    }
    return std::string(link);
}

std::string DeepLinks::ServerOf(std::string_view link) {
    // Converting first lets this accept web pages too. A link already in the game's scheme comes
    // back unchanged, so `HandleDeepLinkURI` can pass its converted link.
    const std::string plain = ConvertWebLinkToDeepLink(link);
    const size_t found = plain.find(ServerOption);
    return found == plain.npos ? std::string() : Url::ServerAddress(plain.substr(found + ServerOption.size()));
}

void DeepLinks::OnDeepLinkActivated(const std::string& uri) {
    if (uri.empty())
        return;
    Logger::Info(LinkTag, "Deep link activated: " + WithoutGiftCode(uri));
    lastDeepLinkReceived = uri;
    if (User::IsLoggedIn())
        (void)Follow(uri);
}

Task<bool> DeepLinks::Follow(std::string uri) {
    // A local reference, because `this` and `_app` may be gone when the wait ends. Members may
    // only be used after the check below.
    const Ref<SceneTransitioner> game = &_app.Transitioner();
    const Failure failure = co_await HandleDeepLinkURI(uri);
    if (!game) // the player has quit before the response arrived
        co_return false;
    lastDeepLinkReceived.clear();
    if (failure)
        OnDeepLinkFailure(*failure);
    co_return !failure;
}

Task<DeepLinks::Failure> DeepLinks::HandleDeepLinkURI(std::string uri) {
    if (!User::IsLoggedIn()) {
        lastDeepLinkReceived = uri;
        co_return std::nullopt;
    }
    const std::string link = ConvertWebLinkToDeepLink(uri);
    const std::string& scheme = AppConfig::Instance().url.deepLinkScheme;
    if (!link.starts_with(scheme)) {
        Logger::Info(LinkTag, "Invalid Deep Link: " + WithoutGiftCode(link));
        co_return InvalidLink();
    }
    // A view into `link`, which has to stay unchanged while `path` is in use.
    std::string_view path = std::string_view(link).substr(scheme.size());
    const std::string server = ServerOf(link);
    const bool isElsewhere = !server.empty() && HostOf(server) != HostOf(ServerContext::Instance().url);
    std::string place = TakePart(path);
    std::string argument = TakePart(path);
    if (isElsewhere && place == "redeemCode")
        // Doesn't send the gift code to this server, because anyone who knows the code can redeem it.
        co_return OnOtherServer(server);
    if (isElsewhere && place.empty() && Invitation::IsAlone())
        co_return OnOtherServer(server); // the link leads to the news of the other server
    // Follows the link on the current server first, even if it names another address, because a server may have several
    // addresses.
    Failure failure = co_await HandleDeepLinkSubPath(std::move(place), std::move(argument));
    // Only a missing target is put down to the other server; other failures keep their own
    // message.
    if (isElsewhere && failure && failure->IsGone())
        failure = OnOtherServer(server);
    co_return failure;
}

Task<DeepLinks::Failure> DeepLinks::HandleDeepLinkSubPath(std::string place, std::string argument) {
    LevelNavigator& navigator = _app.Navigator();
    if (place == "redeemCode")
        co_return co_await RedeemGiftCode(std::move(argument));
    if (place == "realmLobby")
        co_return (co_await navigator.ResumeRealmLobbyPlay()).failure;
    if (place == "kingdomPlay")
        co_return (co_await navigator.ResumeKingdomPlay()).failure;
    if (place == "communityPlay")
        co_return (co_await navigator.PlayCommunityLevel(ZBPUserAppData::Current().lastCommunityPlayFilter)).failure;
    // Without a builder, a "build" link goes on to the kingdom lobby, as unknown places do.
    if (BuilderNavigator* builder = _app.Builder(); builder && place == "build") {
        if (argument.empty())
            co_return co_await builder->ResumeBuildLevel();
        co_return co_await builder->BuildLocalLevel(std::move(argument));
    }
    if (place == "play")
        co_return argument.empty() ? InvalidLink() : (co_await navigator.PlaySharedLevel(argument)).failure;
    // "warren://admin/StoreManagerScene" opens a screen for administrators, which asks other players to log in.
    if (place == "admin" && argument.ends_with("ManagerScene")) {
        // Staying in the current scene isn't a failure. If the transition doesn't start, the link
        // leads to the kingdom lobby instead.
        const auto leave = co_await _app.Transitioner().AskToLeave();
        if (!leave || _app.Transitioner().TransitionToScene(argument))
            co_return std::nullopt;
    }
    co_return (co_await navigator.PlayKingdomLobby()).failure;
}

Task<DeepLinks::Failure> DeepLinks::RedeemGiftCode(std::string giftCode) {
    if (giftCode.empty())
        co_return InvalidLink();
    ActivityView::Guard busy = _app.DisplayActivityView();
    const auto result = co_await _app.Client<RemoteGiftCodeManager>().Redeem(giftCode, nullptr);
    busy.End();
    // Only success is shown here. A failure goes back to the caller; for a link from outside,
    // `Follow` shows it.
    if (result.success)
        Toast::DisplaySuccess("Store/ITEM_CLAIMED_FORMAT",
                              {"0", InPlayersLanguage(result.success->responseObject.itemDescription)});
    co_return result.failure;
}

Task<bool> DeepLinks::PlaySharedLevel(std::string sharingToken, std::string filter) {
    const auto result = co_await _app.Navigator().PlaySharedLevel(std::move(sharingToken), std::move(filter));
    if (result.failure)
        OnDeepLinkFailure(*result.failure);
    co_return result.success.has_value();
}

void DeepLinks::OnDeepLinkFailure(const RequestFailureInfo& failure) {
    if (!failure.IsGone())
        return Toast::DisplayFailure(failure);
    ModalDisplayer& displayer = _app.Modals().Displayer();
    Modal& modal = displayer.Create("LevelRemovedModal");
    // Without a gameplay scene, no routine is started, and the modal isn't tied to the end of a
    // scene.
    const Ref<GameplayScene> covered = displayer.GetScene().Find<GameplayScene>();
    if (covered)
        displayer.StartRoutine(CloseWithScene(covered, displayer, &modal));
    modal.onActionButtonPressed.AddForever([&displayer] { displayer.DismissModal(); });
    displayer.DisplayModal(modal);
}

} // namespace warren
