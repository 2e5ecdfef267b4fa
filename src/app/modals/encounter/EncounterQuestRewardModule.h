#pragma once

#include "backend/records/Encounter.h"
#include "backend/records/UserQuest.h"
#include "engine/Component.h"

#include <optional>
#include <utility>

namespace warren {

// A quest of the scene whose reward is an encounter that the scene already has. The quests modal lists it among the
// others, and claims it without the backend.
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
