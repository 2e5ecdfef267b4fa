/*
 * Lists the levels that the player played recently, each with its builder, its gold and a button
 * to play it again. OnStart() sets up the loader, FetchData() stores the answer in _response, and
 * Show() builds the rows from it.
 */
#include "app/menu/play/RecentlyPlayedPageContent.h"

#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SubPageData.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/UserExtensions.h"
#include "app/menu/play/ProgressCells.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/Login.h"
#include "backend/records/UserAppSession.h"
#include "engine/ComponentCast.h"
#include "engine/RecordJson.h"
#include "shell/App.h"
#include "shell/links/DeepLinks.h"
#include "shell/menu/PageLoader.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"
#include "ui/ScrollList.h"
#include "ui/pullout/PulloutPage.h"

#include <utility>

namespace warren {

void RecentlyPlayedPageContent::OnStart() {
    PulloutPageContent::OnStart();
    // This page is opened from the community tab, so going back selects that tab instead of the
    // one that the play page would show by itself.
    GetPulloutPage()->DisplayBackButton(*ZBPageData::PlayPageData(), {}, [](PulloutPageContent& page) {
        if (auto* play = ComponentCast<TabbedPageContent>(page))
            play->SelectSubPageData(SubPageData::CommunityPageData);
    });
    _loader = &Owner().AddComponent<PageLoader>();
    // Must be set before Begin(), which starts the loading.
    _loader->fetch = [this] { return FetchData(); };
    _loader->Begin();
}

Routine RecentlyPlayedPageContent::FetchData() {
    auto result = co_await AppOf(*this).Client<ZBPRemoteLevelManager>().GetRecentlyPlayed(this);
    if (!result.success) {
        _loader->OfferAnotherAttempt(*result.failure);
        co_return;
    }
    // Kept in a member, because the row callback in Show() reads it by index and may run after
    // this routine has ended.
    _response = std::move(result.success->responseObject);
    Show();
}

void RecentlyPlayedPageContent::Show() {
    Child<Element>(*this, "nothing").Owner().SetActive(_response.IsEmpty());
    auto& list = Child<ScrollList>(*this, "list");
    list.Show<CellView>("recently_played_row", _response.levels.size(), [this](CellView& row, int index) {
        const Level& level = _response.levels[static_cast<size_t>(index)];
        // The owner arrives as JSON text. If it can't be parsed, the row shows an empty user and
        // its name does nothing when pressed.
        const Result<ZiduzezoUser> builder = FromJson<ZiduzezoUser>(level.owner.text);
        const int32_t* gold = _response.goldFoundCountByLevelId.Find(level.id);
        Child<Label>(row, "Text").SetText([id = level.id, name = level.name] {
            return KingdomContext::Instance().GetDisplayNameForLevel(id, name);
        });
        UserExtensions::ShowUsername(Child<Label>(row, "builder"), builder ? *builder : ZiduzezoUser());
        auto& profile = Child<GraphicButton>(row, "builder");
        // Cleared even if there is no builder, so that a row never keeps the listener of a level
        // it showed before.
        profile.onClick.Clear();
        if (builder)
            profile.onClick.AddForever([this, builder = *builder] { OnUsernamePressed(builder); });
        // A level without an entry in the map counts as having no gold found.
        SetGoldFoundCount(row, gold ? *gold : 0);
        auto& play = Child<Button>(row, "PlayButton");
        play.onClick.Clear();
        // Holds a copy of the token, so the button doesn't depend on _response staying the same.
        play.onClick.AddForever(
            [this, token = level.sharingToken] { (void)AppOf(*this).Links().PlaySharedLevel(token); });
    });
}

void RecentlyPlayedPageContent::OnUsernamePressed(const ZiduzezoUser& user) {
    // The event is recorded once the profile has arrived, with the display name from that profile
    // and not the one in the list.
    PulloutMenuExtensions::FetchAndDisplayProfile(*this, user.id, [](const GetProfileResponse& profile) {
        UserAppSession::AddButtonPressEvent(
            "USERNAME", {{"location", "RECENTLY_PLAYED"}, {"usernameDisplay", profile.user.usernameDisplay}});
    });
}

} // namespace warren
