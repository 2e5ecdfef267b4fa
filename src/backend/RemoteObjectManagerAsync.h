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

// Colours of the request log.
struct LogColor {
    Color uri{0, 1, 1, 1};
    Color info{0.5f, 0.5f, 0.5f, 1};
    Color success{0, 1, 0, 1};
    Color failure{1, 0, 0, 1};
};

// Base class of all clients of the backend. There is one client for each area, such as levels or purchases. A call is a
// method that takes the requesting component and optionally a completion, and returns a task of a RequestResult (see
// README.md).
//
// The completion runs before the code that awaits the task. If the requesting component is destroyed or disabled in the
// meantime, the completion isn't called and the result is empty. Without a requesting component, the completion always
// runs. Failed requests never throw.
class RemoteObjectManagerAsync : public Component {
public:
    using Error = RequestError;
    using ErrorResponse = warren::ErrorResponse;

    static constexpr int DefaultTimeout = 20; // seconds

    std::shared_ptr<RemoteObjectManagerAsyncImplementation> implementation;
    WebRequest lastRequest;          // without the body
    int32_t lastRequestDuration = 0; // milliseconds since the last request began

    // Listeners of OnRequestCreated() may add headers to the request.
    static Event<WebRequest&>& OnRequestCreated();
    static Event<const RequestFailureInfo&>& OnRequestFailure();
    static LogColor& GetLogColor();

    // Overrides must first call these implementations.
    void OnCreate() override;
    void Update() override;

protected:
    // The path must begin with "/", and variable parts must go through Url::Escape. Timeouts are in seconds.
    static WebRequest DefaultRequest(std::string_view path, int timeout = DefaultTimeout);
    static WebRequest GETRequest(std::string_view path, int timeout = DefaultTimeout);
    static WebRequest POSTRequest(std::string_view path, int timeout = DefaultTimeout);
    static WebRequest PUTRequest(std::string_view path, int timeout = DefaultTimeout);
    static WebRequest DELETERequest(std::string_view path, int timeout = DefaultTimeout);

    // Marks a request that costs or creates something, even if it is a GET. If no response arrives, the player's next
    // identical request gets the same id, even after a restart, so that the backend carries it out only once.
    static WebRequest AtStake(WebRequest request, WebRequest::Stake stake = WebRequest::Stake::Deal);

    // Accepts a response without a body, and returns a default record for it. All other requests treat such a response
    // as a failure.
    static WebRequest OrNothing(WebRequest request);

    // `M` is the type of the response: a record with a `Describe` function, or any type that such a record can contain.
    // If `M` is bool, every successful request returns true. Large responses are parsed on another thread, so a
    // record's constructor mustn't access main-thread data.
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
    // Converts the response with `transform` instead of parsing JSON.
    template<class M>
    Task<RequestResult<M>> SendRequestAsync(WebRequest request, std::string body, Component* requester,
                                            StringToObject<M> transform, GenericCompletion<M> completion);

private:
    // Tells whether the requesting component still exists and is enabled.
    class Requester {
    public:
        explicit Requester(Component* component) : _component(component), _hasComponent(_component) {}
        bool IsGone() const { return _hasComponent && !(_component && _component->IsEnabled()); }

    private:
        Ref<Component> _component;
        bool _hasComponent;
    };

    // How to convert the text of a response. Hides the response's type, so that Exchange() is compiled only once.
    struct Reading {
        const std::type_info& type;
        bool mayThrow = false; // if so, `read` runs on the main thread
        // Parses the text, and returns an error if it is invalid.
        std::function<std::optional<Failure>(const std::string& text)> read = {};
    };
    Task<RequestResult<void>> Exchange(WebRequest request, std::string body, Component* requester, Reading reading);
    static Task<std::optional<Failure>> Read(const Reading& reading, const std::string& text);

    void BeginRequest(const WebRequest& request);
    void SucceedRequest(const RequestSuccessInfo<>& success) const;
    void FailRequest(const RequestFailureInfo& failure) const;
    [[noreturn]] void RejectResponse(const RequestSuccessInfo<>& response, const std::string& type) const;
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
        reading.read = [](const std::string& text) -> std::optional<Failure> { // accepts any valid JSON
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
