#include "server/Quests.h"

#include "core/DateTimeExtensions.h"
#include "server/CampaignProgress.h"
#include "server/LevelUps.h"
#include "server/Players.h"
#include "server/Published.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <set>

namespace warren::Quests {

namespace {

using Day = std::chrono::sys_days;

// A series of quests that are replaced at the same time: the daily or the royal quests.
struct Series {
    bool isRoyal;
    int64_t count; // number of quests that a player has at the same time
    int64_t most;  // maximum of new quests per period, including those that replace completed ones
    int64_t days;  // length of a period
    int64_t begin; // first day of a period, in days since 1 January 1970

    int64_t Turn(Day day) const { return (day.time_since_epoch().count() - begin) / days; }
    Day BeginOf(int64_t turn) const { return Day(std::chrono::days(begin + turn * days)); }
};

constexpr Series Daily = {.isRoyal = false, .count = 5, .most = 24, .days = 1, .begin = 0};
// `begin` makes each period begin on a Monday, because 1 January 1970 was a Thursday.
constexpr Series Royal = {.isRoyal = true, .count = 2, .most = 2, .days = 7, .begin = 4};

// All quests of the series. Their order is the same for all players, but changes with each period.
std::vector<UserQuest> QuestsOf(const Call& call, const Series& series, int64_t turn) {
    const std::shared_ptr<const OrderedMap<UserQuest>> all = call.published.Quests();
    std::vector<UserQuest> quests;
    for (const auto& [id, quest] : *all) {
        if (quest.isRoyal == series.isRoyal)
            quests.push_back(quest);
    }
    if (!quests.empty())
        std::ranges::rotate(quests, quests.begin() + turn * series.most % std::ssize(quests));
    return quests;
}

// Moves quests to the new period: completed ones, and those that were begun within the last week. Deletes all others.
void CarryOver(const Call& call, const Series& series, int64_t day) {
    constexpr int64_t LongestDays = 7;
    const int64_t isRoyal = series.isRoyal ? 1 : 0;
    const auto active = static_cast<int64_t>(UserQuest::State::Active);
    call.data.Run(
        "DELETE FROM userQuests WHERE user = ? AND ifnull(json ->> 'isRoyal', 0) = ? AND json ->> 'state' <> ? "
        "AND NOT (json ->> 'state' = ? AND isBegun AND drawnOn > ?)",
        call.userId, isRoyal, static_cast<int64_t>(UserQuest::State::Completed), active, day - LongestDays);
    call.data.Run("UPDATE userQuests SET day = ? WHERE user = ? AND ifnull(json ->> 'isRoyal', 0) = ?", day,
                  call.userId, isRoyal);
}

// Makes the quest ask for a number of player levels above the one that the player has now.
void CountFromOwnLevel(const Call& call, UserQuest& quest) {
    quest.completedAmount = LevelUps::LevelOf(call);
    quest.requiredAmount += quest.completedAmount;
    quest.requiredSteps = LevelUps::WinsUntil(call, quest.requiredAmount);
}

// Whether the player is still in the first level pack, where beginners learn to move. There, quests for trees and the
// like are left out.
bool IsInFirstPack(const Call& call) {
    const std::shared_ptr<const Campaign> campaign = call.published.TheCampaign();
    const std::string next = CampaignProgress::NewLevelAfter(call, *campaign, {});
    return !next.empty() && campaign->PackOf(next) == campaign->PackOf(campaign->FirstLevel());
}

// Whether the player has at least `count` levels left to win, in the kingdom or among those of other players.
bool HasLevelsToWin(const Call& call, int32_t count) {
    return call.data
        .Select("SELECT 1 FROM levels WHERE published ->> 'hasHint' AND owner IS NOT ?1 AND NOT EXISTS "
                "(SELECT 1 FROM userLevelData WHERE level = levels.id AND user = ?1 AND json ->> 'wonAt' IS NOT NULL) "
                "LIMIT 1 OFFSET ?2",
                call.userId, count - 1)
        .Next();
}

// The player's unfinished quests, and those that were completed in this period.
struct Drawn {
    std::vector<UserQuest> quests;
    int64_t ofToday = 0; // number of quests that were drawn in this period, not carried over

    int64_t CountUnfinished() const { return std::ranges::count(quests, UserQuest::State::Active, &UserQuest::state); }
};

Drawn DrawnFor(const Call& call, const Series& series, int64_t day) {
    Drawn drawn;
    Rows rows =
        call.data.Select("SELECT json, drawnOn = day FROM userQuests WHERE user = ? AND day = ? AND "
                         "ifnull(json ->> 'isRoyal', 0) = ? AND (drawnOn = day OR json ->> 'state' = ?) "
                         "ORDER BY number",
                         call.userId, day, series.isRoyal ? 1 : 0, static_cast<int64_t>(UserQuest::State::Active));
    while (rows.Next()) {
        drawn.quests.push_back(FromStored<UserQuest>(rows.Text(0)));
        drawn.ofToday += rows.Integer(1);
    }
    return drawn;
}

bool AsksForMore(const UserQuest& quest, const UserQuest& than) {
    return quest.type == UserQuest::FinishTime ? quest.requiredAmount < than.requiredAmount
                                               : quest.requiredAmount > than.requiredAmount;
}

// Whether the player has enough quests of this type for now: an unfinished one, or a completed one while there are
// other quests to do.
bool HasEnoughOfType(const Drawn& drawn, const std::string& type) {
    const auto hasOne = [&](UserQuest::State state) {
        return std::ranges::any_of(drawn.quests,
                                   [&](const UserQuest& his) { return his.type == type && his.state == state; });
    };
    return hasOne(UserQuest::State::Active) ||
           (drawn.CountUnfinished() > 0 && (hasOne(UserQuest::State::Completed) || drawn.quests.back().type == type));
}

// How many quests the player can have at the same time. One type of quest is kept in reserve, to replace the next
// completed quest.
int64_t CountAtOnce(const Series& series, const std::vector<UserQuest>& quests) {
    std::set<std::string_view> types;
    for (const UserQuest& quest : quests)
        types.insert(quest.type);
    return series.most > series.count ? std::clamp<int64_t>(std::ssize(types) - 1, 1, series.count) : series.count;
}

// Whether this quest would be new to the player in this period. If `isToBeHarder`, the quest must also ask for more
// than the player's earlier quests of its type.
bool IsNewTo(const Drawn& drawn, const UserQuest& quest, bool isToBeHarder) {
    return std::ranges::none_of(drawn.quests, [&](const UserQuest& his) {
        const bool isTooLittle = isToBeHarder ? !AsksForMore(quest, his) : his.requiredAmount == quest.requiredAmount;
        return his.type == quest.type && isTooLittle;
    });
}

// Gives the player new quests. Returns how many the player has had in this period.
int64_t Draw(const Call& call, const Series& series, Day today) {
    const int64_t turn = series.Turn(today);
    const int64_t day = series.BeginOf(turn).time_since_epoch().count();
    Drawn drawn = DrawnFor(call, series, day);
    if (drawn.quests.empty()) {
        CarryOver(call, series, day);
        drawn = DrawnFor(call, series, day);
    }
    if (drawn.CountUnfinished() >= series.count || drawn.ofToday >= series.most)
        return drawn.ofToday;
    std::vector<UserQuest> quests = QuestsOf(call, series, turn);
    if (IsInFirstPack(call))
        std::erase_if(quests, [](const UserQuest& quest) { return quest.IsCountedByLevels(); });
    int64_t missing = std::min(CountAtOnce(series, quests) - drawn.CountUnfinished(), series.most - drawn.ofToday);
    for (const bool isToBeHarder : {true, false}) { // prefers harder quests, as long as there are any
        for (const UserQuest& each : quests) {
            if (missing <= 0)
                return drawn.ofToday;
            if (HasEnoughOfType(drawn, each.type))
                continue;
            UserQuest quest = each;
            if (quest.type == UserQuest::ReachLevel)
                CountFromOwnLevel(call, quest);
            if (!IsNewTo(drawn, quest, isToBeHarder) ||
                (quest.type == UserQuest::ReachLevel && !HasLevelsToWin(call, quest.requiredSteps)))
                continue;
            quest.id = Secrets::NewId();
            call.data.Run("INSERT INTO userQuests (id, user, day, drawnOn, json) VALUES (?, ?, ?4, ?4, ?3)", quest.id,
                          call.userId, ToJson(quest), day);
            drawn.quests.push_back(quest);
            ++drawn.ofToday;
            --missing;
        }
    }
    return drawn.ofToday;
}

Day Today() {
    return std::chrono::floor<std::chrono::days>(std::chrono::system_clock::now());
}

std::vector<UserQuest> Own(const Call& call) {
    std::vector<UserQuest> quests;
    Rows rows = call.data.Select("SELECT json FROM userQuests WHERE user = ? ORDER BY number", call.userId);
    while (rows.Next())
        quests.push_back(FromStored<UserQuest>(rows.Text(0)));
    return quests;
}

// The quest's progress after the activity.
int64_t AmountAfter(const Activity& activity, const UserQuest& quest) {
    const int64_t before = quest.completedAmount;
    if (quest.type == UserQuest::PickUpGold)
        return before + activity.gold;
    if (quest.type == UserQuest::PickUpGems)
        return before + activity.gems;
    if (quest.type == UserQuest::ReachTotalDistance)
        return before + activity.hops;
    if (quest.type == UserQuest::ReachMinDistance)
        return activity.hopsInOneRound;
    if (quest.type == UserQuest::ReachLevel)
        return activity.level;
    if (quest.type == UserQuest::FinishTime)
        return activity.timeOfWin > 0 && activity.timeOfWin <= quest.requiredAmount ? quest.requiredAmount : 0;
    const int32_t* counted = quest.IsCountedByLevels() ? activity.amountById.Find(quest.id) : nullptr;
    return counted ? before + std::min(*counted, activity.most) : 0;
}

int32_t StepsOf(const Call& call, const UserQuest& quest) {
    return quest.requiredSteps > 0 ? quest.requiredSteps - LevelUps::WinsUntil(call, quest.requiredAmount) : 0;
}

} // namespace

GetUserQuestsResponse OfPlayer(const Call& call) {
    const auto next = [](const Series& series) {
        return DateTimeExtensions::ToISO8601String(series.BeginOf(series.Turn(Today()) + 1));
    };
    const bool isRoyal = Players::IsRoyal(call, call.userId);
    const int64_t ofToday = Draw(call, Daily, Today());
    if (isRoyal)
        Draw(call, Royal, Today());
    GetUserQuestsResponse response;
    response.userQuests = Own(call);
    if (ofToday == Daily.most) // the player gets no more quests today
        response.nextQuestAt = next(Daily);
    if (isRoyal) {
        response.nextRoyalQuestAt = next(Royal);
        return response;
    }
    if (!Players::CanBecomeRoyal(call))
        return response;
    std::vector<UserQuest> samples = QuestsOf(call, Royal, Royal.Turn(Today()));
    samples.resize(std::min<size_t>(samples.size(), Royal.count));
    for (UserQuest& quest : samples) {
        quest.isSample = true;
        response.userQuests.push_back(std::move(quest));
    }
    return response;
}

// Adds the activity to the quests that aren't completed. Only OfPlayer() replaces completed ones: a win is reported in
// several calls, and the later ones must not count for the new quests.
void Count(const Call& call, const Activity& activity) {
    for (UserQuest& quest : Own(call)) {
        if (quest.state != UserQuest::State::Active)
            continue;
        const int64_t amount = std::min<int64_t>(AmountAfter(activity, quest), quest.requiredAmount);
        const int32_t steps = StepsOf(call, quest);
        if (amount <= quest.completedAmount && steps <= quest.completedSteps)
            continue;
        quest.completedAmount = std::max(quest.completedAmount, static_cast<int32_t>(amount));
        quest.completedSteps = std::max(quest.completedSteps, steps);
        if (quest.IsComplete())
            quest.state = UserQuest::State::Completed;
        Save(call, quest);
    }
}

void Save(const Call& call, const UserQuest& quest) {
    call.data.Run("UPDATE userQuests SET json = ?, isBegun = 1 WHERE id = ?", ToJson(quest), quest.id);
}

} // namespace warren::Quests
