#include "app/modals/OutOfPlays.h"

#include "backend/ads/RemoteAdImpressionManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/UserAppSession.h"
#include "shell/App.h"
#include "shell/ads/AdDisplayHelper.h"
#include "shell/ads/AdProviders.h"

namespace warren::OutOfPlays {

namespace {

constexpr std::string_view Location = "OutOfPlaysModal";

// Whether the player has paid with an advertisement. Leaving it early is good enough.
Task<bool> WatchAd(App& app) {
    if (!app.Ads().interstitial.HasAdReady())
        co_return false;
    RemoteAdImpressionManager& impressions = app.Client<RemoteAdImpressionManager>();
    const auto created = co_await impressions.CreateAdImpression({.productId = RedeemRequest::LevelPlays}, nullptr);
    if (!created.success)
        co_return false;

    AdImpression impression = created.success->responseObject;
    const ShownAd shown =
        co_await AdDisplayHelper::Show(app.Ads().interstitial, impression.provider, std::string(Location));
    if (shown.result == ShowResult::Failed) {
        UserAppSession::AddErrorEvent("UNFILLED_AD",
                                      {{"provider", shown.providerId}, {"location", std::string(Location)}});
        co_return false;
    }
    UserAppSession::AddViewEvent("SHOW_AD_SUCCESS");
    impression.provider = shown.providerId;
    co_return (co_await impressions.CompleteAdImpression(impression)).success.has_value();
}

} // namespace

Task<std::optional<RequestFailureInfo>> GetPlays(App& app) {
    if (co_await WatchAd(app))
        co_return std::nullopt;
    co_return (co_await app.Client<ZBPRemoteInventoryManager>().RedeemLevelPlaysReward(nullptr)).failure;
}

} // namespace warren::OutOfPlays
