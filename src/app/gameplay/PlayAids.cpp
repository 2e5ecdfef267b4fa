/*
 * Decides what a press on the hint, skip or slow time button does, and carries it through payment
 * to its start. Ask sends an unpaid aid to Offer, whose modal leads to Request, and a paid one
 * straight to Request. The answer ends in BeginHint, BeginSlowTime or OnRefused. The routines
 * share _asking, and CanHelp refuses new presses while one runs. A fetched hint is kept to be
 * played again, until its replay fails and ReplaceHint looks for another.
 */
#include "app/gameplay/PlayAids.h"

#include "app/gameplay/ZBPGameplayScene.h"
#include "app/menu/hints/HintsPageContent.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "core/DateTimeExtensions.h"
#include "engine/ComponentCast.h"
#include "engine/RecordJson.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageData.h"

#include <algorithm>
#include <utility>

namespace warren {

// What differs between the two aids, so that the same code serves both. A Kind is recognised by
// its address, so pass it by reference and don't copy it. The routines and the callbacks keep such
// references, which the static objects outlive.
struct PlayAids::Kind {
    std::string_view modal;
    std::string_view event;
    std::string_view noneLeftTerm;
    // Selects the field to read: `inventory.*kind.count` is `hint` for Hint and `slowtime` for
    // SlowTime.
    int32_t Inventory::* count;
    std::string UserLevelData::* usedAt;
};

const PlayAids::Kind PlayAids::Hint{"UseHintModal", "USE_HINT", "Errors/NEED_MORE_HINTS", &Inventory::hint,
                                    &UserLevelData::hintUsedAt};
const PlayAids::Kind PlayAids::SlowTime{"UseSlowTimeModal", "USE_SLOW_TIME", "Errors/NEED_MORE_SLOW_TIME",
                                        &Inventory::slowtime, &UserLevelData::slowTimeUsedAt};

void PlayAids::Help(ZBPGameplayScene& scene) {
    _scene = &scene;
    _hintFailed = scene.Manager().replayModule.onFail.Add([this](const std::string& message) {
        // Failures of other replays don't matter here. Without a fetched hint there is nothing to
        // replace.
        if (_fetchedHint)
            _asking = StartRoutine(ReplaceHint(message));
    });
}

// Whether hints and slow time can be used: during a round, and after a loss, because the level then restarts by itself.
bool PlayAids::CanHelp() const {
    const EndResult result = _scene->Manager().gameState->roundResult.endResult;
    // A running request blocks the aids, so a second press can't start another one beside it.
    return !_asking.IsRunning() && (result == EndResult::None || result == EndResult::Lose);
}

bool PlayAids::IsPaidFor(const Kind& kind) const {
    const std::optional<UserLevelData>& data = _scene->LevelData().userLevelData;
    // An unconfirmed payment counts as paid, so that Ask repeats the request without showing the
    // modal again.
    return _unconfirmedPayments.contains(&kind) || (data && !((*data).*kind.usedAt).empty());
}

void PlayAids::HintButtonPressed() {
    GameplayManager& manager = _scene->Manager();
    // Comes before CanHelp(), so a playing hint can be stopped in any case. A hint that was
    // fetched before starts again without a request.
    if (manager.hintModule.IsActive())
        manager.replayModule.Stop();
    else if (CanHelp() && _fetchedHint)
        BeginHint();
    else if (CanHelp())
        Ask(Hint);
}

void PlayAids::SkipButtonPressed() {
    if (CanHelp())
        _asking = StartRoutine(Offer(Hint, true));
}

void PlayAids::SlowTimeButtonPressed() {
    SlowTimeModule& slowTime = _scene->Manager().slowTimeModule;
    // Slow time begins without a request only if the payment is certain. While it is unconfirmed,
    // IsPaidFor() is true as well, so it is excluded here and Ask sends the request again.
    if (slowTime.IsActive())
        slowTime.QueueEndSlowTime();
    else if (CanHelp() &&
             (slowTime.HasActivated() || (IsPaidFor(SlowTime) && !_unconfirmedPayments.contains(&SlowTime))))
        slowTime.QueueBeginSlowTime();
    else if (CanHelp())
        Ask(SlowTime);
}

void PlayAids::Ask(const Kind& kind) {
    _asking = StartRoutine(IsPaidFor(kind) ? Request(kind) : Offer(kind));
}

Routine PlayAids::Offer(const Kind& kind, bool allowSkip) {
    App& app = AppOf(*this);
    ActivityView::Guard busy = app.DisplayActivityView();
    const auto inventory = co_await app.Client<ZBPRemoteInventoryManager>().GetInventory(this);
    busy.End();
    if (!inventory.success)
        OnRefused(kind, inventory.failure);
    else if (const int32_t count = UserData::Current().inventory.*kind.count; count > 0 || allowSkip)
        DisplayOffer(kind, count, allowSkip);
    else
        DisplayNoneLeft(kind);
}

void PlayAids::DisplayOffer(const Kind& kind, int32_t count, bool allowSkip) {
    ModalDisplayer& modals = _scene->Modals();
    auto& modal = modals.Create(kind.modal);
    modal.HeaderText().SetParam("COUNT", std::to_string(count));
    modal.onActionButtonPressed.AddForever([this, &kind, &modals] {
        UserAppSession::AddButtonPressEvent(kind.event, {{"location", std::string(kind.modal)}});
        // Offer doesn't wait for the modal, so it has long ended when this takes over _asking.
        modals.DismissModal([this, &kind] { _asking = StartRoutine(Request(kind)); });
    });
    if (allowSkip)
        onSkipOffered.Raise(modal);
    modals.DisplayModal(modal);
}

Routine PlayAids::Request(const Kind& kind) {
    App& app = AppOf(*this);
    RemoteInventoryManager& inventory = app.Client<ZBPRemoteInventoryManager>();
    ActivityView::Guard busy = app.DisplayActivityView();
    if (&kind == &Hint) {
        auto response = co_await inventory.UseHint(_scene->LevelId(), this);
        busy.End();
        // A response without a hint in it counts as a refusal too. Then `failure` can be empty,
        // which OnRefused allows for.
        if (!response.success || response.success->responseObject.IsEmpty()) {
            OnRefused(kind, response.failure);
            co_return;
        }
        _fetchedHint = std::move(response.success->responseObject);
        BeginHint();
    } else {
        const auto response = co_await inventory.UseSlowTime(_scene->LevelId(), this);
        busy.End();
        if (response.success)
            BeginSlowTime(response.success->responseObject.slowtimesRemaining);
        else
            OnRefused(kind, response.failure);
    }
}

// Without a response it is unknown whether the player has paid. The next attempt repeats the request without asking
// again, and the backend charges only once.
void PlayAids::OnRefused(const Kind& kind, const std::optional<RequestFailureInfo>& failure) {
    constexpr int NoneLeft = 412;
    if (failure && failure->Says(NoneLeft)) {
        // This answer is definite, so the mark goes. Otherwise the next press would skip the
        // modal.
        _unconfirmedPayments.erase(&kind);
        DisplayNoneLeft(kind);
        return;
    }
    if (failure && !failure->hasRecord)
        _unconfirmedPayments.insert(&kind);
    Toast::DisplayFailure(failure.value_or(RequestFailureInfo()));
}

// Opens the page that sells hints and slow time. The level continues when the menu is closed.
void PlayAids::DisplayNoneLeft(const Kind& kind) {
    _scene->DisplayPulloutMenu(PulloutPageData::Find("hints_page"));
    // The page exists only after the menu has been opened. If it has other content, just the
    // message appears.
    PulloutPageContent* page = _scene->Menu().Page().PageContent();
    if (auto* aids = page ? ComponentCast<HintsPageContent>(*page) : nullptr)
        aids->BeginWith(&kind == &Hint ? ItemClass::Hint : ItemClass::SlowTime);
    Toast::DisplayError(std::string(kind.noneLeftTerm));
}

void PlayAids::BeginHint() {
    std::optional<UserLevelData>& data = _scene->LevelData().userLevelData;
    // Only the first use in a level lowers the count, for example from 3 to 2. Playing the hint
    // again finds the time set and leaves the count alone, and max() keeps it from falling below
    // 0.
    if (data && data->hintUsedAt.empty()) {
        data->hintUsedAt = DateTimeHelper::NowISO8601String();
        Inventory inventory = UserData::Current().inventory;
        inventory.hint = std::max(inventory.hint - 1, 0);
        UserData::UpdateInventory(inventory);
    }
    Replay solution = *_fetchedHint->GetReplay();
    // A replay that doesn't say how it ends takes the result from its record.
    if (!solution.endResult)
        solution.endResult = _fetchedHint->endResult;
    _scene->BeginHint(solution);
}

void PlayAids::BeginSlowTime(int32_t remaining) {
    _unconfirmedPayments.erase(&SlowTime);
    std::optional<UserLevelData>& data = _scene->LevelData().userLevelData;
    if (data && data->slowTimeUsedAt.empty())
        data->slowTimeUsedAt = DateTimeHelper::NowISO8601String();
    Inventory inventory = UserData::Current().inventory;
    // Takes the backend's number instead of subtracting, so a repeated request can't lower the
    // count twice.
    inventory.slowtime = remaining;
    UserData::UpdateInventory(inventory);
    _scene->Manager().slowTimeModule.QueueBeginSlowTime();
}

Routine PlayAids::ReplaceHint(std::string message) {
    App& app = AppOf(*this);
    OrderedMap<JsonText> report;
    report.Append("message").text = ToJson(message);
    report.Append("gameplayTick").text = ToJson(_scene->Manager().Environment().gameplayTick);
    // A copy, which stays valid while the routine waits, whatever happens to _fetchedHint.
    const UserLevelReplay failed = *_fetchedHint;
    ActivityView::Guard busy = app.DisplayActivityView();
    auto response = co_await app.Client<RemoteUserLevelReplayManager>().SubmitFailure(failed, report, this);
    // If the response contains no other hint, the backend has refunded the failed one. So fetches the number of hints
    // again.
    if (response.success && response.success->responseObject.IsEmpty())
        co_await app.Client<ZBPRemoteInventoryManager>().GetInventory(this);
    busy.End();
    // The failed hint goes in either case, so that it can't be started again.
    _fetchedHint.reset();
    if (response.success && !response.success->responseObject.IsEmpty()) {
        _fetchedHint = std::move(response.success->responseObject);
        BeginHint();
    } else {
        // A failed request leads here as well, not just an answer without a hint.
        onHintLost.Raise();
        ClearReplayAndRewardPlayer();
    }
}

// The player has paid for a hint, but no recorded solution works. So the level counts as solved, with all its gold.
void PlayAids::ClearReplayAndRewardPlayer() {
    _scene->BeginAgain();
    // Fetched after BeginAgain(), so that the marks go to the round that has just begun. End()
    // comes last, so that the result already includes the hint and the gold.
    ZBPGameState& state = *_scene->Manager().gameState;
    state.roundResult.hintUsed = true;
    state.MarkAllGoldFound();
    state.End(EndResult::UseHint);
}

} // namespace warren
