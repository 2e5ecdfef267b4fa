#pragma once

#include "backend/RequestResult.h"
#include "backend/records/PlayLevel.h"
#include "engine/Component.h"
#include "engine/Task.h"

#include <string>
#include <string_view>

// The kingdom's levels that ship with the program, for players whose backend can't be reached.
namespace warren::ShippedLevels {

// Returns the response, or the shipped level if the backend couldn't be reached. The player's record then gets the id
// of the level, which the backend accepts later.
RequestResult<PlayLevelResponse> InPlaceOf(RequestResult<PlayLevelResponse> response, std::string_view levelId);

// Waits for the response, and falls back to the shipped level if it is late, too.
Task<RequestResult<PlayLevelResponse>> InPlaceOf(Component& client, Task<RequestResult<PlayLevelResponse>> response,
                                                 std::string levelId);

} // namespace warren::ShippedLevels
