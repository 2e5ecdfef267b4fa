#pragma once

#include "admin/managers/KingdomManagerContext.h"
#include "admin/toolkit/AdminManagerScene.h"
#include "backend/records/Kingdom.h"

#include <functional>
#include <optional>
#include <string>

namespace warren {

// The kingdom from the whole to the single level: realms, their packs, the levels in those. Each is prepared as a
// draft, and players get what was published.
//
// The kingdom comes as a whole, and again after each change; the pages only show their part of it.
class KingdomManagerScene final : public AdminManagerScene {
    void OnAdminLoginComplete() override;

    void Reload(const std::function<void()>& then = [] {});
    void GoOnWhereHeWas();
    void ShowRealms();
    void ShowPacks(const std::string& realmId);
    void ShowLevels(const std::string& packId);
    void EditLevel(const LevelPack& pack, const Level& level);

    const Realm* FindRealm(std::string_view id) const;
    const Realm* FindRealmOfPack(std::string_view packId) const;

    // What is in a container, in its order. `open` leads to one of its items.
    template<class Container, class Client, class Item>
    void ShowContainer(Client& client, const Container& container, const std::function<void(const Item&)>& open);
    // The container itself: `addLines` begins with its name and its place.
    template<class Container, class Client>
    void SetContainerRecord(Client& client, const Container& container, const std::function<void(Form&)>& addLines);
    // It goes there as soon as that is said.
    template<class Container, class Client, class Item>
    void AskWhereTo(Client& client, const std::vector<Container>& containers, size_t from, const Item& item);
    // The item's name and its place, also in another container.
    template<class Container, class Client, class Item, class Rename>
    void AddPlace(Form& form, Client& client, const std::vector<Container>& containers, const Item& item,
                  Rename rename);

    std::optional<Kingdom> _kingdom;
    std::optional<KingdomManagerContext> _before; // until he is there again
};

} // namespace warren
