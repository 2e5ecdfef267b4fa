/*
 * Imitates an advertising network with a sign on the canvas. LoadAd only sets a flag, and ShowAd
 * clears it, so each showing needs a new load. The timer and the close button both end in one
 * function, which removes the sign and completes the task.
 */
#include "shell/ads/TestAdProvider.h"

#include "core/BehaviourExtensions.h"
#include "engine/Scene.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"

namespace warren {

Task<bool> TestAdProvider::LoadAd() {
    _isLoaded = true;
    co_return true;
}

Task<ShownAd> TestAdProvider::ShowAd() {
    constexpr Seconds Duration = 5;
    _isLoaded = false;
    auto& sign = *_canvas.Make("test_ad").GetComponent<Element>();
    TaskSource<ShownAd> shown;
    // Captures are const here, so Complete is called on a copy of the task source.
    const auto end = [&sign, shown, id = std::string(ProviderId())](ShowResult result) {
        sign.GetScene().Destroy(sign.Owner());
        TaskSource(shown).Complete({id, result, result == ShowResult::Canceled ? "Ad was skipped" : ""});
    };
    BehaviourExtensions::InSeconds(sign, Duration, [end] { end(ShowResult::Success); });
    Child<Button>(sign, "close").onClick.AddForever([end] { end(ShowResult::Canceled); });
    return shown.GetTask();
}

} // namespace warren
