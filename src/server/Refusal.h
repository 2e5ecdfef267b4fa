#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"

#include <string_view>
#include <utility>

namespace warren {

// Thrown by a call that can't do what it was asked for; nothing of it remains in the database then. The player reads
// the text of the term (`content/backend/texts.json`) in his language.
//
// 401 and 403 log the player out: a dead session is the only reason for the first, and there is none for the second.
struct Refusal {
    int status = 400;
    std::string_view term;
    RequestError::Code code = RequestError::Code::Unknown;
    OrderedMap<JsonText> info = {}; // records that the client needs to go on
};

} // namespace warren
