#pragma once

#include <string>

// Each server has a login of its own; there was a time when one served for all.
namespace warren::LoginMigration {

// That one goes to the server for which it was made: the last that was played on. `joined` is the one that is about to
// be joined, if any.
void TellApart(const std::string& joined);

} // namespace warren::LoginMigration
