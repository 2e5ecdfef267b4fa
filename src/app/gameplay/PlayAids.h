#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "level/UserLevelReplay.h"

#include <optional>
#include <set>
#include <string_view>

namespace warren {

class Modal;
class ZBPGameplayScene;

// Hints and slow time. Each costs the player one item per level, however often it is used there.
class PlayAids final : public Component {
public:
    Event<Modal&> onSkipOffered; // raised before the modal is shown, so that a skip button can be added
    Event<> onHintLost;          // raised when the level has no working hint left

    // Call this after the scene has loaded its level.
    void Help(ZBPGameplayScene& scene);

    // Stops the hint that is playing. If there is none, starts one, but first asks a player who hasn't paid for it yet.
    void HintButtonPressed();
    // Offers a hint or a way to skip the level, even if the player has no hints left.
    void SkipButtonPressed();
    // Ends slow time. If it isn't active, starts it, but first asks a player who hasn't paid for it yet.
    void SlowTimeButtonPressed();

    void OnDestroy() override { _hintFailed.End(); }

private:
    struct Kind;
    static const Kind Hint;
    static const Kind SlowTime;

    bool CanHelp() const;
    bool IsPaidFor(const Kind& kind) const;
    void Ask(const Kind& kind);
    Routine Offer(const Kind& kind, bool allowSkip = false);
    void DisplayOffer(const Kind& kind, int32_t count, bool allowSkip);
    Routine Request(const Kind& kind);
    void OnRefused(const Kind& kind, const std::optional<RequestFailureInfo>& failure);
    void DisplayNoneLeft(const Kind& kind);

    void BeginHint();
    void BeginSlowTime(int32_t remaining);
    Routine ReplaceHint(std::string message);
    void ClearReplayAndRewardPlayer();

    ZBPGameplayScene* _scene = nullptr;
    std::optional<UserLevelReplay> _fetchedHint;
    std::set<const Kind*> _unconfirmedPayments; // requests without a response, which may have been charged
    RoutineHandle _asking;
    Subscription _hintFailed;
};

} // namespace warren
