#pragma once

#include <filesystem>
#include <string>

namespace warren {

// The latest letter whose name begins so: whoever signs up gets one for each address that he tries. Empty for none.
std::filesystem::path LetterFile(const std::filesystem::path& dataFolder, const std::string& name);

// Does what a player does with that letter: follows its link, and gives his password if he is asked for it. Returns
// what the browser shows then.
std::string FollowEmailLink(const std::filesystem::path& dataFolder, const std::string& name,
                            const std::string& password = "correct horse");

// The password that such a page shows; empty when it shows none.
std::string PasswordOn(const std::string& page);

} // namespace warren
