#pragma once

#include "backend/RemotePublishableContentManager.h"
#include "engine/OrderedMap.h"

namespace warren {

// Client for content with an ordered list of items, such as a realm with its level packs. `T::ContainedItems()` returns
// the items. A derived class defines the path of the items below that of the content, such as "/levelPacks".
template<class T, class Item> class RemotePublishableContainerManager : public RemotePublishableContentManager<T> {
public:
    Task<RequestResult<Item>> CreateItem(const T& model, const Item& item) {
        return this->template SendRequestAsync<Item>(this->POSTRequest(ContainedItemsPath(model.id)), ToJson(item),
                                                     nullptr, MergeResponseInto(item), {});
    }

    static std::vector<std::string> ItemIds(const T& model) {
        std::vector<std::string> ids;
        for (const Item& item : model.ContainedItems())
            ids.push_back(item.id);
        return ids;
    }

    Task<RequestResult<bool>> UpdateItemsOrder(const T& model, const ContentHashes& replaced = {}) {
        OrderedMap<std::vector<std::string>> order;
        order[ContainedItemsPath().substr(1)] = ItemIds(model);
        return this->template SendRequestAsync<bool>(InPlaceOf(replaced, this->PUTRequest(this->ObjectPath(model.id))),
                                                     ToJson(order), nullptr);
    }

    Task<RequestResult<bool>> DeleteItem(const T& model, const Item& item) {
        return this->template SendRequestAsync<bool>(this->DELETERequest(ContainedItemPath(model.id, item.id)),
                                                     nullptr);
    }

    // Moves the item to another container. `idKey` is the name of the container's id in the request; by default it is
    // derived from the path: "realmId" for "/realms".
    Task<RequestResult<bool>> MoveItem(const T& from, const T& to, const Item& item, std::string_view idKey = {}) {
        const std::string path = this->BasePath();
        OrderedMap<std::string> target;
        target[idKey.empty() ? path.substr(1, path.size() - 2) + "Id" : std::string(idKey)] = to.id;
        return this->template SendRequestAsync<bool>(this->PUTRequest(ContainedItemPath(from.id, item.id)),
                                                     ToJson(target), nullptr);
    }

protected:
    virtual std::string ContainedItemsPath() const = 0;
    std::string ContainedItemsPath(std::string_view id) const { return this->ObjectPath(id) + ContainedItemsPath(); }
    std::string ContainedItemPath(std::string_view id, std::string_view itemId) const {
        return ContainedItemsPath(id) + '/' + Url::Escape(itemId);
    }
};

} // namespace warren
