#pragma once

#include <string>
#include <string_view>

// The names of players without an account. The backend derives them from the player's id, and the game doesn't show
// them.
namespace warren::GuestName {

std::string Make(std::string_view userId);
bool IsMade(std::string_view name);

} // namespace warren::GuestName
