#pragma once

#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>

namespace warren {

namespace Networking {

enum class FailureReason { Unknown, NoInternet, InvalidSignature, UnderMaintenance };

} // namespace Networking

// The reason why the backend refused a request, in the player's language. Clients call it
// RemoteObjectManagerAsync::Error.
struct RequestError {
    // The backend may send other numbers; they are kept as they are.
    enum class Code : int32_t {
        Unknown = 0,
        InvalidCharacter = -1,
        InvalidLength = -2,
        InvalidPrice = -3,
        InvalidGoldCount = -4,
        InsufficientFunds = -5,
        ProfanityPresent = -6,
        SoldOut = -7,
        AlreadyPurchased = -8,
        NotValidated = -9,
        AlreadyValidated = -10,
        InvalidTheme = -11,
        ClientUnsupported = -12,
        OutOfPlays = -15,
        InvalidLevelDefinition = -16,
        OutOfLevelSlots = -17, // `info` holds the "storeProduct" that adds a slot
        Cancelled = -1000,     // only used in the client
    };

    std::string message;
    Code code = Code::Unknown;
};

// The body of every error response.
struct ErrorResponse {
    std::optional<RequestError> error;
    OrderedMap<JsonText> info;
};

template<> Record<RequestError> Describe();
template<> Record<ErrorResponse> Describe();

struct RequestFailureInfo {
    std::string uri;
    int statusCode = 0; // 0 if no response arrived
    // Whether the response has an error record of the backend. An error response without one comes from a proxy or a
    // public network: it is never a refusal, and the request may be retried.
    bool hasRecord = false;
    std::string movedTo; // the backend's new address, if the response redirects there
    Networking::FailureReason failureReason = Networking::FailureReason::Unknown;
    std::optional<RequestError> error; // missing if there is no message for the player
    OrderedMap<JsonText> info;         // additional records about the error, by name

    RequestFailureInfo() = default;
    // Describes a failure that has nothing to do with a request, so that it can be shown like a failed request.
    explicit RequestFailureInfo(std::string message, RequestError::Code code = RequestError::Code::Unknown)
        : error({std::move(message), code}) {}
    // Creates a refusal that the client has decided itself, without sending a request.
    static RequestFailureInfo Refusal(int statusCode, std::string message,
                                      RequestError::Code code = RequestError::Code::Unknown) {
        RequestFailureInfo failure(std::move(message), code);
        failure.statusCode = statusCode;
        failure.hasRecord = true;
        return failure;
    }

    // Whether the backend itself sent this status.
    bool Says(int status) const { return hasRecord && statusCode == status; }
    // Whether the backend refused the request, so that repeating it is useless. Excludes 429 (too many requests).
    bool IsRefusal() const { return hasRecord && statusCode >= 400 && statusCode < 500 && statusCode != 429; }
    // The login is invalid, or doesn't permit the request.
    bool IsForbidden() const { return Says(401) || Says(403); }
    // The requested object doesn't exist, or not any more.
    bool IsGone() const { return Says(404); }
    // The backend can't be reached, or is overloaded.
    bool IsOutOfReach() const { return !hasRecord || statusCode == 503; }
    bool Is(RequestError::Code code) const { return error && error->code == code; }
};

} // namespace warren
