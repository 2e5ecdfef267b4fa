#include "server/Quests.h"

#include "core/DateTimeExtensions.h"
#include "server/Content.h"
#include "server/LevelUps.h"
#include "server/Secrets.h"

#include <algorithm>
#include <chrono>

namespace warren::Quests {

namespace {

constexpr int64_t PerDay = 3;

using Day = std::chrono::sys_days;

// Everybody gets the same, and all there are take turns.
void Draw(const Call& call, Day today) {
    const int64_t day = today.time_since_epoch().count();
    if (call.data.Select("SELECT 1 FROM userQuests WHERE user = ? AND day = ?", call.userId, day).Next())
        return;
    call.data.Run("DELETE FROM userQuests WHERE user = ? AND json ->> 'state' <> ?", call.userId,
                  static_cast<int64_t>(UserQuest::State::Completed));

    const auto questById = Content::All<UserQuest>(call.data, ContentKind::Quest);
    const auto count = static_cast<int64_t>(questById.Size());
    for (int64_t i = 0; i < std::min(PerDay, count); ++i) {
        UserQuest quest = (questById.begin() + (day * PerDay + i) % count)->second;
        quest.id = Secrets::NewId();
        if (quest.type == UserQuest::ReachLevel) { // so many above his own
            quest.completedAmount = LevelUps::LevelOf(call);
            quest.requiredAmount += quest.completedAmount;
        }
        call.data.Run("INSERT INTO userQuests (id, user, day, json) VALUES (?, ?, ?, ?)", quest.id, call.userId, day,
                      ToJson(quest));
    }
}

// What is still to do comes as far as the answer for it, and never back.
template<class Amount> void AdvanceEach(const Call& call, Amount amountOf) {
    for (UserQuest& quest : OfPlayer(call).userQuests) {
        const int64_t amount = std::min<int64_t>(amountOf(quest), quest.requiredAmount);
        if (quest.state != UserQuest::State::Active || amount <= quest.completedAmount)
            continue;
        quest.completedAmount = static_cast<int32_t>(amount);
        if (quest.IsComplete())
            quest.state = UserQuest::State::Completed;
        Save(call, quest);
    }
}

} // namespace

GetUserQuestsResponse OfPlayer(const Call& call) {
    const Day today = std::chrono::floor<std::chrono::days>(std::chrono::system_clock::now());
    Draw(call, today);
    GetUserQuestsResponse response;
    Rows rows = call.data.Select("SELECT json FROM userQuests WHERE user = ? ORDER BY number", call.userId);
    while (rows.Next())
        response.userQuests.push_back(FromStored<UserQuest>(rows.Text(0)));
    response.nextQuestAt = DateTimeExtensions::ToISO8601String(today + std::chrono::days(1));
    return response;
}

void Advance(const Call& call, std::string_view type, int32_t amount) {
    AdvanceEach(
        call, [&](const UserQuest& quest) { return quest.type == type ? quest.completedAmount + int64_t(amount) : 0; });
}

void AdvanceCounted(const Call& call, const OrderedMap<int32_t>& amountById, int32_t most) {
    AdvanceEach(call, [&](const UserQuest& quest) -> int64_t {
        const int32_t* amount = quest.IsCountedByLevels() ? amountById.Find(quest.id) : nullptr;
        return amount ? quest.completedAmount + int64_t(std::min(*amount, most)) : 0;
    });
}

void Reach(const Call& call, std::string_view type, int32_t amount) {
    AdvanceEach(call, [&](const UserQuest& quest) { return quest.type == type ? amount : 0; });
}

void Finish(const Call& call, int64_t time) {
    AdvanceEach(call, [&](const UserQuest& quest) {
        return quest.type == UserQuest::FinishTime && time <= quest.requiredAmount ? quest.requiredAmount : 0;
    });
}

void Save(const Call& call, const UserQuest& quest) {
    call.data.Run("UPDATE userQuests SET json = ? WHERE id = ?", ToJson(quest), quest.id);
}

} // namespace warren::Quests
