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
        userLevelData = App::Instance()->Client<UnsentPlays>().LayOver(*answered);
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
    App::Instance()->Client<UnsentPlays>().Keep(userLevelData->id, std::move(play));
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
    const auto failure = co_await App::Instance()->Client<UnsentPlays>().Send(userLevelData->id);
    co_return failure ? std::optional(Trouble::Of(failure)) : std::nullopt;
}

// Without the disk in between: what is refused must not be sent again and again.
Task<std::optional<RequestFailureInfo>> UserLevelDataModule::SubmitWinLevelModalData(WinLevelModal::Choices choices) {
    if (!userLevelData)
        co_return std::nullopt;
    const UserLevelData before = std::exchange(_unheard, std::nullopt).value_or(*userLevelData);
    userLevelData->rating = choices.rating;
    if (const auto& tip = choices.builderTip; tip && !userLevelData->builderTip) {
        userLevelData->builderTip = static_cast<int32_t>(tip->amount);
        userLevelData->builderTipCurrencyType = tip->currencyType;
    }
    const std::vector<std::string_view> changes = DifferingFields(before, *userLevelData);
    if (changes.empty())
        co_return std::nullopt;

    const Ref<UserLevelDataModule> self = this;
    const auto result = co_await App::Instance()->Client<RemoteUserLevelDataManager>().UpdateUserLevelData(
        *userLevelData, _userId, changes, nullptr);
    if (result.failure && self) {
        if (result.failure->IsRefusal())
            self->userLevelData = before;
        else
            self->_unheard = before; // the tip may have been paid, so it stays as it is
    }
    co_return result.failure;
}

} // namespace warren
