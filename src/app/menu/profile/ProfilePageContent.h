#pragma once

#include "app/menu/TabbedPageContent.h"
#include "backend/records/Login.h"
#include "engine/Event.h"

namespace warren {

class Button;
class ProfileHeader;
class PulloutMenu;
class Shop;
class SubPageContent;

// The page of a player: rabbit, items, levels and followers. Shows the current player unless Configure() is called.
class ProfilePageContent final : public TabbedPageContent {
public:
    // Opens the tab with the player's own levels. Null if another page is shown instead.
    static SubPageContent* DisplayOwnLevels(PulloutMenu& menu);

    void Configure(const GetProfileResponse& profile);
    const GetProfileResponse& Profile() const { return _profile; }
    bool IsCurrentUserProfile() const { return _profile.user.id == User::Current().id; }

    // Call this after the current player has bought an item of the shown player.
    void OnItemSold();

    Shop& GetShop() const { return *_shop; }

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override {
        _followingChanged.End();
        _news.End();
    }

private:
    void NameTabs();
    void OnFollowingChanged(const std::string& targetUserId, bool isFollowing);
    void SetPlayerIsFollowing(bool isFollowing);
    Routine ChangeFollowing(bool isFollowing);
    void OnNews();
    Routine ShowAchievements();

    GetProfileResponse _profile;
    ProfileHeader* _header = nullptr;
    Button* _followButton = nullptr;
    Shop* _shop = nullptr;
    Subscription _followingChanged;
    Subscription _news;
};

} // namespace warren
