#pragma once

#include "ui/ValidationError.h"

#include <cstddef>

namespace warren {

class TextField;

// Checks the fields of an account before anything is sent. Lengths are in UTF-16 units.
namespace AccountChecks {

inline constexpr size_t UsernameMaxLength = 32;
inline constexpr size_t PasswordMinLength = 8;
inline constexpr size_t PasswordMaxLength = 64;

// The checks of an address or a username also clean up the field's text: they trim it, and remove emoji from a
// username.
ValidationError CheckEmail(TextField& email);
ValidationError CheckNewEmail(TextField& email);
ValidationError CheckUsername(TextField& username);

ValidationError CheckPassword(TextField& password);
ValidationError CheckNewPassword(TextField& password, TextField& confirmation);

} // namespace AccountChecks

} // namespace warren
