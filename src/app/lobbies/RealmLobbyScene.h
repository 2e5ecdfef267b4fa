#pragma once

#include "app/lobbies/LobbyScene.h"

#include <string>
#include <string_view>

namespace warren {

// The lobby of a realm, with the portals to its packs and the rewards for those that are complete.
class RealmLobbyScene final : public LobbyScene {
public:
    static std::string GetLevelPackRewardTileObjectId(std::string_view packId) {
        return "reward." + std::string(packId);
    }

    const std::string& RealmId() const { return _realmId; }

    void OnCreate() override;

private:
    void ProcessPortals() override;
    void OnItemPickedUp(const LevelEntity& item) override;
    void OnPulloutMenuDismissed() override;
    void ProcessLevelPack(const std::string& packId);
    void DisplayRewardFoundModal(const std::string& packId);

    std::string _realmId;
};

} // namespace warren
