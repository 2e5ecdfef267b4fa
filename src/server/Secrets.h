#pragma once

#include <string>
#include <string_view>

// What must not be guessed, and what must not be read in the database.
namespace warren::Secrets {

// 24 hexadecimal digits, for records.
std::string NewId();

// Six capital letters and digits, short enough to be typed.
std::string NewSharingToken();

// For whoever holds it to prove who he is.
std::string NewToken();

// How a token is stored. It is long and random, so a plain digest is enough.
std::string Hash(std::string_view token);

// How a password is stored: salted, and stretched so that trying many takes long. Takes some hundredths of a second.
std::string HashPassword(std::string_view password, std::string_view salt);

// For a program that does so often: to get the memory for it anew each time takes longer than the work. To be called
// before anything else uses OpenSSL.
void KeepMemory();

} // namespace warren::Secrets
