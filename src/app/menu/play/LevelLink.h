#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace warren::LevelLink {

// The sharing token in whatever a player pastes: the token itself, a page of the website ("https://HOST/l/TOKEN") or a
// link of the game ("warren://play/TOKEN"). None when it leads to no level.
std::optional<std::string> ReadSharingToken(std::string_view text);

} // namespace warren::LevelLink
