#pragma once

#include "backend/RequestResult.h"
#include "backend/records/PlayLevel.h"
#include "engine/Component.h"
#include "engine/Task.h"

#include <string>
#include <string_view>

// The kingdom's levels as they come with the program, for players whose backend can't be reached.
namespace warren::ShippedLevels {

// The answer to the wish to play a level; where none came, the level that the program has itself. The player's record
// of it is called after the level then, which the backend understands later.
RequestResult<PlayLevelResponse> InPlaceOf(RequestResult<PlayLevelResponse> response, std::string_view levelId);

// The same for one that is long in coming.
Task<RequestResult<PlayLevelResponse>> InPlaceOf(Component& client, Task<RequestResult<PlayLevelResponse>> response,
                                                 std::string levelId);

} // namespace warren::ShippedLevels
