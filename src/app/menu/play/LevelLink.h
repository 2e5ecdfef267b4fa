#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace warren::LevelLink {

// Finds the sharing token in text that a player has pasted: the token itself, a page of the website
// ("https://HOST/l/TOKEN") or a link of the game ("warren://play/TOKEN"). Empty if there is none.
std::optional<std::string> ReadSharingToken(std::string_view text);

} // namespace warren::LevelLink
