/*
 * Shared names that tie a tab to its content class in AddMenuPages and to its position in
 * TabbedPageContent. Tabs are found by comparing this text, so use the constants instead of
 * retyping a name, and keep the values distinct.
 */
#pragma once

#include <string_view>

namespace warren {

// The names of the templates for the tabs of the menu's pages.
struct SubPageData {
    static constexpr std::string_view MyItemsPageData = "my_items_page";
    static constexpr std::string_view PlayerItemsPageData = "player_items_page";
    static constexpr std::string_view MyLevelsPageData = "my_levels_page";
    static constexpr std::string_view LevelsPageData = "player_levels_page";
    static constexpr std::string_view FollowersPageData = "followers_page";
    static constexpr std::string_view FollowingPageData = "following_page";
    static constexpr std::string_view MarketPageData = "market_page";
    static constexpr std::string_view KingdomPageData = "kingdom_page";
    static constexpr std::string_view CommunityPageData = "community_page";
};

} // namespace warren
