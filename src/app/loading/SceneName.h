/*
 * Keeps scene names in one place, as constants under which Scenes.cpp registers the scenes; inline
 * gives all includers the same definition.
 */
#pragma once

#include <string_view>

namespace warren::SceneName {

inline constexpr std::string_view Splash = "SplashScene";
inline constexpr std::string_view KingdomLobby = "KingdomLobbyScene";
inline constexpr std::string_view RealmLobby = "RealmLobbyScene";
inline constexpr std::string_view KingdomPlay = "KingdomPlayScene";
inline constexpr std::string_view CommunityPlay = "CommunityPlayScene";

} // namespace warren::SceneName
