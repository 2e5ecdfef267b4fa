#include "app/App.h"
#include "app/Toast.h"
#include "app/lobbies/ZBPSceneTransitioner.h"
#include "app/modals/OutOfPlays.h"
#include "backend/kingdom/KingdomContext.h"
#include "ui/panels/ActivityView.h"

#include <utility>

namespace warren {

Task<RequestResult<PlayLevelResponse>> App::PlayKingdomLevel(std::string levelId) {
    const ActivityView::Guard busy = ActivityView::DisplayOverAll(_interface.FrontCanvas());
    auto result = co_await OutOfPlays::Ask<PlayLevelResponse>(
        [this, levelId] { return _server.levelManager.PlayKingdomLevel(levelId, nullptr); });
    if (result.success)
        TransitionToKingdomPlayScene(result.success->responseObject);
    co_return result;
}

Task<RequestResult<PlayLevelResponse>> App::PlayRealmLobby(std::string realmId) {
    const ActivityView::Guard busy = ActivityView::DisplayOverAll(_interface.FrontCanvas());
    auto result = co_await _server.realmManager.PlayLobby(std::move(realmId), nullptr);
    if (result.success)
        ZBPSceneTransitioner::TransitionToRealmLobbyScene(result.success->responseObject);
    else if (result.failure)
        Toast::DisplayFailure(*result.failure);
    co_return result;
}

// How far the player has come is nice to know there; without it the lobby shows what was known before.
Task<RequestResult<PlayLevelResponse>> App::PlayKingdomLobby(bool displayPullout) {
    const ActivityView::Guard busy = ActivityView::DisplayOverAll(_interface.FrontCanvas());
    auto result = co_await _server.kingdomManager.PlayLobby(KingdomContext::Instance().kingdomIndex.id, nullptr);
    if (!result.success)
        co_return result;
    if (User::IsLoggedIn())
        (void)co_await _server.kingdomManager.GetKingdomProgress(nullptr);
    ZBPSceneTransitioner::TransitionToKingdomLobbyScene(result.success->responseObject, displayPullout);
    co_return result;
}

} // namespace warren
