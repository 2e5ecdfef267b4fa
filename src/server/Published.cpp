/*
 * Serves published content from memory. Each public method hands Find() its own slot and a
 * function that reads the content from the database. A single number in `contentState` covers all
 * content, so when it changes, each slot is read again at its own next use.
 */
#include "server/Published.h"

#include "server/Content.h"
#include "server/StoredRecord.h"

namespace warren {

template<class T, class Read> std::shared_ptr<const T> Published::Find(Kept<T>& kept, Read read) {
    Rows rows = _data.Select("SELECT state FROM contentState");
    const int64_t state = rows.Next() ? rows.Integer(0) : 0;
    // The null test is needed for the first call: without a row the state is 0, which equals the
    // initial `kept.state`.
    if (!kept.value || state != kept.state)
        kept = {.value = std::make_shared<const T>(read()), .state = state};
    return kept.value;
}

std::shared_ptr<const Campaign> Published::TheCampaign() {
    return Find(_campaign, [this] { return Campaign(_data); });
}

std::shared_ptr<const OrderedMap<UserQuest>> Published::Quests() {
    return Find(_quests, [this] { return Content::All<UserQuest>(_data, ContentKind::Quest); });
}

std::shared_ptr<const std::vector<StoreProduct>> Published::RoyalProducts() {
    return Find(_royalProducts, [this] {
        std::vector<StoreProduct> products;
        // Rarity belongs to the item and currency to the product, hence the join. Products that no
        // item names are left out.
        Rows rows = _data.Select("SELECT product.published FROM content item JOIN content product "
                                 "ON product.kind = 'storeProduct' AND product.id = item.published ->> 'storeProduct' "
                                 "WHERE item.kind = 'item' AND item.published ->> 'rarity' = ? "
                                 "AND product.published ->> 'currencyType' = ?",
                                 static_cast<int64_t>(Rarity::NFT), static_cast<int64_t>(CurrencyType::Gems));
        while (rows.Next())
            products.push_back(FromStored<StoreProduct>(rows.Text(0)));
        return products;
    });
}

} // namespace warren
