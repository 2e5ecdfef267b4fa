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

// The help that a player can have in a level, for one of his hints or slow times. It costs once for each level.
class PlayAids final : public Component {
public:
    Event<Modal&> onSkipOffered; // before the modal is shown
    Event<> onHintLost;          // no hint leads to the exit

    // Once the scene has its level.
    void Help(ZBPGameplayScene& scene);

    // Ends the hint that is shown, or asks for one.
    void HintButtonPressed();
    // Offers a hint or a way to skip the level, even if the player has no hints left.
    void SkipButtonPressed();
    // Ends slow time, or asks for it.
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
    std::set<const Kind*> _unanswered; // may have been paid for
    RoutineHandle _asking;
    Subscription _hintFailed;
};

} // namespace warren
