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

// A task that gives the player a reward.
struct UserQuest {
    // Completed means that the reward can be claimed.
    enum class State : int32_t { Active = 1, Abandoned, Completed, Claimed };

    // Quest types that are counted by the level while it is played.
    static constexpr std::string_view CollideWithItems = "COLLIDE_WITH_ITEMS";
    static constexpr std::string_view SlideIce = "SLIDE_ICE";
    // Quest types that are counted by the server.
    static constexpr std::string_view PickUpGold = "PICKUP_GOLD";
    static constexpr std::string_view PickUpGems = "PICKUP_GEMS";
    static constexpr std::string_view ReachTotalDistance = "REACH_TOTAL_DISTANCE";
    static constexpr std::string_view ReachMinDistance = "REACH_MIN_DISTANCE"; // within a single round
    static constexpr std::string_view ReachLevel = "REACH_LEVEL";
    static constexpr std::string_view FinishTime = "FINISH_TIME";

    struct Metadata {
        std::string entityName; // the kind of object that CollideWithItems counts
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
    int32_t requiredAmount = 0; // in milliseconds if the type is FinishTime
    int32_t completedSteps = 0; // for ReachLevel, the levels won since the player got the quest; otherwise 0
    int32_t requiredSteps = 0;
    State state = State::Active;
    Reward reward;
    bool isRoyal = false;
    bool isSample = false; // a royal quest that other players only see as an example
    bool isPermanent = false;
    std::string spriteName; // the name of the icon
    std::optional<Metadata> metadata;

    bool IsComplete() const { return completedAmount >= requiredAmount; }
    bool IsCountedByLevels() const { return type == CollideWithItems || type == SlideIce; }

    // Compares the quests, but not their progress.
    friend bool operator==(const UserQuest& a, const UserQuest& b) { return a.id == b.id; }
};

struct GetUserQuestsResponse {
    std::vector<UserQuest> userQuests;
    std::string nextQuestAt; // ISO 8601, like nextRoyalQuestAt; empty if there will be none
    std::string nextRoyalQuestAt;
    std::optional<LevelUpInfo> levelUpInfo; // set if its reward can be claimed

    // Whether any reward can be claimed.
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
