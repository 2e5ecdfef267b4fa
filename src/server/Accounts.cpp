#include "server/Accounts.h"

#include "core/StringExtensions.h"
#include "engine/Utf16.h"
#include "server/EasyPasswords.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/TryLimits.h"
#include "server/VisibleText.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace warren::Accounts {

namespace {

[[noreturn]] void RefusePrivateName() {
    throw Refusal{400, "Errors/PRIVATE_USERNAME", RequestError::Code::InvalidCharacter};
}

bool MayBePassword(const std::string& text) {
    constexpr size_t Shortest = 8;
    constexpr size_t Longest = 64;
    const size_t length = ToUtf16(text).size();
    return length >= Shortest && length <= Longest;
}

} // namespace

std::string CheckName(const std::string& sent) {
    std::string name = StringExtensions::Trim(VisibleText(sent));
    if (StringExtensions::IsInvisible(name) || ToUtf16(name).size() > Players::LongestName)
        throw Refusal{400, "Errors/LENGTH_USERNAME", RequestError::Code::InvalidLength};
    // Names are shown as rich text.
    const bool isPlain = std::none_of(
        name.begin(), name.end(), [](unsigned char letter) { return letter < ' ' || letter == '<' || letter == '>'; });
    if (!isPlain)
        throw Refusal{400, "Errors/CHARACTER_USERNAME", RequestError::Code::InvalidCharacter};
    if (StringExtensions::IsPlainEmail(name))
        RefusePrivateName();
    return name;
}

void CheckNewPassword(const std::string& password, const std::string& name, const std::string& email) {
    if (!MayBePassword(password))
        throw Refusal{400, "Errors/LENGTH_PASSWORD", RequestError::Code::InvalidLength};
    if (Players::IsSameName(name, password))
        RefusePrivateName();
    if (IsEasyToGuess(password, name, email))
        throw Refusal{400, "Errors/EASY_PASSWORD"};
}

void CheckIsNotPassword(const Call& call, const std::string& name) {
    if (MayBePassword(name) && !Passwords::Stored(call, call.userId).empty() &&
        Passwords::IsOwn(call, Players::Asking(call), name))
        RefusePrivateName();
}

std::string CheckEmail(const std::string& sent) {
    if (!StringExtensions::IsPlainEmail(sent))
        throw Refusal{400, "Errors/INVALID_EMAIL"};
    return Players::StoredEmail(sent);
}

void CheckIsFree(const Call& call, const std::string& email) {
    if (!call.limits.addresses.Try(call.request.network))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    if (!Players::FindOwner(call, email).empty())
        throw Refusal{400, "Errors/EMAIL_TAKEN"};
    call.limits.addresses.Forgive(call.request.network); // a school may be large
}

std::string HashNewPassword(const Call& call, const std::string& password, const std::string& email) {
    if (!call.limits.newPasswords.Try(call.request.network + " " + email))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    return Passwords::Hash(call, password, email);
}

void CheckIsOnlyHis(const Call& call, const std::string& email, const std::string& password,
                    const std::string& userId) {
    const std::string account = Players::FindAccount(call, email, password);
    if (!account.empty() && account != userId)
        throw Refusal{400, "Errors/HAS_ACCOUNT"};
}

std::string GuestWhoAsks(const Call& call) {
    return !call.userId.empty() && Players::Asking(call).IsGuest() ? call.userId : std::string();
}

void LetIn(const Call& call) {
    if (!call.limits.newcomers.Try(call.request.network))
        call.Pause([] { std::this_thread::sleep_for(std::chrono::seconds(1)); });
}

} // namespace warren::Accounts
