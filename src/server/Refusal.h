#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"

#include <string_view>
#include <utility>

namespace warren {

// Thrown by a call that can't be carried out. Undoes the transaction. The player sees the term's text
// (`content/backend/texts.json`).
//
// The status must not be 403, and 401 only if the session has ended: both log the player out.
struct Refusal {
    int status = 400;
    std::string_view term;
    RequestError::Code code = RequestError::Code::Unknown;
    OrderedMap<JsonText> info = {}; // records that help the client, such as the stored version after an edit conflict
};

} // namespace warren
