#pragma once

#include <filesystem>
#include <string>

namespace warren {

// Does what a player does with the letter of that name: follows its link. Returns what the browser shows then.
std::string FollowLetter(const std::filesystem::path& dataFolder, const std::string& name);

// The password that such a page shows; empty when it shows none.
std::string PasswordOn(const std::string& page);

// Answers the letter of whoever has signed up. If it gives him another password, he has his own again after it.
void ConfirmAccount(const std::filesystem::path& dataFolder, const std::string& userId);

} // namespace warren
