/*
 * Names the scenes in one place as compile-time constants, so that code which registers or opens a
 * scene can share one spelling instead of repeating the text.
 */
#pragma once

#include <string_view>

namespace warren::SceneName {

inline constexpr std::string_view Splash = "SplashScene";
inline constexpr std::string_view KingdomLobby = "KingdomLobbyScene";
inline constexpr std::string_view RealmLobby = "RealmLobbyScene";
inline constexpr std::string_view KingdomPlay = "KingdomPlayScene";
inline constexpr std::string_view CommunityPlay = "CommunityPlayScene";
inline constexpr std::string_view Spectate = "SpectateScene";
inline constexpr std::string_view Encounter = "EncounterScene";

} // namespace warren::SceneName
