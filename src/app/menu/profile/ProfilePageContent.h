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

// A player: his rabbit, what he owns, and whom he knows. Unless another one is given it is the one who plays.
class ProfilePageContent final : public TabbedPageContent {
public:
    // To what the player has built himself. Null when something else is shown instead.
    static SubPageContent* DisplayOwnLevels(PulloutMenu& menu);

    void Configure(const GetProfileResponse& profile);
    const GetProfileResponse& Profile() const { return _profile; }
    bool IsCurrentUserProfile() const { return _profile.user.id == User::Current().id; }

    // Somebody has bought an item of the player.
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
    Routine ShowDeeds();

    GetProfileResponse _profile;
    ProfileHeader* _header = nullptr;
    Button* _followButton = nullptr;
    Shop* _shop = nullptr;
    Subscription _followingChanged;
    Subscription _news;
};

} // namespace warren
