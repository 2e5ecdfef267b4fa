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

// Why the backend refused, in the player's language. Clients know it as RemoteObjectManagerAsync::Error.
struct RequestError {
    // The backend may send others; they keep their number.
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
        OutOfLevelSlots = -17, // `info` holds the "storeProduct" that adds one
        Cancelled = -1000,     // never sent
    };

    std::string message;
    Code code = Code::Unknown;
};

// The body of every answer that is an error.
struct ErrorResponse {
    std::optional<RequestError> error;
    OrderedMap<JsonText> info;
};

template<> Record<RequestError> Describe();
template<> Record<ErrorResponse> Describe();

struct RequestFailureInfo {
    std::string uri;
    int statusCode = 0; // 0 when no answer came
    // The backend itself has spoken. Whatever stands between may answer in its place, but has no such record: that is
    // never a "no", and is tried again.
    bool hasRecord = false;
    std::string movedTo; // the address at which the backend would have it, when the answer only says so
    Networking::FailureReason failureReason = Networking::FailureReason::Unknown;
    std::optional<RequestError> error; // missing when the backend gave none: there is nothing to show then
    OrderedMap<JsonText> info;         // records that belong to the error, by name

    RequestFailureInfo() = default;
    // Whatever else can fail for a player reports it in the same shape.
    explicit RequestFailureInfo(std::string message, RequestError::Code code = RequestError::Code::Unknown)
        : error({std::move(message), code}) {}
    // What the game can refuse without asking the backend.
    static RequestFailureInfo Refusal(int statusCode, std::string message,
                                      RequestError::Code code = RequestError::Code::Unknown) {
        RequestFailureInfo failure(std::move(message), code);
        failure.statusCode = statusCode;
        failure.hasRecord = true;
        return failure;
    }

    // The backend's own word. What a status means beyond those below depends on the call.
    bool Says(int status) const { return hasRecord && statusCode == status; }
    // The backend has understood, and says no: to ask again changes nothing, unless it was only too often.
    bool IsRefusal() const { return hasRecord && statusCode >= 400 && statusCode < 500 && statusCode != 429; }
    // The login isn't valid any more, or never was for this.
    bool IsForbidden() const { return Says(401) || Says(403); }
    // What was asked for isn't there, or not any more.
    bool IsGone() const { return Says(404); }
    // The backend is away, or has no time for anybody.
    bool IsOutOfReach() const { return !hasRecord || statusCode == 503; }
    bool Is(RequestError::Code code) const { return error && error->code == code; }
};

} // namespace warren
