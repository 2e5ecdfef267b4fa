#pragma once

#include "backend/records/StoreProduct.h"
#include "backend/records/UserQuest.h"
#include "engine/OrderedMap.h"
#include "server/Campaign.h"
#include "server/Database.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace warren {

// Cache for published content that most calls need. It is only read again after administrators have published
// something. Must be used inside transactions, so it needs no lock. The returned objects never change.
class Published {
public:
    explicit Published(Database& data) : _data(data) {}

    std::shared_ptr<const Campaign> TheCampaign();
    std::shared_ptr<const OrderedMap<UserQuest>> Quests();            // templates from which players get their quests
    std::shared_ptr<const std::vector<StoreProduct>> RoyalProducts(); // unique items that are sold for gems

private:
    template<class T> struct Kept {
        std::shared_ptr<const T> value;
        int64_t state = 0; // content of the table `contentState` when `value` was read
    };

    template<class T, class Read> std::shared_ptr<const T> Find(Kept<T>& kept, Read read);

    Database& _data;
    Kept<Campaign> _campaign;
    Kept<OrderedMap<UserQuest>> _quests;
    Kept<std::vector<StoreProduct>> _royalProducts;
};

} // namespace warren
