#pragma once

#include "ui/ValidationError.h"

#include <cstddef>

namespace warren {

class TextField;

// What can be wrong with the fields of an account, found before anything is sent. Lengths are in UTF-16 units.
namespace AccountChecks {

inline constexpr size_t UsernameMaxLength = 32;
inline constexpr size_t PasswordMinLength = 8;
inline constexpr size_t PasswordMaxLength = 64;

// These leave in the field what is sent: no blanks around it, and no emoji in a name.
ValidationError CheckEmail(TextField& email);
ValidationError CheckNewEmail(TextField& email);
ValidationError CheckUsername(TextField& username);

ValidationError CheckPassword(TextField& password);
ValidationError CheckNewPassword(TextField& password, TextField& confirmation);

} // namespace AccountChecks

} // namespace warren
