#pragma once

#include "app/menu/collection/UserItemCollectionSubPageContent.h"

#include <vector>

namespace warren {

class ProfilePageContent;

// The items of the player whose profile is shown. Those for sale can be bought here.
class ProfileItemsSubPageContent final : public UserItemCollectionSubPageContent {
public:
    std::string PageEventId() const override { return "PLAYER_ITEMS"; }

    void OnStart() override;

protected:
    std::string UserId() const override;
    void OnItemSelected(const InventoryItem& item, const std::string& name) override;

private:
    ProfilePageContent& ProfilePage() const;

    std::vector<Subscription> _subscriptions;
};

} // namespace warren
