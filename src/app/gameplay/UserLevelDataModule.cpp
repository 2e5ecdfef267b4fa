#include "app/gameplay/UserLevelDataModule.h"

#include "backend/kingdom/UnsentPlays.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "backend/records/User.h"
#include "core/DateTimeExtensions.h"
#include "engine/RecordJson.h"
#include "play/ZBPGameState.h"
#include "shell/App.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

int32_t ToMilliseconds(float seconds) {
    return static_cast<int32_t>(std::lrint(seconds * 1000));
}

void SetOnce(std::string& time, bool hasHappened) {
    if (time.empty() && hasHappened)
        time = DateTimeHelper::NowISO8601String();
}

} // namespace

void UserLevelDataModule::Begin(const std::string& levelId, const std::optional<UserLevelData>& answered) {
    _levelId = levelId;
    _userId = User::Current().id;
    userLevelData = answered;
    if (answered)
        userLevelData = AppOf(*this).Client<UnsentPlays>().LayOver(*answered);
}

void UserLevelDataModule::OnRoundEnded(const RoundResult& result, const ZBPGameState& state) {
    if (!userLevelData || userLevelData->id.empty())
        return;
    const UserLevelData before = *userLevelData;
    userLevelData->plays += 1;
    userLevelData->timePlayed += ToMilliseconds(result.time);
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
    if (!data.playsUntilWin) {
        data.playsUntilWin = data.plays;
        data.timePlayedUntilWin = data.timePlayed;
    }
    const int32_t time = ToMilliseconds(result.time);
    data.bestTime = std::min(time, data.bestTime.value_or(time));
    data.goldFoundMask = static_cast<int32_t>(state.GoldFoundMask());
    if (state.level->isKingdom)
        data.gemFoundMask = static_cast<int32_t>(state.GemFoundMask());
}

Task<std::optional<Trouble>> UserLevelDataModule::SubmitUserLevelDataUpdates() {
    if (!userLevelData)
        co_return std::nullopt;
    const auto failure = co_await AppOf(*this).Client<UnsentPlays>().Send(userLevelData->id);
    co_return failure ? std::optional(Trouble::Of(failure)) : std::nullopt;
}

std::vector<std::string_view> UserLevelDataModule::TakeOver(const WinLevelModal::Choices& choices) {
    const UserLevelData before = *userLevelData;
    userLevelData->rating = choices.rating;
    if (const auto& tip = choices.builderTip; tip && !before.builderTip) {
        userLevelData->builderTip = static_cast<int32_t>(tip->amount);
        userLevelData->builderTipCurrencyType = tip->currencyType;
    }
    return DifferingFields(before, *userLevelData);
}

// Apart from the rounds, which count even where a tip is refused.
void UserLevelDataModule::SendLater(const std::vector<std::string_view>& opinion) const {
    const std::string id = userLevelData->id + "-opinion";
    UnsentPlay play{.userId = _userId, .levelId = _levelId, .data = userLevelData, .changes = {}, .session = {}};
    play.changes.assign(opinion.begin(), opinion.end());
    auto& unsent = AppOf(*this).Client<UnsentPlays>();
    unsent.Keep(id, std::move(play));
    (void)unsent.Send(id);
}

void UserLevelDataModule::KeepWinLevelModalData(const WinLevelModal::Choices& choices) {
    if (!userLevelData)
        return;
    if (const std::vector<std::string_view> changes = TakeOver(choices); !changes.empty())
        SendLater(changes);
}

Task<std::optional<RequestFailureInfo>> UserLevelDataModule::SubmitWinLevelModalData(WinLevelModal::Choices choices) {
    if (!userLevelData)
        co_return std::nullopt;
    const UserLevelData before = *userLevelData;
    const std::vector<std::string_view> changes = TakeOver(choices);
    if (changes.empty())
        co_return std::nullopt;

    const Ref<UserLevelDataModule> self = this;
    const auto result = co_await AppOf(*this).Client<RemoteUserLevelDataManager>().UpdateUserLevelData(
        *userLevelData, _userId, changes, nullptr);
    if (!result.failure || !self)
        co_return result.failure;
    if (!result.failure->IsRefusal()) {
        SendLater(changes);
        co_return std::nullopt;
    }
    userLevelData = before;
    co_return result.failure;
}

} // namespace warren
