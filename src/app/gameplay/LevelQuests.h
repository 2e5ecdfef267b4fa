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

// Some quests are about what stands in levels. Whatever counts for one is marked there until it has counted.
class LevelQuests final : public Component {
public:
    // Once it has its level. Nothing is marked before the backend has told the quests; what isn't marked never counts.
    void Watch(GameplayManager& manager);

    // What the player has done here for each quest, since it was told last.
    OrderedMap<int32_t> AmountById() const;
    void BeginAnew();

private:
    struct Counted {
        UserQuest quest; // as the backend told it
        std::shared_ptr<QuestProgress> progress;
    };

    Routine Ask();
    void MarkTargets() const;

    GameplayManager* _manager = nullptr;
    std::vector<Counted> _quests;
};

} // namespace warren
