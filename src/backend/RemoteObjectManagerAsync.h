#pragma once

#include "backend/RemoteObjectManagerAsyncImplementation.h"
#include "backend/RequestResult.h"
#include "core/TypeName.h"
#include "engine/Color.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/RecordJson.h"

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <typeinfo>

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

    // For what costs or makes something, also by a GET: when no answer comes, the next such request is the same one to
    // the backend, even after a restart.
    static WebRequest AtStake(WebRequest request, WebRequest::Stake stake = WebRequest::Stake::Deal);

    // For what the backend may have nothing to say to: the answer is then the default record. To all other requests,
    // nothing is no answer.
    static WebRequest OrNothing(WebRequest request);

    // `M` is a described record or whatever may be a member of one, read from JSON. A bool is true for every success.
    // Large answers are read on another thread: a record's constructor must not touch what belongs to the main one.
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
    // Whether whoever asked still wants to know.
    class Requester {
    public:
        explicit Requester(Component* component) : _component(component), _isSomebody(_component) {}
        bool IsGone() const { return _isSomebody && !(_component && _component->IsEnabled()); }

    private:
        Ref<Component> _component;
        bool _isSomebody;
    };

    // How an answer's text becomes what was asked for. Everything about a request that doesn't depend on its type is
    // compiled once, in Exchange.
    struct Reading {
        const std::type_info& type;
        bool mayThrow = false;                                                    // then it stays on the main thread
        std::function<std::optional<Failure>(const std::string& text)> read = {}; // none where the text says nothing
    };
    Task<RequestResult<void>> Exchange(WebRequest request, std::string body, Component* requester, Reading reading);
    static Task<std::optional<Failure>> Read(const Reading& reading, const std::string& text);

    void BeginRequest(const WebRequest& request);
    void SucceedRequest(const RequestSuccessInfo<>& success) const;
    void FailRequest(const RequestFailureInfo& failure) const;
    [[noreturn]] void RefuseAnswer(const RequestSuccessInfo<>& response, const std::string& type) const;
    RequestFailureInfo CaughtFailure(const WebRequest& request, const std::exception& exception) const;
};

template<class M>
Task<RequestResult<M>> RemoteObjectManagerAsync::SendRequestAsync(WebRequest request, std::string body,
                                                                  Component* requester, StringToObject<M> transform,
                                                                  GenericCompletion<M> completion) {
    M object{};
    Reading reading{.type = typeid(M), .mayThrow = static_cast<bool>(transform)};
    if (transform) {
        reading.read = [&](const std::string& text) {
            object = transform(text);
            return std::nullopt;
        };
    } else if constexpr (std::same_as<M, bool>) {
        object = true;
        reading.read = [](const std::string& text) -> std::optional<Failure> { // which may be anybody's
            const Result<JsonText> read = FromJson<JsonText>(text);
            return read ? std::nullopt : std::optional(Failure{read.Error()});
        };
    } else {
        reading.read = [&object](const std::string& text) -> std::optional<Failure> {
            Result<M> read = FromJson<M>(text);
            if (!read)
                return Failure{read.Error()};
            object = std::move(*read);
            return std::nullopt;
        };
    }
    RequestResult<void> response =
        co_await Exchange(std::move(request), std::move(body), requester, std::move(reading));
    RequestResult<M> result{.failure = std::move(response.failure)};
    if (response.success)
        result.success = RequestSuccessInfo<M>{std::move(*response.success), std::move(object)};
    Tell(completion, result);
    co_return result;
}

} // namespace warren
