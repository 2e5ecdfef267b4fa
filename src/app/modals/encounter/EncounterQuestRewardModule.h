#pragma once

#include "backend/records/Encounter.h"
#include "backend/records/UserQuest.h"
#include "engine/Component.h"

#include <optional>
#include <utility>

namespace warren {

// Holds a quest whose reward is a visit to a market. The quests modal lists it with the others. The scene already knows
// the market, so the reward is claimed without a request to the backend.
class EncounterQuestRewardModule final : public Component {
public:
    std::optional<UserQuest> userQuest;
    std::optional<Encounter> encounter;

    void Configure(UserQuest quest, Encounter reward) {
        userQuest = std::move(quest);
        encounter = std::move(reward);
    }
};

} // namespace warren
