#include "app/modals/OutOfPlays.h"

#include "backend/ads/RemoteAdImpressionManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/UserAppSession.h"
#include "engine/PerGame.h"
#include "shell/App.h"
#include "shell/ads/AdDisplayHelper.h"
#include "shell/ads/AdProviders.h"

namespace warren::OutOfPlays {

namespace {

constexpr std::string_view Location = "OutOfPlaysModal";

// The record of the ad that is being shown. Empty if there is none.
PerGame<std::optional<AdImpression>> shownImpression;

// Shows an ad, and returns whether it counts as payment. An ad that the player leaves early counts, too.
Task<bool> WatchAd(App& app) {
    MediatedAdProvider& provider = app.Ads().interstitialProvider;
    RemoteAdImpressionManager& impressions = app.Client<RemoteAdImpressionManager>();
    // If the previous ad was never reported as finished, reports it now and shows no new ad.
    if (!provider.displayedAdProviderId.empty() && *shownImpression) {
        provider.displayedAdProviderId.clear();
        UserAppSession::AddViewEvent("SHOW_AD_SUCCESS_FORCE_COMPLETE");
        const AdImpression unfinished = *std::exchange(*shownImpression, std::nullopt);
        co_return (co_await impressions.CompleteAdImpression(unfinished)).success.has_value();
    }
    if (!provider.HasAdReady())
        co_return false;
    const auto created = co_await impressions.CreateAdImpression({.productId = RedeemRequest::LevelPlays}, nullptr);
    if (!created.success)
        co_return false;

    AdImpression impression = created.success->responseObject;
    *shownImpression = impression;
    const ShownAd shown = co_await AdDisplayHelper::Show(provider, impression.provider, std::string(Location));
    shownImpression->reset();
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

Task<std::optional<RequestFailureInfo>> BeginAdFlow(App& app) {
    if (co_await WatchAd(app))
        co_return std::nullopt;
    co_return (co_await app.Client<ZBPRemoteInventoryManager>().RedeemLevelPlaysReward(nullptr)).failure;
}

} // namespace warren::OutOfPlays
