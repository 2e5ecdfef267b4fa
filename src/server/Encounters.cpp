#include "server/Encounters.h"

#include "server/Content.h"
#include "server/LevelTexts.h"
#include "server/PackPresents.h"
#include "server/Products.h"
#include "server/Published.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren::Encounters {

namespace {

constexpr int32_t LevelsBetween = 6;

// Published levels of the kingdom whose ids match a GLOB pattern.
std::vector<Level> PublishedLevels(Database& data, std::string_view pattern) {
    std::vector<Level> levels;
    Rows rows = data.Select("SELECT published FROM levels WHERE id GLOB ? AND owner IS NULL "
                            "AND published IS NOT NULL ORDER BY id",
                            pattern);
    while (rows.Next()) {
        levels.push_back(FromStored<Level>(rows.Text(0)));
        LevelTexts::Fetch(data, levels.back());
    }
    return levels;
}

bool CanPay(const StoreProduct& product, const Inventory& inventory) {
    return product.price <= (product.currencyType == CurrencyType::Gold ? inventory.gold : inventory.gem);
}

// Prices in gold count as lower than prices in gems, which are rarer.
bool IsCheaper(const StoreProduct& product, const StoreProduct& other) {
    const auto price = [](const StoreProduct& of) {
        return std::pair(of.currencyType != CurrencyType::Gold, of.price);
    };
    return price(product) < price(other);
}

std::set<std::string> OwnedSkins(const Call& call, std::string_view itemClass) {
    std::set<std::string> skins;
    Rows rows =
        call.data.Select("SELECT json ->> '$.sourceInfo.skinName' FROM inventoryItems WHERE user = ? AND itemClass = ?",
                         call.userId, itemClass);
    while (rows.Next())
        skins.insert(rows.Text(0));
    return skins;
}

// Whether the player has no item of this class yet, and will get the first one for completing the current level pack.
// Until then, the market doesn't offer any.
bool IsPromised(const Call& call, const Player& player, std::string_view itemClass) {
    const std::shared_ptr<const Campaign> campaign = call.published.TheCampaign();
    const LevelPackIndex* pack = campaign->PackOf(player.memory.lastKingdomLevel);
    const std::optional<ItemInfo> present = pack ? PackPresents::Promised(call.data, pack->id) : std::nullopt;
    return present && present->itemClass == itemClass && OwnedSkins(call, itemClass).empty();
}

std::string WornSkin(const Player& player, std::string_view itemClass) {
    const ItemInfo& rabbit = player.data.equippedRabbit;
    if (itemClass == ItemClass::Rabbit)
        return rabbit.skinName;
    return rabbit.equippedRing ? rabbit.equippedRing->skinName : std::string();
}

// Chooses an offer, never what the player wears. Prefers items that the player lacks, then those that the player can
// pay for, then those that weren't in the last encounter. Of the remaining ones, takes the one not seen for longest,
// then the most expensive. If the player can't pay for any, takes the cheapest.
std::optional<std::string> Choose(const Call& call, const std::vector<Products::Product>& products,
                                  std::string_view itemClass, const Player& player,
                                  const std::vector<std::string>& lastOffered) {
    const std::set<std::string> owned = OwnedSkins(call, itemClass);
    std::vector<StoreProduct> offers;
    std::vector<StoreProduct> others;
    for (const auto& [id, item] : Content::All<Item>(call.data, ContentKind::Item)) {
        const auto product = std::ranges::find(products, item.storeProduct, &StoreProduct::id);
        if (item.itemClass == itemClass && std::ranges::count(item.pools, ItemPool::Encounter) &&
            item.skinName != WornSkin(player, itemClass) && product != products.end() && product->price > 0)
            (owned.contains(item.skinName) ? others : offers).push_back(*product);
    }
    if (offers.empty())
        offers = std::move(others);
    if (offers.empty())
        return {};
    const auto leaveOut = [&offers](const auto& isWorse) {
        if (!std::ranges::all_of(offers, isWorse))
            std::erase_if(offers, isWorse);
    };
    const auto canPay = [&](const StoreProduct& offer) { return CanPay(offer, player.data.inventory); };
    leaveOut(std::not_fn(canPay));
    leaveOut([&](const StoreProduct& offer) { return std::ranges::count(lastOffered, offer.id) > 0; });
    if (!canPay(offers.front()))
        return std::ranges::min_element(offers, IsCheaper)->id;
    const std::vector<std::string>& seen = player.memory.seenProducts;
    const auto newness = [&seen](const StoreProduct& offer) {
        return std::find(seen.rbegin(), seen.rend(), offer.id) - seen.rbegin();
    };
    const auto suitsLess = [&](const StoreProduct& offer, const StoreProduct& other) {
        return newness(offer) != newness(other) ? newness(offer) < newness(other) : IsCheaper(offer, other);
    };
    return std::ranges::max_element(offers, suitsLess)->id;
}

} // namespace

std::optional<Level> MarketLevel(Database& data) {
    std::vector<Level> markets = PublishedLevels(data, "encounter");
    return markets.empty() ? std::nullopt : std::optional(std::move(markets.front()));
}

std::vector<Level> OtherMarketLevels(Database& data) {
    return PublishedLevels(data, "encounter_*");
}

std::optional<Encounter> Meet(const Call& call, Player& player, const std::string& levelId) {
    if (call.data.Select("SELECT 1 FROM userLevelData WHERE user = ? AND level = ?", call.userId, levelId).Next())
        return {};
    if (++player.memory.levelsSinceEncounter < LevelsBetween)
        return {};
    std::optional<Encounter> encounter = Begin(call, player);
    if (encounter)
        player.memory.levelAfterEncounter = levelId;
    return encounter;
}

std::optional<Encounter> MeetAgain(const Call& call, const Player& player, const PlayLevelResponse& level) {
    const bool isBefore = player.memory.levelAfterEncounter == level.level.id && level.userLevelData->plays == 0;
    return isBefore && MarketLevel(call.data) ? std::optional(Last(call, player)) : std::nullopt;
}

std::optional<Encounter> Begin(const Call& call, Player& player) {
    if (!MarketLevel(call.data))
        return {};
    PlayerMemory& memory = player.memory;
    const std::vector<Products::Product> products = Products::AvailableWithVisitors(call);
    const std::vector<std::string> lastOffered = std::exchange(memory.encounterProducts, {});
    for (const std::string_view itemClass : {ItemClass::Rabbit, ItemClass::Ring}) {
        if (IsPromised(call, player, itemClass))
            continue;
        if (const std::optional<std::string> id = Choose(call, products, itemClass, player, lastOffered))
            memory.encounterProducts.push_back(*id);
    }
    if (memory.encounterProducts.empty())
        return {};
    for (const std::string& id : memory.encounterProducts) {
        std::erase(memory.seenProducts, id);
        memory.seenProducts.push_back(id);
    }
    memory.levelsSinceEncounter = 0;
    return Last(call, player);
}

Encounter Last(const Call& call, const Player& player) {
    const std::vector<std::string>& offered = player.memory.encounterProducts;
    const std::vector<Products::Product> products = Products::AvailableWithVisitors(call);
    Encounter encounter;
    for (const auto& [id, item] : Content::All<Item>(call.data, ContentKind::Item)) {
        const auto product = std::ranges::find(products, item.storeProduct, &StoreProduct::id);
        // Leaves out a rabbit or ring that the player has bought during the encounter and now wears.
        const bool isWorn = item.skinName == WornSkin(player, item.itemClass);
        if (isWorn || product == products.end() || std::ranges::find(offered, product->id) == offered.end())
            continue;
        Encounter::Offer offer;
        offer.id = product->id;
        offer.itemClass = item.itemClass;
        offer.storeProduct = *product;
        if (product->itemClassProduct) {
            offer.secondaryStoreProduct = *product->itemClassProduct;
            offer.subStoreProduct = product->id;
        }
        offer.skinName = item.skinName;
        offer.rarity = item.rarity;
        offer.remainingSupply = product->remainingSupply.value_or(0);
        (item.itemClass == ItemClass::Rabbit ? encounter.rabbitOffer : encounter.ringOffer) = offer;
    }
    return encounter;
}

} // namespace warren::Encounters
