#pragma once

#include "backend/records/Encounter.h"
#include "backend/records/UserQuest.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/Task.h"

#include <optional>
#include <string>

namespace warren {

class PackCard;

// What a win brings beside its gold: the player gets the rewards of quests that are done, and of a higher level of his
// own, without asking for them, and sees them on the card. While there are none he sees to which quest the level has
// brought him nearest. Stands beside the `LevelQuests`.
class WinRewards final : public Component {
public:
    // Until he has read it. What the backend is slow to give waits among the quests.
    Routine Take(PackCard& card);

    // Whom he meets on his way to the next level, if a quest has brought him a visit.
    Task<std::optional<Encounter>> ReceiveVisitor();

private:
    Task<bool> Claim(LevelUpInfo levelUp);
    Task<bool> Claim(UserQuest quest);

    std::string _visit; // the quest
};

} // namespace warren
