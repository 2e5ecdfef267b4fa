#pragma once

#include <string>

// Gives each server its own login. Older versions used one login for all servers.
namespace warren::LoginMigration {

// Moves the old login to the server that it belongs to: the one that was used last. `joined` is the address of the
// server that is about to be joined; empty if there is none.
void SeparateLogins(const std::string& joined);

} // namespace warren::LoginMigration
