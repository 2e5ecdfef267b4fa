/*
 * Lists the published levels of the player whose profile is shown, with the gold that has been
 * found in each. FetchData combines two responses, the level index and the progress, and the
 * delegate methods build rows from the stored results. Pressing a row starts a routine that plays
 * the level by its sharing token. The page must be a tab of a ProfilePageContent, from which it
 * takes the player.
 */
#include "app/menu/profile/PlayerLevelsPageContent.h"

#include "app/menu/play/ProgressCells.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "backend/kingdom/RemoteLevelPackManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/UserAppSession.h"
#include "shell/App.h"
#include "shell/levels/GameplayScene.h"
#include "shell/links/DeepLinks.h"
#include "shell/menu/PageLoader.h"
#include "ui/Child.h"
#include "ui/Element.h"

#include <algorithm>
#include <functional>

namespace warren {

void PlayerLevelsPageContent::OnCreate() {
    SubPageContent::OnCreate();
    _list = &Child<ScrollList>(*this, "list");
    _loader = &Owner().AddComponent<PageLoader>();
    _loader->fetch = [this] { return FetchData(); };
    // Passes no callback for further pages, because the whole index comes in one response.
    _loader->ShowIn(*_list, *this);
}

void PlayerLevelsPageContent::OnStart() {
    SubPageContent::OnStart();
    _loader->Begin();
}

Routine PlayerLevelsPageContent::FetchData() {
    // A copy, so that both requests and the code after each await don't depend on the profile page
    // keeping its data unchanged.
    const std::string builder = static_cast<ProfilePageContent*>(GetTabbedPageContent())->Profile().user.id;
    App& app = AppOf(*this);
    auto progressRequest = app.Client<RemoteLevelPackManager>().GetBuilderLevelPackProgress(builder, this);
    const auto levels = co_await app.Client<ZBPRemoteLevelManager>().GetPublishedBuilderLevelIndex(builder, this);
    const auto progress = co_await std::move(progressRequest);
    // The two results are handled independently. If only the progress fails, the levels are still
    // listed, with the gold counts known before.
    if (progress.success)
        _goldFoundByLevelId = progress.success->responseObject.goldFoundByLevelId;
    if (levels.success) {
        _levels.clear();
        for (const auto& [id, level] : levels.success->responseObject)
            _levels.push_back(level);
        // Sorts by descending publication time: times 5, 9, 5 become 9, 5, 5. Being stable, it
        // leaves levels with equal times in the order of the index.
        std::ranges::stable_sort(_levels, std::greater(), &BuilderLevelIndex::publishedAt);
        Child<Element>(*this, "nothing").Owner().SetActive(_levels.empty());
    }
    // Reports one failure at most; that of the levels comes before that of the progress.
    if (const auto& failure = levels.failure ? levels.failure : progress.failure)
        _loader->Fail(*failure);
    ScrollListExtensions::ReloadDataWithDeselect(_list);
    // Must follow the reload, because the row to scroll to is an index into the new list.
    if (!_loader->KeepsPlace())
        ShowCurrentLevel();
}

// Scrolls to the level that is being played, if it is in the list.
void PlayerLevelsPageContent::ShowCurrentLevel() {
    const auto* play = GetScene().Find<GameplayScene>();
    const auto current = std::ranges::find(_levels, play ? play->LevelId() : std::string(), &BuilderLevelIndex::id);
    if (current != _levels.end())
        BeginAtRow(*_list, static_cast<int>(current - _levels.begin()));
}

// Takes the token by value, because the coroutine outlives the call that starts it. The event is
// recorded only if PlaySharedLevel returns true.
Routine PlayerLevelsPageContent::OnLevelPressed(std::string sharingToken) {
    const ZiduzezoUser builder = static_cast<ProfilePageContent*>(GetTabbedPageContent())->Profile().user;
    if (co_await AppOf(*this).Links().PlaySharedLevel(std::move(sharingToken), "builder"))
        UserAppSession::AddButtonPressEvent("PLAY_BUILDER_LEVEL_CELL",
                                            {{"ownerId", builder.id}, {"usernameDisplay", builder.usernameDisplay}});
}

int PlayerLevelsPageContent::GetNumberOfCells(ScrollList&) {
    return static_cast<int>(_levels.size());
}

float PlayerLevelsPageContent::GetCellViewSize(ScrollList& list, int) {
    return list.HeightOf("published_level_row");
}

CellView& PlayerLevelsPageContent::GetCellView(ScrollList& list, int dataIndex) {
    const BuilderLevelIndex& level = _levels[static_cast<size_t>(dataIndex)];
    LevelProgress progress;
    progress.id = level.id;
    progress.name = level.name;
    // A level without an entry keeps the default count of LevelProgress.
    if (const int32_t* gold = _goldFoundByLevelId.Find(level.id))
        progress.goldFoundCount = *gold;
    auto& cell = list.TakeCell<LevelProgressCell>("published_level_row");
    // Captures a copy of the token instead of a reference to the level, because the next fetch
    // rebuilds _levels.
    cell.Configure(progress, false, false, [this, token = level.sharingToken] { StartRoutine(OnLevelPressed(token)); });
    return cell;
}

} // namespace warren
