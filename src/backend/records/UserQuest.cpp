/*
 * Maps quests, their rewards and the calls that list and claim them to named record fields, and
 * tells from a list of quests whether the player has something to claim.
 */
#include "backend/records/UserQuest.h"

#include "engine/Record.h"

#include <algorithm>

namespace warren {

// Level-up info counts by its mere presence, a quest only by its state. Progress isn't looked at:
// a quest with 10 of 10 that is still Active doesn't count, and neither does one that is already
// Claimed.
bool GetUserQuestsResponse::HasRewards() const {
    return levelUpInfo || std::ranges::count(userQuests, UserQuest::State::Completed, &UserQuest::state) > 0;
}

template<> Record<UserQuest::Metadata> Describe() {
    return {
        {"entityName", &UserQuest::Metadata::entityName},
    };
}

// `Reward::Metadata` is an alias of `UserQuestRewardMetadata`, a type separate from
// `UserQuest::Metadata`, so the two specializations don't clash.
template<> Record<UserQuest::Reward::Metadata> Describe() {
    return {
        {"gameMode", &UserQuest::Reward::Metadata::gameMode},
        {"theme", &UserQuest::Reward::Metadata::theme},
    };
}

template<> Record<UserQuest::Reward> Describe() {
    return {
        {"itemClass", &UserQuest::Reward::itemClass},
        {"quantity", &UserQuest::Reward::quantity},
        {"metadata", &UserQuest::Reward::metadata},
    };
}

template<> Record<UserQuest> Describe() {
    return {
        {"id", &UserQuest::id},
        {"type", &UserQuest::type},
        {"completedAmount", &UserQuest::completedAmount},
        {"requiredAmount", &UserQuest::requiredAmount},
        {"completedSteps", &UserQuest::completedSteps},
        {"requiredSteps", &UserQuest::requiredSteps},
        {"state", &UserQuest::state},
        {"reward", &UserQuest::reward},
        {"isRoyal", &UserQuest::isRoyal},
        {"isSample", &UserQuest::isSample},
        {"isPermanent", &UserQuest::isPermanent},
        {"spriteName", &UserQuest::spriteName},
        {"metadata", &UserQuest::metadata},
    };
}

template<> Record<GetUserQuestsResponse> Describe() {
    return {
        {"userQuests", &GetUserQuestsResponse::userQuests},
        {"nextQuestAt", &GetUserQuestsResponse::nextQuestAt},
        {"nextRoyalQuestAt", &GetUserQuestsResponse::nextRoyalQuestAt},
        {"levelUpInfo", &GetUserQuestsResponse::levelUpInfo},
    };
}

template<> Record<ClaimUserQuestRewardRequest> Describe() {
    return {
        {"userQuestId", &ClaimUserQuestRewardRequest::userQuestId},
    };
}

// The response has no fields of its own, so its record is put together from those of its two
// bases. A field added to either base record is thereby part of this one, too.
template<> Record<ClaimUserQuestRewardResponse> Describe() {
    return {
        RecordOf<ClaimItemResponse>(),
        RecordOf<GetUserQuestsResponse>(),
    };
}

} // namespace warren
