#pragma once

#include "app/lobbies/LobbyScene.h"

#include <string>
#include <string_view>

namespace warren {

class PackCard;

// The lobby of a realm, with the portals to its packs and the rewards for those that are complete.
class RealmLobbyScene final : public LobbyScene {
public:
    static std::string GetLevelPackRewardTileObjectId(std::string_view packId) {
        return "reward." + std::string(packId);
    }

    const std::string& RealmId() const { return _realmId; }

    void OnCreate() override;
    void Update() override;

private:
    void ProcessPortals() override;
    void OnEnvironmentSpawnComplete() override;
    void OnRoundStart() override;
    void OnItemPickedUp(const LevelEntity& item) override;
    void OnTap(Vector2 pixel) override;
    void OnPulloutMenuDismissed() override;
    void ProcessLevelPack(const std::string& packId);
    void DisplayRewardFoundModal(const std::string& packId);
    Routine OfferWayOn();
    Routine PlayLevel(std::string levelId);

    std::string _realmId;
    Ref<PackCard> _nextPack;
    std::string _nextLevel; // as long as that card is there
    RoutineHandle _offering;
};

} // namespace warren
