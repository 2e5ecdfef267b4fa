#pragma once

#include <filesystem>
#include <string>

namespace warren {

// Returns the latest e-mail whose file name begins with `name`: players who sign up get one for each address that they
// try. Empty if there is none.
std::filesystem::path EmailFile(const std::filesystem::path& dataFolder, const std::string& name);

// Follows the link in the latest e-mail with this name like a player, and enters the password if the page asks for it.
// Returns the resulting page.
std::string FollowEmailLink(const std::filesystem::path& dataFolder, const std::string& name,
                            const std::string& password = "correct horse");

// Returns the new password that the page shows. Empty if it shows none.
std::string PasswordOn(const std::string& page);

} // namespace warren
