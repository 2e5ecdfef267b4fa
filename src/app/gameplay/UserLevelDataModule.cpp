/*
 * Keeps the player's record of one level: Begin fills it, rounds and win choices change it, and
 * only the fields that differ are handed on to be stored or sent. Rounds are kept in UnsentPlays
 * under the record's id, the rating and tip under a key derived from it. Begin has to come first,
 * because without a record the other public methods do nothing and report no error.
 */
#include "app/gameplay/UserLevelDataModule.h"

#include "backend/kingdom/UnsentPlays.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "backend/records/User.h"
#include "core/DateTimeExtensions.h"
#include "core/IntExtensions.h"
#include "engine/RecordJson.h"
#include "play/ZBPGameState.h"
#include "shell/App.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace warren {

namespace {

int32_t ToMilliseconds(float seconds) {
    // Rounds to the nearest millisecond: 12.3456 seconds become 12346, where a plain cast would
    // cut them to 12345.
    return static_cast<int32_t>(std::lrint(seconds * 1000));
}

void SetOnce(std::string& time, bool hasHappened) {
    // A time that is already set stays, so it keeps telling of the first occasion.
    if (time.empty() && hasHappened)
        time = DateTimeHelper::NowISO8601String();
}

// Adds the choices to the record. A tip that was given before stays as it is.
UserLevelData With(UserLevelData data, const WinLevelModal::Choices& choices) {
    data.rating = choices.rating;
    if (const auto& tip = choices.builderTip; tip && !data.builderTip) {
        data.builderTip = static_cast<int32_t>(tip->amount);
        data.builderTipCurrencyType = tip->currencyType;
    }
    return data;
}

} // namespace

void UserLevelDataModule::Begin(const std::string& levelId, const std::optional<UserLevelData>& answered) {
    _levelId = levelId;
    _userId = User::Current().id;
    userLevelData = answered;
    // Without the unsent changes, the next round would be counted on top of the backend's older
    // numbers.
    if (answered)
        userLevelData = AppOf(*this).Client<UnsentPlays>().ApplyTo(*answered);
}

void UserLevelDataModule::OnRoundEnded(const RoundResult& result, const ZBPGameState& state) {
    // The id is the key under which the round is stored, so a record without one can't be kept.
    if (!userLevelData || userLevelData->id.empty())
        return;
    // The old state is needed below to find out which fields this round has changed.
    const UserLevelData before = *userLevelData;
    // The sums are formed in 64 bits, so that they can't overflow before they are brought back to
    // 32.
    userLevelData->plays = IntExtensions::ToInt32(int64_t{before.plays} + 1);
    userLevelData->timePlayed = IntExtensions::ToInt32(int64_t{before.timePlayed} + ToMilliseconds(result.time));
    // A round that ended by a hint goes through the same path as a win. A skip only leaves its
    // mark while the level has never been won, and a later skip replaces the time of an earlier
    // one.
    if (result.endResult == EndResult::Win || result.endResult == EndResult::UseHint)
        AddWin(*userLevelData, result, state);
    else if (result.endResult == EndResult::Skip && userLevelData->wonAt.empty())
        userLevelData->skippedAt = DateTimeHelper::NowISO8601String();

    const std::vector<std::string_view> changes = DifferingFields(before, *userLevelData);
    UnsentPlay play{.userId = _userId, .levelId = _levelId, .data = userLevelData, .changes = {}, .session = {}};
    play.changes.assign(changes.begin(), changes.end());
    AppOf(*this).Client<UnsentPlays>().Keep(userLevelData->id, std::move(play));
}

void UserLevelDataModule::AddWin(UserLevelData& data, const RoundResult& result, const ZBPGameState& state) {
    SetOnce(data.wonAt, true);
    SetOnce(data.hintUsedAt, result.hintUsed);
    SetOnce(data.slowTimeUsedAt, result.slowTimeUsed);
    // Filled at the first win only. OnRoundEnded has already added this round, so the winning one
    // is included: with 4 plays before, playsUntilWin becomes 5.
    if (!data.playsUntilWin) {
        data.playsUntilWin = data.plays;
        data.timePlayedUntilWin = data.timePlayed;
    }
    const int32_t time = ToMilliseconds(result.time);
    // Without a best time the new one is compared with itself and so becomes the best. With 9000
    // stored, a win in 8200 lowers it and one in 9500 changes nothing.
    data.bestTime = std::min(time, data.bestTime.value_or(time));
    // Replaces the mask instead of merging it with the old one. ZBPGameplayScene hands the masks
    // of this record to the play on loading, restarting and beginning a hint.
    data.goldFoundMask = static_cast<int32_t>(state.GoldFoundMask());
    if (state.level->isKingdom)
        data.gemFoundMask = static_cast<int32_t>(state.GemFoundMask());
}

Task<std::optional<BlockingError>> UserLevelDataModule::SubmitUserLevelDataUpdates() {
    if (!userLevelData)
        co_return std::nullopt;
    const auto failure = co_await AppOf(*this).Client<UnsentPlays>().Send(userLevelData->id);
    co_return failure ? std::optional(BlockingError::Of(failure)) : std::nullopt;
}

// Stores the rating and the tip separately from the rounds, so that the rounds count even if the backend refuses the
// tip.
void UserLevelDataModule::KeepWinLevelModalData(const WinLevelModal::Choices& choices) {
    if (!userLevelData)
        return;
    // With() works on a copy and is evaluated before the exchange, so the record gets the choices
    // and `before` keeps the old state for the comparison.
    const UserLevelData before = std::exchange(*userLevelData, With(*userLevelData, choices));
    const std::vector<std::string_view> changes = DifferingFields(before, *userLevelData);
    if (changes.empty())
        return;
    const std::string id = before.id + "-opinion";
    UnsentPlay play{.userId = _userId, .levelId = _levelId, .data = userLevelData, .changes = {}, .session = {}};
    play.changes.assign(changes.begin(), changes.end());
    auto& unsent = AppOf(*this).Client<UnsentPlays>();
    // Stored before it is sent, so that the choices aren't lost if sending fails.
    unsent.Keep(id, std::move(play));
    (void)unsent.Send(id);
}

// Changes the record only after the response. If the player leaves earlier, KeepWinLevelModalData() compares the
// choices with the old record, and stores what has changed.
Task<std::optional<RequestFailureInfo>> UserLevelDataModule::SubmitWinLevelModalData(WinLevelModal::Choices choices) {
    if (!userLevelData)
        co_return std::nullopt;
    const UserLevelData wished = With(*userLevelData, choices);
    const std::vector<std::string_view> changes = DifferingFields(*userLevelData, wished);
    if (changes.empty())
        co_return std::nullopt;

    // The component can be destroyed while the request is under way. This reference then turns
    // empty, and no member may be touched any more.
    const Ref<UserLevelDataModule> self = this;
    const auto result = co_await AppOf(*this).Client<RemoteUserLevelDataManager>().UpdateUserLevelData(
        wished, _userId, changes, nullptr);
    // A refusal is the one failure that a living component reports to its caller, with the record
    // left as it was.
    if (!self || (result.failure && result.failure->IsRefusal()))
        co_return result.failure;
    // Any other failure counts as done for the caller, since the choices are now stored. After a
    // success they are applied to the present record instead of assigning `wished`, which would
    // undo whatever else changed during the wait.
    if (result.failure)
        KeepWinLevelModalData(choices);
    else
        userLevelData = With(*userLevelData, choices);
    co_return std::nullopt;
}

} // namespace warren
