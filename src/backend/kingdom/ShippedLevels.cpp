/*
 * Looks up a kingdom level among the program's resources and wraps it as a successful response.
 * The waiting overload applies the plain one twice: as the fallback while the response is pending,
 * and on the final result.
 */
#include "backend/kingdom/ShippedLevels.h"

#include "backend/ResponseTimeout.h"
#include "engine/RecordJson.h"
#include "engine/Resources.h"

#include <optional>
#include <string>
#include <utility>

namespace warren::ShippedLevels {

namespace {

std::optional<Level> Find(std::string_view levelId) {
    // The text must start with exactly this, so the id has to be the first member, without spaces.
    // The closing quote keeps "12" from matching a level "123".
    const std::string begin = "{\"id\":\"" + std::string(levelId) + "\"";
    for (const std::string_view folder : {"levels", "backend/levels"}) {
        for (const std::string& file : Resources::List(folder, ".json")) {
            std::string text;
            if (Resources::Read(file, text) || !text.starts_with(begin))
                continue;
            // A matching file that can't be parsed ends the search without a level.
            Result<Level> level = FromJson<Level>(text);
            return level ? std::optional(std::move(*level)) : std::nullopt;
        }
    }
    return std::nullopt;
}

} // namespace

RequestResult<PlayLevelResponse> InPlaceOf(RequestResult<PlayLevelResponse> response, std::string_view levelId) {
    constexpr int NotModified = 304;
    if (!response.failure || !response.failure->IsOutOfReach())
        return response;
    std::optional<Level> level = Find(levelId);
    if (!level)
        return response;
    PlayLevelResponse shipped;
    shipped.level = std::move(*level);
    shipped.level.isKingdom = true;
    shipped.level.validation.reset(); // removes the solution, because hints must be paid for
    shipped.userLevelData.emplace().id = levelId;
    return {.success = RequestSuccessInfo<PlayLevelResponse>{{response.failure->uri, NotModified, {}}, shipped}};
}

Task<RequestResult<PlayLevelResponse>> InPlaceOf(Component& client, Task<RequestResult<PlayLevelResponse>> response,
                                                 std::string levelId) {
    auto result = co_await WithFallback(client, std::move(response), [levelId] {
        // An empty failure stands for the missing response. It has to count as out of reach, or no
        // level is looked up.
        auto shipped = InPlaceOf({.failure = RequestFailureInfo()}, levelId);
        return shipped.success ? std::optional(std::move(shipped)) : std::nullopt;
    });
    co_return InPlaceOf(std::move(result), levelId);
}

} // namespace warren::ShippedLevels
