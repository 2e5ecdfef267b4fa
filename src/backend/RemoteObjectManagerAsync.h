#pragma once

#include "backend/RemoteObjectManagerAsyncImplementation.h"
#include "backend/RequestResult.h"
#include "core/TypeName.h"
#include "engine/Color.h"
#include "engine/Component.h"
#include "engine/RecordJson.h"

#include <concepts>
#include <memory>
#include <stdexcept>
#include <type_traits>

namespace warren {

// Tints of the request log.
struct LogColor {
    Color uri{0, 1, 1, 1};
    Color info{0.5f, 0.5f, 0.5f, 1};
    Color success{0, 1, 0, 1};
    Color failure{1, 0, 0, 1};
};

// The base of all clients of the backend, one for each of its areas. A call is a method that takes the component that
// asks and perhaps a completion, and gives a task of a RequestResult (see the README of this room).
//
// The completion runs before whoever awaits the task goes on. When the component that asks is destroyed or switched off
// meanwhile, the completion is dropped and the result is empty; without such a component the completion always runs.
// Nothing here throws for a request that fails.
class RemoteObjectManagerAsync : public Component {
public:
    using Error = RequestError;
    using ErrorResponse = warren::ErrorResponse;

    static constexpr int DefaultTimeout = 20; // seconds

    std::unique_ptr<RemoteObjectManagerAsyncImplementation> implementation;
    WebRequest lastRequest;          // without its body
    int32_t lastRequestDuration = 0; // milliseconds since the last request began

    // Listeners may add headers.
    static Event<WebRequest&>& OnRequestCreated();
    static Event<const RequestFailureInfo&>& OnRequestFailure();
    static LogColor& GetLogColor();

    // Whoever overrides these calls them first.
    void OnCreate() override;
    void Update() override;

protected:
    // The path begins with "/"; what is put into it goes through Url::Escape. Time limits are whole seconds.
    static WebRequest DefaultRequest(std::string_view path, int timeout = DefaultTimeout);
    static WebRequest GETRequest(std::string_view path, int timeout = DefaultTimeout);
    static WebRequest POSTRequest(std::string_view path, int timeout = DefaultTimeout);
    static WebRequest PUTRequest(std::string_view path, int timeout = DefaultTimeout);
    static WebRequest DELETERequest(std::string_view path, int timeout = DefaultTimeout);

    // `M` is a described record or whatever may be a member of one, read from JSON. Without a text it is the default
    // M, so ask for an optional where that must be told apart. A bool is true for every success.
    template<class M>
    Task<RequestResult<M>> SendRequestAsync(WebRequest request, Component* requester,
                                            GenericCompletion<M> completion = {}) {
        return SendRequestAsync<M>(std::move(request), {}, requester, GenericTransform<M>(), std::move(completion));
    }
    template<class M>
    Task<RequestResult<M>> SendRequestAsync(WebRequest request, std::string body, Component* requester,
                                            GenericCompletion<M> completion = {}) {
        return SendRequestAsync<M>(std::move(request), std::move(body), requester, GenericTransform<M>(),
                                   std::move(completion));
    }
    // With a transform of one's own.
    template<class M>
    Task<RequestResult<M>> SendRequestAsync(WebRequest request, std::string body, Component* requester,
                                            StringToObject<M> transform, GenericCompletion<M> completion);

    template<class M> StringToObject<M> GenericTransform() const;

private:
    using Outcome = RemoteObjectManagerAsyncImplementation::Outcome;

    // Whether whoever asked still wants to know.
    class Requester {
    public:
        explicit Requester(Component* component) : _component(component), _isSomebody(_component) {}
        bool IsGone() const { return _isSomebody && !(_component && _component->IsEnabled()); }

    private:
        Ref<Component> _component;
        bool _isSomebody;
    };

    void BeginRequest(const WebRequest& request);
    void SucceedRequest(const RequestSuccessInfo<>& success) const;
    void FailRequest(const RequestFailureInfo& failure) const;
    void LogUnreadable(const std::string& text, const std::string& problem) const;
    RequestFailureInfo CaughtFailure(const std::exception& exception) const;

    template<class M>
    RequestResult<M> ToResult(const WebRequest& request, Outcome outcome, const StringToObject<M>& transform) const;
};

template<class M>
Task<RequestResult<M>> RemoteObjectManagerAsync::SendRequestAsync(WebRequest request, std::string body,
                                                                  Component* requester, StringToObject<M> transform,
                                                                  GenericCompletion<M> completion) {
    const Ref<RemoteObjectManagerAsync> client = this;
    const Requester asking(requester);
    BeginRequest(request);

    Outcome outcome = co_await implementation->SendRequest(request, std::move(body));
    if (!client)
        co_return {};
    RequestResult<M> result = client->ToResult(request, std::move(outcome), transform);
    if (result.failure)
        client->FailRequest(*result.failure);
    else
        client->SucceedRequest(*result.success);

    if (asking.IsGone())
        co_return {};
    if (completion)
        completion(result.success ? &*result.success : nullptr, result.failure ? &*result.failure : nullptr);
    co_return result;
}

template<class M>
RequestResult<M> RemoteObjectManagerAsync::ToResult(const WebRequest& request, Outcome outcome,
                                                    const StringToObject<M>& transform) const {
    if (outcome.failure)
        return {.failure = std::move(outcome.failure)};
    try {
        M object = transform ? transform(outcome.success.responseString) : M();
        implementation->SucceedRequest(request, outcome);
        return {.success = RequestSuccessInfo<M>{std::move(outcome.success), std::move(object)}};
    } catch (const std::exception& exception) {
        return {.failure = CaughtFailure(exception)};
    }
}

template<class M> StringToObject<M> RemoteObjectManagerAsync::GenericTransform() const {
    if constexpr (std::same_as<M, bool>) {
        return [](const std::string&) { return true; };
    } else {
        return [this](const std::string& text) {
            if (text.empty())
                return M();
            Result<M> object = FromJson<M>(text);
            if (object)
                return std::move(*object);
            LogUnreadable(text, object.Error());
            throw std::runtime_error("Failed to deserialize json into " + TypeName(typeid(M)));
        };
    }
}

} // namespace warren
