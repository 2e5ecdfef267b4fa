#pragma once

#include "backend/records/Encounter.h"
#include "backend/records/UserQuest.h"
#include "engine/Component.h"

#include <optional>
#include <utility>

namespace warren {

// A quest whose reward, an encounter, is already known to the scene. The quests modal lists it with the others, and
// claims it without a request to the backend.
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
