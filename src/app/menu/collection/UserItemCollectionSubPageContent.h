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

// The rabbits or rings of a player. His own can be worn, sold and merged.
class UserItemCollectionSubPageContent : public SubPageContent {
public:
    // Asks what to do with it.
    void DisplayOptions(const InventoryItem& item);
    // What the player has chosen elsewhere, as soon as it is there.
    void Wear(const ItemInfo& item) { _chosen = item; }
    // What he wears now is new.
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

// On the items page.
class MyItemsSubPageContent final : public UserItemCollectionSubPageContent {
public:
    // There he puts on what he has chosen to wear.
    static void OpenIn(TabbedPageContent& page, const ItemInfo& item);
    // There he sees what he has just bought.
    static void CelebrateIn(TabbedPageContent& page);

    std::string PageEventId() const override { return "USER_ITEMS"; }
};

} // namespace warren
