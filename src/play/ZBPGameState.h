#pragma once

#include "engine/Event.h"
#include "level/GameState.h"

#include <cstdint>
#include <set>
#include <string>
#include <string_view>

namespace warren {

// Adds to the game state what a player keeps after a round: gold and gems. They are stored by their index in the lists
// of the level definition.
class ZBPGameState final : public GameState {
public:
    static constexpr int GoldCount = 3;

    Event<> onGoldFound;

    std::set<int> goldIndexesFound; // in this and all earlier rounds
    std::set<int> goldIndexesFoundThisRound;
    std::set<int> gemIndexesFound; // in this and all earlier rounds
    std::string rewardIdFound;

    // The masks contain what the player has found in earlier rounds. Gems that were found are removed from the level.
    ZBPGameState(std::shared_ptr<Level> playedLevel, std::shared_ptr<LevelDefinition> definition, std::string sessionId,
                 uint32_t goldFoundMask = 0, uint32_t gemFoundMask = 0);

    // Enemies stop once the player has won.
    bool ShouldUseAI() const override;
    void OnItemFound(const TileObject& item) override;
    bool HasFoundGoldId(std::string_view id) const override;

    void MarkAllGoldFound();
    bool HasFoundAllGoldThisRound() const { return goldIndexesFoundThisRound.size() == GoldCount; }
    uint32_t GoldFoundMask() const;
    uint32_t GemFoundMask() const;

    std::string ToString() const;

private:
    void MarkGoldIdFound(std::string_view id);
    void MarkGemIdFound(std::string_view id);
    void RemoveFoundGemTileObjects();
};

} // namespace warren
