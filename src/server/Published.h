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

// What nearly every call asks for of what administrators have published. It is read once, and again only when they have
// published something since. Used inside of transactions, one at a time; what was handed out stays as it is.
class Published {
public:
    explicit Published(Database& data) : _data(data) {}

    std::shared_ptr<const Campaign> TheCampaign();
    std::shared_ptr<const OrderedMap<UserQuest>> Quests();            // as each player gets them
    std::shared_ptr<const std::vector<StoreProduct>> RoyalProducts(); // for gems, whoever has one is royal

private:
    template<class T> struct Kept {
        std::shared_ptr<const T> value;
        int64_t state = 0; // of all that is published, when it was read
    };

    template<class T, class Read> std::shared_ptr<const T> Find(Kept<T>& kept, Read read);

    Database& _data;
    Kept<Campaign> _campaign;
    Kept<OrderedMap<UserQuest>> _quests;
    Kept<std::vector<StoreProduct>> _royalProducts;
};

} // namespace warren
