/*
 * Lets the player skip a level by watching a video, through a button in the modal that offers a
 * hint. A press first closes the modal, then plays the video, and only a successful one ends the
 * round as skipped.
 */
#include "app/gameplay/SkipForAd.h"

#include "app/gameplay/ZBPGameplayScene.h"
#include "backend/records/AdImpression.h"
#include "backend/records/UserAppSession.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/ads/AdDisplayHelper.h"
#include "shell/ads/AdProviders.h"
#include "ui/Button.h"
#include "ui/Child.h"

namespace warren {

namespace {

constexpr auto Location = "UseHintModal";

// Shows a video, then skips the level. Runs as a routine of the scene, so it ends with the scene.
Routine WatchAdForSkip(ZBPGameplayScene& scene) {
    App& app = AppOf(scene);
    const auto result = co_await AdDisplayHelper::WatchAd(app, app.Ads().kingdomLevelSkipVideoProvider,
                                                          CreateAdImpressionRequest::KingdomLevelSkip, Location);
    // A result with neither success nor failure changes nothing, and the round goes on.
    if (result.success)
        scene.Play().EndRound(EndResult::Skip);
    else if (result.failure)
        Toast::DisplayFailure(*result.failure);
}

} // namespace

void SkipForAd::Offer(Modal& hintOffer, ZBPGameplayScene& scene) {
    // Checked once, when the modal is prepared. The template's button stays as it is if there is
    // no video.
    if (!AppOf(scene).Ads().kingdomLevelSkipVideoProvider.HasAdReady())
        return;
    Button& skip = Child<Button>(hintOffer, "skip");
    skip.Owner().SetActive(true);
    skip.onClick.AddForever([&scene] {
        UserAppSession::AddButtonPressEvent("WATCH_AD_TO_SKIP", {{"location", Location}});
        scene.Modals().DismissModal([&scene] { scene.StartRoutine(WatchAdForSkip(scene)); });
    });
}

} // namespace warren
