#pragma once

#include "backend/RemoteObjectManagerAsyncImplementation.h"
#include "backend/RequestResult.h"
#include "backend/Worker.h"
#include "core/TypeName.h"
#include "engine/Color.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/RecordJson.h"

#include <concepts>
#include <memory>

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

    std::shared_ptr<RemoteObjectManagerAsyncImplementation> implementation;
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
    // M, so ask for an optional where that must be told apart. A bool is true for every success. Large answers are read
    // on another thread: a record's constructor must not touch what belongs to the main one.
    template<class M>
    Task<RequestResult<M>> SendRequestAsync(WebRequest request, Component* requester,
                                            GenericCompletion<M> completion = {}) {
        return SendRequestAsync<M>(std::move(request), {}, requester, {}, std::move(completion));
    }
    template<class M>
    Task<RequestResult<M>> SendRequestAsync(WebRequest request, std::string body, Component* requester,
                                            GenericCompletion<M> completion = {}) {
        return SendRequestAsync<M>(std::move(request), std::move(body), requester, {}, std::move(completion));
    }
    // With a transform of one's own instead.
    template<class M>
    Task<RequestResult<M>> SendRequestAsync(WebRequest request, std::string body, Component* requester,
                                            StringToObject<M> transform, GenericCompletion<M> completion);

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
    [[noreturn]] void RefuseAnswer(const RequestSuccessInfo<>& answer, const std::string& type) const;
    RequestFailureInfo CaughtFailure(const WebRequest& request, const std::exception& exception) const;

    template<class M> static Task<Result<M>> ReadObject(const std::string& text);
};

template<class M>
Task<RequestResult<M>> RemoteObjectManagerAsync::SendRequestAsync(WebRequest request, std::string body,
                                                                  Component* requester, StringToObject<M> transform,
                                                                  GenericCompletion<M> completion) {
    const Ref<RemoteObjectManagerAsync> client = this;
    const auto sender = implementation; // stays until it is done
    const Requester asking(requester);
    BeginRequest(request);

    RequestResult<M> result;
    Outcome outcome = co_await sender->SendRequest(request, std::move(body));
    if (outcome.failure) {
        result.failure = std::move(outcome.failure);
    } else {
        Result<M> object = Failure{};
        if (!transform)
            object = co_await ReadObject<M>(outcome.success.responseString);
        if (!client)
            co_return {};
        try {
            if (transform)
                object = transform(outcome.success.responseString);
            if (!object)
                client->RefuseAnswer(outcome.success, TypeName(typeid(M)));
            sender->SucceedRequest(request, outcome);
            result.success = RequestSuccessInfo<M>{std::move(outcome.success), std::move(*object)};
        } catch (const std::exception& exception) {
            result.failure = client->CaughtFailure(request, exception);
        }
    }
    if (!client)
        co_return {};
    if (result.failure)
        client->FailRequest(*result.failure);
    else
        client->SucceedRequest(*result.success);

    if (asking.IsGone())
        co_return {};
    Tell(completion, result);
    co_return result;
}

template<class M> Task<Result<M>> RemoteObjectManagerAsync::ReadObject(const std::string& text) {
    if constexpr (std::same_as<M, bool>) {
        co_return true;
    } else {
        if (text.empty())
            co_return M();
        if (text.size() < Worker::Large)
            co_return FromJson<M>(text);
        co_return co_await Worker::Instance().Run<Result<M>>([&text] { return FromJson<M>(text); });
    }
}

} // namespace warren
