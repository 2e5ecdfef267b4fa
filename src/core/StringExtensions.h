#pragma once

#include "engine/Reproducible.h"

#include <string>
#include <string_view>

// Lengths are in UTF-16 units, for compatibility with other devices and the backend.
namespace warren::StringExtensions {

std::string Bracketed(std::string_view text);

// Adds colour markup. The colour is RRGGBB, with or without "#".
std::string Colored(std::string_view text, std::string_view color);

// Removes everything between < and >, even if it isn't markup.
std::string StripColor(std::string_view text);

// Never cuts a character in half: if the last one doesn't fit, it is left out.
std::string Truncate(std::string_view text, size_t maxLength, bool includeEllipses);

std::string Remove(std::string_view text, std::string_view part);

// "levelId" becomes "level_id", and "ABCDef" becomes "a_bc_def". JSON keys are derived with it, so the results must not
// change.
std::string ToSnakeCase(std::string_view text);

// The result doesn't depend on the player's language, because names must be the same everywhere: Turkish, for example,
// has other rules for "I".
std::string ToLower(std::string_view text);

std::string FirstLetterToUpper(std::string_view text);

// Converts the first letter to upper case and all others to lower case.
std::string ToUpperFirstLetter(std::string_view text);

// Catches typing errors only. Whether the address exists can only be found out by sending an e-mail.
bool IsValidEmail(std::string_view text);

// Indents the JSON. Throws if it is invalid.
std::string ToPrettyJSON(std::string_view text);

// A strict check for new accounts. Mail programs also accept names, comments and lists of addresses, but then the same
// address could be written in many ways.
bool IsPlainEmail(std::string_view text);

bool ContainsWhitespace(std::string_view text);

// Removes white space at both ends.
std::string Trim(std::string_view text);

// Whether the text has no visible characters, only spaces, joiners and the like.
bool IsInvisible(std::string_view text);

// Removes all characters outside the basic multilingual plane, such as most emoji.
std::string TrimEmojis(std::string_view text);

struct Host {
    std::string name;
    int port = 0;
};

// Parses "name:port". A text without a port, or with several colons, is a name with the default port.
Host ParseHost(std::string_view text, int defaultPort);

// HMAC-SHA-256, encoded in Base64.
std::string ToSHA256(std::string_view text, std::string_view key);

// MD5, encoded in Base64. Only for checksums that other systems require, never for secrets.
std::string ToMD5(std::string_view text);

// Replaces the path of the data folder by "data:/" for log lines, because it may contain the player's name.
std::string ShortenPersistentDataPath(std::string_view text);

// For text that is sent to others: replaces the data folder by "data:/", and the player's home folder by "~".
std::string HidePlayersFolders(std::string_view text);

// Letters and digits. Takes one number from the generator for each character.
std::string RandomAlphaNumericString(int length, Random& random);

// Letters and digits from the system's secure random generator, suitable for tokens.
std::string RandomAlphaNumericString(int length);

} // namespace warren::StringExtensions
