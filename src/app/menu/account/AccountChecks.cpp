/*
 * Validates form fields one rule at a time and returns the first broken rule, with the field to
 * correct. An empty result means that the input passed. The checks for new values start with the
 * basic ones, so an empty field is reported as missing and not as too short.
 */
#include "app/menu/account/AccountChecks.h"

#include "core/StringExtensions.h"
#include "engine/Utf16.h"
#include "ui/TextField.h"

namespace warren::AccountChecks {

ValidationError CheckEmail(TextField& email) {
    email.SetText(StringExtensions::Trim(email.Text()));
    if (email.Text().empty())
        return {"Errors/MISSING_EMAIL", &email};
    if (!StringExtensions::IsValidEmail(email.Text()))
        return {"Errors/INVALID_EMAIL", &email};
    return {};
}

ValidationError CheckNewEmail(TextField& email) {
    if (auto error = CheckEmail(email))
        return error;
    if (!StringExtensions::IsPlainEmail(email.Text()))
        return {"Errors/INVALID_EMAIL", &email};
    return {};
}

ValidationError CheckUsername(TextField& username) {
    // Emoji go first: "Bun", a space and an emoji become "Bun " and then "Bun". Trimming first
    // would leave the space.
    username.SetText(StringExtensions::Trim(StringExtensions::TrimEmojis(username.Text())));
    if (username.Text().empty())
        return {"Errors/MISSING_USERNAME", &username};
    if (ToUtf16(username.Text()).size() > UsernameMaxLength)
        return {"Errors/LENGTH_USERNAME", &username};
    return {};
}

// The text is not trimmed, so spaces are part of a password.
ValidationError CheckPassword(TextField& password) {
    if (password.Text().empty())
        return {"Errors/MISSING_PASSWORD", &password};
    return {};
}

ValidationError CheckNewPassword(TextField& password, TextField& confirmation) {
    if (auto error = CheckPassword(password))
        return error;
    // Both limits are allowed: 8 and 64 units pass, 7 and 65 do not. A character outside the basic
    // plane counts as two.
    const size_t length = ToUtf16(password.Text()).size();
    if (length < PasswordMinLength)
        return {"Errors/LENGTH_PASSWORD_MIN", &password};
    if (length > PasswordMaxLength)
        return {"Errors/LENGTH_PASSWORD_MAX", &password};
    if (confirmation.Text().empty())
        return {"Errors/CONFIRM_PASSWORD", &confirmation};
    if (confirmation.Text() != password.Text())
        return {"Errors/CONFIRM_PW_MISMATCH", &confirmation};
    return {};
}

} // namespace warren::AccountChecks
