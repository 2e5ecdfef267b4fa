#pragma once

#include "backend/records/InventoryCalls.h"
#include "backend/records/LevelUpInfo.h"
#include "engine/RecordFwd.h"
#include "level/Theme.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

struct UserQuestRewardMetadata {
    std::string gameMode; // "dailyChallenge" or "trophyRace"
    Theme theme = Theme::Universal;
};

// Something to reach, for a reward.
struct UserQuest {
    enum class State : int32_t { Active = 1, Abandoned, Completed, Claimed }; // Completed: the reward still waits

    // What the level counts while it is played.
    static constexpr std::string_view CollideWithItems = "COLLIDE_WITH_ITEMS";
    static constexpr std::string_view SlideIce = "SLIDE_ICE";
    // What the server counts by itself.
    static constexpr std::string_view PickUpGold = "PICKUP_GOLD";
    static constexpr std::string_view PickUpGems = "PICKUP_GEMS";
    static constexpr std::string_view ReachTotalDistance = "REACH_TOTAL_DISTANCE";
    static constexpr std::string_view ReachMinDistance = "REACH_MIN_DISTANCE"; // in one round
    static constexpr std::string_view ReachLevel = "REACH_LEVEL";
    static constexpr std::string_view FinishTime = "FINISH_TIME";

    struct Metadata {
        std::string entityName; // what CollideWithItems counts
    };

    struct Reward {
        using Metadata = UserQuestRewardMetadata;

        std::string itemClass;
        int32_t quantity = 0;
        std::optional<Metadata> metadata;
    };

    std::string id;
    std::string type;
    int32_t completedAmount = 0;
    int32_t requiredAmount = 0; // for FinishTime in thousandths of a second
    int32_t completedSteps = 0; // wins on the way to ReachLevel; others have no smaller steps
    int32_t requiredSteps = 0;
    State state = State::Active;
    Reward reward;
    bool isRoyal = false;
    bool isSample = false; // an example, not the player's own
    bool isPermanent = false;
    std::string spriteName; // the server's choice of an icon
    std::optional<Metadata> metadata;

    bool IsComplete() const { return completedAmount >= requiredAmount; }
    bool IsCountedByLevels() const { return type == CollideWithItems || type == SlideIce; }

    // Whether it is the same quest, however far it has come.
    friend bool operator==(const UserQuest& a, const UserQuest& b) { return a.id == b.id; }
};

struct GetUserQuestsResponse {
    std::vector<UserQuest> userQuests;
    std::string nextQuestAt; // ISO 8601, like the next; empty when none will come
    std::string nextRoyalQuestAt;
    std::optional<LevelUpInfo> levelUpInfo; // whose present waits

    // Whether something can be claimed.
    bool HasRewards() const;
};

struct ClaimUserQuestRewardRequest {
    std::string userQuestId;
};

struct ClaimUserQuestRewardResponse : ClaimItemResponse, GetUserQuestsResponse {};

template<> Record<UserQuest::Metadata> Describe();
template<> Record<UserQuest::Reward::Metadata> Describe();
template<> Record<UserQuest::Reward> Describe();
template<> Record<UserQuest> Describe();
template<> Record<GetUserQuestsResponse> Describe();
template<> Record<ClaimUserQuestRewardRequest> Describe();
template<> Record<ClaimUserQuestRewardResponse> Describe();

} // namespace warren
