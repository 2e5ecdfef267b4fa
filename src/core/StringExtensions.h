#pragma once

#include "engine/Reproducible.h"

#include <string>
#include <string_view>

// Lengths count UTF-16 units, as other devices and the backend do.
namespace warren::StringExtensions {

std::string Bracketed(std::string_view text);

// Wraps the text in colour markup; the colour is written RRGGBB, with or without "#".
std::string Colored(std::string_view text, std::string_view color);

// Removes every <...>, whether it is markup or not.
std::string StripColor(std::string_view text);

// Never leaves half of a character: the cut comes before one that would not fit.
std::string Truncate(std::string_view text, size_t maxLength, bool includeEllipses);

std::string Remove(std::string_view text, std::string_view part);

// levelId gives level_id, ABCDef gives a_bc_def: these name JSON members and must not change.
std::string ToSnakeCase(std::string_view text);

// Not in the player's language: names must come out the same on a Turkish phone.
std::string ToLower(std::string_view text);

std::string FirstLetterToUpper(std::string_view text);

// The same, with all other letters in lower case.
std::string ToUpperFirstLetter(std::string_view text);

// Catches slips of the finger; whether the address exists only a mail can tell.
bool IsValidEmail(std::string_view text);

// The JSON text indented; an invalid one makes this throw.
std::string ToPrettyJSON(std::string_view text);

// What a new account may have: an address that can exist. Mail programs also take names, comments and lists, and so any
// number of forms of one address.
bool IsPlainEmail(std::string_view text);

bool ContainsWhitespace(std::string_view text);

// Without the blanks at both ends.
std::string Trim(std::string_view text);

// There is nothing to read in it: only blanks, joiners and the like.
bool IsInvisible(std::string_view text);

// Removes every character outside the basic multilingual plane, emoji included.
std::string TrimEmojis(std::string_view text);

struct Host {
    std::string name;
    int port = 0;
};

// "name:port"; a text without a port, or with several colons, is a name at the default port.
Host ParseHost(std::string_view text, int defaultPort);

// HMAC-SHA-256 in Base64.
std::string ToSHA256(std::string_view text, std::string_view key);

// MD5 in Base64: for checksums that others ask for, not for secrets.
std::string ToMD5(std::string_view text);

// For log lines: "data:/" in place of the data folder, whose path may hold the player's name.
std::string ShortenPersistentDataPath(std::string_view text);

// The same for what leaves this machine, also with "~" in place of the player's home.
std::string HidePlayersFolders(std::string_view text);

// Letters and digits, one draw each.
std::string RandomAlphaNumericString(int length, Random& random);

// The same from the system's secure source: fit for tokens.
std::string RandomAlphaNumericString(int length);

} // namespace warren::StringExtensions
