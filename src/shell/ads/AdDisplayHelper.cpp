/*
 * Takes a rewarded video from the backend's go-ahead to the reward. WatchAd first creates an
 * impression on the backend, passes the provider named there to Show, and completes the same
 * impression only when the video was neither cancelled nor failed. That last call returns the
 * rewards. Show can be used alone, and each way of ending leaves an event in UserAppSession.
 */
#include "shell/ads/AdDisplayHelper.h"

#include "backend/ads/MediatedAdProvider.h"
#include "backend/ads/RemoteAdImpressionManager.h"
#include "backend/records/UserAppSession.h"
#include "shell/App.h"

#include <utility>

namespace warren {

Task<RequestResult<InventoryRewards>> AdDisplayHelper::WatchAd(App& app, MediatedAdProvider& provider,
                                                               std::string productId, std::string location) {
    // The guard lives in the coroutine's frame, so it lasts through both backend calls and the
    // video, whichever return is taken.
    const ActivityView::Guard busy = app.DisplayActivityView();
    RemoteAdImpressionManager& impressions = app.Client<RemoteAdImpressionManager>();
    const auto created = co_await impressions.CreateAdImpression(
        {.productId = std::move(productId), .format = AdImpression::Format::RewardedVideo}, nullptr);
    if (!created.success)
        co_return RequestResult<InventoryRewards>{.failure = created.failure};

    AdImpression impression = created.success->responseObject;
    const ShownAd shown = co_await Show(provider, impression.provider, location);
    const UserAppSession::EventData data = {{"provider", shown.providerId}, {"location", location}};
    if (shown.result == ShowResult::Canceled) {
        UserAppSession::AddViewEvent("SHOW_VIDEO_AD_CANCELED", data);
        co_return RequestResult<InventoryRewards>();
    }
    if (shown.result == ShowResult::Failed) {
        UserAppSession::AddErrorEvent("SHOW_VIDEO_AD", data);
        co_return RequestResult<InventoryRewards>{.failure = RequestFailureInfo(shown.error)};
    }
    UserAppSession::AddViewEvent("SHOW_VIDEO_AD_SUCCESS", data);
    // The provider that showed the video is taken from the result, so the completed impression
    // names it even if another one was requested.
    impression.provider = shown.providerId;
    co_return co_await impressions.CompleteAdImpression(impression);
}

Task<ShownAd> AdDisplayHelper::Show(MediatedAdProvider& provider, std::string requestedId, std::string location) {
    UserAppSession::AddViewEvent("SHOW_AD_ATTEMPT", {{"provider", requestedId}, {"location", std::move(location)}});
    // Waits for the end of the advertisement, and only then starts loading the next, without
    // making the caller wait for that.
    ShownAd shown = co_await provider.LoadIfNeededAndShowAd(std::move(requestedId));
    (void)provider.LoadAds();
    co_return shown;
}

} // namespace warren
