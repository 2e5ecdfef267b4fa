/*
 * Holds the profile that the header and the tabs read, and keeps it up to date while the page is
 * open. OnCreate fills it with the current player, Configure may replace it, and OnStart then
 * shows it, so Configure belongs before OnStart. Later changes to follows, items and news first
 * update the stored profile and then the texts of the header. The follow button only sends a
 * request; its look changes when the follow manager announces the change.
 */
#include "app/menu/profile/ProfilePageContent.h"

#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SubPageData.h"
#include "app/menu/UserExtensions.h"
#include "app/menu/items/Shop.h"
#include "app/menu/profile/ProfileHeader.h"
#include "backend/accounts/UserRecordManagers.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "backend/social/RemoteUserFollowManager.h"
#include "core/IntExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "engine/RecordJson.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/PageClasses.h"
#include "shell/menu/ZBPageData.h"
#include "shell/session/AccountWatch.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/panels/ActivityView.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

void ProfilePageContent::OnCreate() {
    TabbedPageContent::OnCreate();
    staticTitleText = true;
    // Built from local data, so the own profile can be shown without waiting for a request. Level,
    // wins and gold aren't part of it; ShowAchievements fetches them.
    _profile.user = ToZiduzezoUser(User::Current(), UserData::Current());
    _profile.userData = UserData::Current();
    _profile.userAppData.text = ToJson(ZBPUserAppData::Current());
    _header = &Owner().AddComponent<ProfileHeader>();
    _shop = &Shop::AddTo(*this);
    _followButton = &Child<Button>(*this, "follow");
    _followingChanged = ListenWhileAlive(
        *this, AppOf(*this).Client<RemoteUserFollowManager>().onFollowingChanged,
        [this](const std::string& target, bool isFollowing) { OnFollowingChanged(target, isFollowing); });
    NameTabs();
}

SubPageContent* ProfilePageContent::DisplayOwnLevels(PulloutMenu& menu) {
    auto* profile = PulloutMenuExtensions::LoadPage<ProfilePageContent>(menu, ZBPageData::ZBPProfilePageData());
    // LoadPage returns null if the profile page wasn't loaded, and this is passed on to the
    // caller.
    return profile ? profile->SelectSubPageData(SubPageData::MyLevelsPageData) : nullptr;
}

void ProfilePageContent::Configure(const GetProfileResponse& profile) {
    _profile = profile;
    // The tabs named in OnCreate were those of the current player. The new profile may be another
    // player's, who gets the plain levels tab.
    NameTabs();
}

// Sets the tabs. On the player's own profile, one of them lets the player edit levels, if the program includes the
// builder.
void ProfilePageContent::NameTabs() {
    const PageClasses& pages = AppOf(*this).Pages();
    const bool canBuild = IsCurrentUserProfile() && pages.Has(SubPageData::MyLevelsPageData);
    SetTabs(pages,
            {SubPageData::PlayerItemsPageData, canBuild ? SubPageData::MyLevelsPageData : SubPageData::LevelsPageData,
             SubPageData::FollowersPageData, SubPageData::FollowingPageData});
}

void ProfilePageContent::OnStart() {
    TabbedPageContent::OnStart();
    _header->Configure(_profile);
    UserExtensions::ShowUsername(GetPulloutPage()->TitleText(), _profile.user);
    _followButton->Owner().SetActive(!IsCurrentUserProfile());
    SetPlayerIsFollowing(_profile.user.isFollowing);
    _news = ListenWhileAlive(*this, AppOf(*this).Client<AccountWatch>().onNews, [this] { OnNews(); });
    // Runs last and on its own, so the rest of the page is already filled while the request is
    // under way.
    StartRoutine(ShowAchievements());
}

// Fetches the current player's level and wins, because the game doesn't count them.
Routine ProfilePageContent::ShowAchievements() {
    if (IsCurrentUserProfile()) {
        const auto response = co_await AppOf(*this).Client<RemoteUserDataManager>().GetProfile(_profile.user.id, this);
        if (response.success) {
            // Copies just these three fields. Replacing the whole profile would overwrite counts
            // that have changed during the request.
            const GetProfileResponse& known = response.success->responseObject;
            _profile.level = known.level;
            _profile.wonLevelsCount = known.wonLevelsCount;
            _profile.goldFoundCount = known.goldFoundCount;
        }
    }
    // Another player's profile arrives with these values through Configure. If the request fails,
    // the stored level is tested as it was.
    if (_profile.level.reached > 0)
        _header->ShowAchievements(_profile);
}

// Updates the player's own profile, because others may have followed the player or bought an item.
void ProfilePageContent::OnNews() {
    // UserData::Current() belongs to the current player, so it must not replace the counts of
    // somebody else's profile.
    if (!IsCurrentUserProfile())
        return;
    _profile.userData = UserData::Current();
    _header->UpdateCountTexts(_profile.userData);
}

// Adjusts the stored count without a new request: 12 items become 11.
void ProfilePageContent::OnItemSold() {
    --_profile.userData.itemsCount;
    _header->UpdateCountTexts(_profile.userData);
}

void ProfilePageContent::SetPlayerIsFollowing(bool isFollowing) {
    _profile.user.isFollowing = isFollowing;
    // Ignores the second click of a double click, because the button now does the opposite.
    GetComponent<Element>()->GetCanvas()->lastPress.Forget();
    // Each call adds a handler with the opposite action fixed in it. Without the removal of the
    // former one, a click after a change would send both a follow and an unfollow.
    _followButton->onClick.Clear();
    _followButton->onClick.AddForever([this, isFollowing] { StartRoutine(ChangeFollowing(!isFollowing)); });
    Child<Label>(*_followButton, "text").SetTerm(isFollowing ? "UNFOLLOW" : "FOLLOW");
    if (isFollowing)
        ButtonExtensions::MakeButterButton(*_followButton);
    else
        ButtonExtensions::MakeGoldButton(*_followButton);
}

// Sends the request and shows a failure, but leaves the button and the count alone. Those change
// in OnFollowingChanged, so they also follow changes made elsewhere in the program.
Routine ProfilePageContent::ChangeFollowing(bool isFollowing) {
    RemoteUserFollowManager& follows = AppOf(*this).Client<RemoteUserFollowManager>();
    // Lives in the coroutine's frame, so the activity view is held across the await and released
    // however the routine ends.
    const ActivityView::Guard busy = ActivityView::Display(GetPulloutMenu()->Owner());
    const std::string& player = _profile.user.id;
    const auto response = co_await (isFollowing ? follows.Follow(player) : follows.Unfollow(player));
    if (response.failure)
        Toast::DisplayFailure(*response.failure);
}

// The event is raised for other players too, so those that aren't shown are ignored.
void ProfilePageContent::OnFollowingChanged(const std::string& targetUserId, bool isFollowing) {
    if (targetUserId != _profile.user.id)
        return;
    SetPlayerIsFollowing(isFollowing);
    int32_t& followers = _profile.userData.followersCount;
    // Adds in 64 bits, so the step itself can't overflow, and converts the result back: 10
    // followers become 11 or 9.
    followers = IntExtensions::ToInt32(int64_t{followers} + (isFollowing ? 1 : -1));
    _header->UpdateCountTexts(_profile.userData);
}

} // namespace warren
