#pragma once

#include "backend/records/UserQuest.h"
#include "engine/Component.h"
#include "engine/OrderedMap.h"
#include "simulation/entities/items/QuestProgress.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace warren {

class GameplayManager;

// Marks the objects of a level that count for the player's quests, and counts them.
class LevelQuests final : public Component {
public:
    // Call this after the scene has loaded its level. Objects are marked once the backend has sent the quests, and
    // don't count before.
    void Watch(GameplayManager& manager);

    // What the player has done in this level for each quest, by the quest's id, since BeginAnew() was last called.
    OrderedMap<int32_t> AmountById() const;
    void BeginAnew();

private:
    struct Counted {
        UserQuest quest; // with the progress that the backend knows
        std::shared_ptr<QuestProgress> progress;
    };

    Routine Ask();
    void MarkTargets() const;

    GameplayManager* _manager = nullptr;
    std::vector<Counted> _quests;
};

} // namespace warren
