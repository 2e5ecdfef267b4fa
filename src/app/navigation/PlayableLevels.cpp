#include "app/navigation/PlayableLevels.h"

#include "app/modals/OutOfPlays.h"
#include "backend/ServerContext.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/User.h"
#include "core/DateTimeExtensions.h"
#include "core/Logger.h"
#include "level/LevelDefinition.h"
#include "shell/App.h"

namespace warren {

namespace {

// Marks an unplayable level as skipped, so that the backend offers it again only after all others.
Task<bool> MarkAsSkipped(App& app, const PlayLevelResponse& response, std::string fault) {
    Logger::Warn("App", "Level " + response.level.id + " is passed over: " + fault);
    if (!response.userLevelData)
        co_return false;
    UserLevelData data = *response.userLevelData;
    data.skippedAt = DateTimeHelper::NowISO8601String();
    const auto result = co_await app.Client<RemoteUserLevelDataManager>().UpdateUserLevelData(data, User::Current().id,
                                                                                              {"skippedAt"}, nullptr);
    co_return result.success.has_value();
}

} // namespace

std::string PlayableLevels::FaultOf(const Level& level) {
    const auto definition = level.LoadLevelDefinition();
    if (!definition)
        return definition.Error();
    return (*definition)->TileObjectWithName("rabbit") ? std::string() : "it has no rabbit";
}

RequestFailureInfo PlayableLevels::DamagedLevel() {
    return RequestFailureInfo::Refusal(422, ServerContext::Instance().Localized("Errors/DAMAGED_LEVEL"));
}

// Skips damaged levels, but only a few, because each takes a request.
Task<RequestResult<CommunityPlayLevelResponse>> PlayableLevels::FetchNext(App& app, std::string filter) {
    constexpr int MaxSkipped = 5;
    for (int skippedCount = 0; skippedCount < MaxSkipped; ++skippedCount) {
        auto result = co_await OutOfPlays::Ask<CommunityPlayLevelResponse>(
            app, [&] { return app.Client<ZBPRemoteLevelManager>().PlayCommunityLevel(filter, nullptr); });
        const std::string fault = result.success ? FaultOf(result.success->responseObject.level) : std::string();
        if (fault.empty())
            co_return result;
        co_await MarkAsSkipped(app, result.success->responseObject, fault);
    }
    co_return RequestResult<CommunityPlayLevelResponse>{.failure = DamagedLevel()};
}

} // namespace warren
