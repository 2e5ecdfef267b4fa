#pragma once

#include "backend/RequestResult.h"
#include "backend/records/PlayLevel.h"
#include "engine/Component.h"
#include "engine/Task.h"

#include <string>
#include <string_view>

// The kingdom's levels that ship with the program, for players whose backend can't be reached.
namespace warren::ShippedLevels {

// Returns the response, or the shipped level if the backend couldn't be reached. The shipped level comes with an empty
// UserLevelData, whose id is that of the level. The backend accepts this id when the record is sent later.
RequestResult<PlayLevelResponse> InPlaceOf(RequestResult<PlayLevelResponse> response, std::string_view levelId);

// Waits for the response. If it is late or the backend can't be reached, returns the shipped level.
Task<RequestResult<PlayLevelResponse>> InPlaceOf(Component& client, Task<RequestResult<PlayLevelResponse>> response,
                                                 std::string levelId);

} // namespace warren::ShippedLevels
