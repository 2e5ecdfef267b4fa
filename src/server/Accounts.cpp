#include "server/Accounts.h"

#include "core/StringExtensions.h"
#include "engine/Utf16.h"
#include "server/EasyPasswords.h"
#include "server/Players.h"
#include "server/VisibleText.h"

#include <algorithm>

namespace warren::Accounts {

namespace {

[[noreturn]] void RefusePrivateName() {
    throw Refusal{400, "Errors/PRIVATE_USERNAME", RequestError::Code::InvalidCharacter};
}

} // namespace

std::string CheckName(const std::string& sent) {
    std::string name = StringExtensions::Trim(VisibleText(sent));
    if (StringExtensions::IsInvisible(name) || ToUtf16(name).size() > Players::LongestName)
        throw Refusal{400, "Errors/LENGTH_USERNAME", RequestError::Code::InvalidLength};
    // Names are shown as rich text, where "<" and ">" would form tags.
    const bool isPlain = std::none_of(
        name.begin(), name.end(), [](unsigned char letter) { return letter < ' ' || letter == '<' || letter == '>'; });
    if (!isPlain)
        throw Refusal{400, "Errors/CHARACTER_USERNAME", RequestError::Code::InvalidCharacter};
    if (StringExtensions::IsPlainEmail(name))
        RefusePrivateName();
    return name;
}

void CheckNewPassword(const std::string& password, const std::string& name, const std::string& email) {
    constexpr size_t MinLength = 8;
    constexpr size_t MaxLength = 64;
    const size_t length = ToUtf16(password).size();
    if (length < MinLength || length > MaxLength)
        throw Refusal{400, "Errors/LENGTH_PASSWORD", RequestError::Code::InvalidLength};
    if (Players::IsSameName(name, password))
        RefusePrivateName();
    if (IsEasyToGuess(password, name, email))
        throw Refusal{400, "Errors/EASY_PASSWORD"};
}

std::string CheckEmail(const std::string& sent) {
    if (!StringExtensions::IsPlainEmail(sent))
        throw Refusal{400, "Errors/INVALID_EMAIL"};
    return Players::StoredEmail(sent);
}

std::vector<std::string> WithEmail(const Call& call, const std::string& email) {
    std::vector<std::string> ids;
    Rows accounts = call.data.Select("SELECT id FROM users WHERE user ->> 'email' = ? AND password IS NOT NULL", email);
    while (accounts.Next())
        ids.push_back(accounts.Text(0));
    return ids;
}

void CheckIsFree(const Call& call, const std::string& email) {
    if (!WithEmail(call, email).empty())
        throw Refusal{400, "Errors/EMAIL_TAKEN"};
}

void ProveEmail(const Call& call, const std::string& userId, const std::string& email) {
    Player player = Players::Load(call, userId);
    if (player.user.email != email) {
        // Keeps the previous address valid for devices that still log in with it.
        call.data.Run("INSERT INTO earlierAddresses (email, user) VALUES (?, ?) ON CONFLICT DO NOTHING",
                      player.user.email, userId);
        player.user.email = email;
        Players::Save(call, player);
    }
    call.data.Run("UPDATE users SET provenEmail = "
                  "iif(EXISTS (SELECT 1 FROM users WHERE provenEmail = ?1 AND id <> ?2), NULL, ?1) WHERE id = ?2",
                  email, userId);
}

} // namespace warren::Accounts
