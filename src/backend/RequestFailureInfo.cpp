/*
 * Ties the JSON names in an error body to the fields of both records, so that ReadError can parse
 * it.
 */
#include "backend/RequestFailureInfo.h"

#include "engine/Record.h"

namespace warren {

template<> Record<RequestError> Describe() {
    return {
        {"message", &RequestError::message},
        {"code", &RequestError::code},
    };
}

template<> Record<ErrorResponse> Describe() {
    return {
        {"error", &ErrorResponse::error},
        {"info", &ErrorResponse::info},
    };
}

} // namespace warren
