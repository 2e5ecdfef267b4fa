#pragma once

#include <string>
#include <string_view>

// Whoever has no account yet is told apart by a name that the backend made from his id. It is nothing to read.
namespace warren::GuestName {

std::string Make(std::string_view userId);
bool IsMade(std::string_view name);

} // namespace warren::GuestName
