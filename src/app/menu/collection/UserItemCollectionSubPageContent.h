#pragma once

#include "app/menu/SubPageContent.h"
#include "backend/records/Inventory.h"
#include "backend/records/Market.h"
#include "backend/records/User.h"
#include "engine/Event.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class Button;
class ItemGrid;
class ItemOptions;
class TabbedPageContent;

// The rabbits or rings of a player. The current player can equip, sell and merge their own.
class UserItemCollectionSubPageContent : public SubPageContent {
public:
    // Opens the action sheet for the item.
    void DisplayOptions(const InventoryItem& item);
    // Equips an item that was chosen on another page, once the list is loaded.
    void Wear(const ItemInfo& item) { _chosen = item; }
    // Plays an animation on the equipped items once they are loaded, because the player has just got them.
    void CelebrateWorn() { _celebratesWorn = true; }

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override { _subscriptions.clear(); }

protected:
    virtual std::string UserId() const { return User::Current().id; }
    virtual void OnItemSelected(const InventoryItem& item, const std::string& name);

    bool IsCurrentUser() const { return UserId() == User::Current().id; }
    ItemGrid& Grid() const { return *_grid; }

private:
    void OnItemFilterChanged();
    void WearChosen(const std::vector<InventoryItem>& items);
    void Celebrate() const;
    void OnFetched(GetInventoryItemsResponse& page, bool isFirst);
    void ShowOtherKind();
    void ShowInfo(bool hasItems) const;
    void SetPrimaryButton(const char* term, std::function<void()> action) const;
    void UpdatePrimaryButtonToMerge() const;
    void UpdatePrimaryButtonToMarket() const;
    void OnMergeButtonPressed() const;
    void OnSellItemPressed(const InventoryItem& item) const;
    void OnAttachRingPressed(const InventoryItem& ring) const;

    std::optional<ItemInfo> _chosen;
    bool _celebratesWorn = false;
    bool _hasBegun = false;
    ItemGrid* _grid = nullptr;
    ItemOptions* _options = nullptr;
    Button* _primaryButton = nullptr;
    std::vector<Subscription> _subscriptions;
};

// The player's own items, as a tab of the items page.
class MyItemsSubPageContent final : public UserItemCollectionSubPageContent {
public:
    // Opens the tab and equips the item.
    static void OpenIn(TabbedPageContent& page, const ItemInfo& item);
    // Opens the tab and plays an animation on the items that the player has just equipped.
    static void CelebrateIn(TabbedPageContent& page);

    std::string PageEventId() const override { return "USER_ITEMS"; }
};

} // namespace warren
