#pragma once

#include "backend/ContentHash.h"
#include "backend/MergeResponseInto.h"
#include "backend/RemoteObjectManagerAsync.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Client for content that administrators edit first and publish later. A derived class defines the path, such as
// "/rewards". `T` must have an `id`, and mark its editable fields as updatable.
template<class T> class RemotePublishableContentManager : public RemoteObjectManagerAsync {
public:
    static constexpr int PublishTimeout = 120;

    Task<RequestResult<std::vector<T>>> List() {
        return SendRequestAsync<std::vector<T>>(GETRequest(BasePath()), nullptr);
    }

    // Creates a record with default values.
    Task<RequestResult<T>> Create() { return SendRequestAsync<T>(POSTRequest(BasePath()), nullptr); }
    Task<RequestResult<T>> Create(const T& model) {
        return SendRequestAsync<T>(POSTRequest(BasePath()), ToUpdateJson(model), nullptr);
    }

    Task<RequestResult<T>> Get(std::string_view id) { return SendRequestAsync<T>(GETRequest(ObjectPath(id)), nullptr); }

    Task<RequestResult<bool>> UpdateUpdatableProperties(const T& model, const ContentHashes& replaced = {}) {
        return SendRequestAsync<bool>(InPlaceOf(replaced, PUTRequest(ObjectPath(model.id))), ToUpdateJson(model),
                                      nullptr);
    }
    // Updates one property, or all if `property` is empty.
    Task<RequestResult<bool>> UpdateProperty(const T& model, std::string_view property,
                                             const ContentHashes& replaced = {}) {
        return SendRequestAsync<bool>(InPlaceOf(replaced, PUTRequest(ObjectPath(model.id))),
                                      property.empty() ? ToJson(model) : ToJson(model, {property}), nullptr);
    }

    // Publish() and Unpublish() return a new record, and leave the given one unchanged.
    Task<RequestResult<T>> Publish(const T& model, const ContentHashes& replaced = {}) {
        return SendRequestAsync<T>(InPlaceOf(replaced, PUTRequest(ObjectPath(model.id) + "/publish", PublishTimeout)),
                                   ToJson(model), nullptr, MergeResponseInto(model), {});
    }
    Task<RequestResult<T>> Unpublish(const T& model) {
        T withdrawn = model;
        withdrawn.publishedAt.clear(); // cleared here, because the response leaves out empty members
        return SendRequestAsync<T>(PUTRequest(ObjectPath(model.id) + "/unpublish"), {}, nullptr,
                                   MergeResponseInto(withdrawn), {});
    }

    Task<RequestResult<bool>> Delete(std::string_view id) {
        return SendRequestAsync<bool>(DELETERequest(ObjectPath(id)), nullptr);
    }

protected:
    virtual std::string BasePath() const = 0;
    std::string ObjectPath(std::string_view id) const { return BasePath() + '/' + Url::Escape(id); }
};

} // namespace warren
