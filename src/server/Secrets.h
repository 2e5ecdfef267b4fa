#pragma once

#include <string>
#include <string_view>

// Random ids and tokens, and the hashes by which secrets are stored.
namespace warren::Secrets {

// A random id for a record: 24 hexadecimal digits.
std::string NewId();

// A random code of six capital letters and digits, short enough to be typed.
std::string NewSharingToken();

// A random secret that proves who its holder is, such as a session's cookie.
std::string NewToken();

// The form in which a token is stored. It is long and random, so a plain hash is enough.
std::string Hash(std::string_view token);

// The form in which a password is stored: salted, and hashed so slowly that trying many takes long. Takes about 40 ms.
std::string HashPassword(std::string_view password, std::string_view salt);

// Reserves memory for hashing passwords, because allocating it each time takes longer than the hashing itself. Must be
// called before anything else uses OpenSSL.
void KeepMemory();

} // namespace warren::Secrets
