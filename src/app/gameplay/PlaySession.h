#pragma once

#include "backend/RequestFailureInfo.h"
#include "core/Coordinate.h"
#include "engine/Component.h"
#include "engine/Task.h"
#include "level/UserLevelReplay.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

class LevelQuests;
struct Level;

// The rounds that a player plays between entering a level and leaving it. Other players can watch them, and they count
// for quests.
class PlaySession final : public Component {
public:
    bool isEnabled = true;                     // if false, nothing is stored or sent
    std::optional<Coordinate> startCoordinate; // where the rabbit stood after a cutscene; empty without one
    LevelQuests* quests = nullptr;             // a component of the same object; null if the player isn't logged in

    // Starts a session of the current user.
    void Begin();
    // Stores all rounds up to now on disk.
    void Keep(const Level& level, const std::vector<UserLevelReplay>& rounds) const;
    // Sends the stored rounds. Later rounds belong to a new session.
    Task<std::optional<RequestFailureInfo>> Send();

private:
    std::string _id;
    std::string _userId;
};

} // namespace warren
