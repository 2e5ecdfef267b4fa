#pragma once

#include "admin/toolkit/AdminManagerScene.h"
#include "backend/records/Kingdom.h"

#include <functional>
#include <string>

namespace warren {

// The kingdom from the whole to the single level: realms, their packs, the levels in those. Each is prepared as a
// draft, and players get what was published.
class KingdomManagerScene final : public AdminManagerScene {
    void OnAdminLoginComplete() override;

    void ShowRealms();
    void ShowPacks(const std::string& realmId);
    void ShowLevels(const std::string& packId);

    // What is in a container, in its order. `open` leads to one of its items.
    template<class Container, class Item, class Client>
    void ShowContainer(Client& client, const std::string& id, std::vector<Item> Container::* items,
                       std::function<void(const Item&)> open, std::function<void(const Container&)> addActions);
    template<class Container, class Client> void EditContainer(Client& client, const Container& container);

    void EditLevel(const Level& level);
    void BuildLobby(const std::string& levelId);
};

} // namespace warren
