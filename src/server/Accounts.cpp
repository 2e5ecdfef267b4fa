#include "server/Accounts.h"

#include "core/StringExtensions.h"
#include "engine/Utf16.h"
#include "server/EasyPasswords.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Room.h"
#include "server/TryLimits.h"
#include "server/VisibleText.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>
#include <vector>

namespace warren::Accounts {

namespace {

// Whoever came on another day is counted by himself, or others of his network could keep him from his address by trying
// it. One who guesses may have made many to be ready by now: so all of those together are counted, too.
bool MayTry(const Call& call, const std::string& email, const std::string& userId) {
    constexpr int64_t Day = 24 * 60 * 60;
    const bool isNew =
        userId.empty() ||
        call.data.Select("SELECT 1 FROM room WHERE user = ? AND cameAt > ?", userId, std::time(nullptr) - Day).Next();
    return isNew ? call.limits.accountsOfNetwork.Try(call.request.network + " " + email)
                 : call.limits.accountsOfPlayer.Try(userId) && call.limits.accounts.Try(email);
}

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
        Passwords::IsOf(call, call.userId, name))
        RefusePrivateName();
}

bool IsTaken(const Call& call, const std::string& email, const std::string& userId) {
    const std::string owner = Players::FindOwner(call, email);
    return !owner.empty() && owner != userId;
}

std::string CheckEmail(const std::string& sent) {
    if (!StringExtensions::IsPlainEmail(sent))
        throw Refusal{400, "Errors/INVALID_EMAIL"};
    return Players::StoredEmail(sent);
}

void CheckIsFree(const Call& call, const std::string& email) {
    if (IsTaken(call, email))
        throw Refusal{400, "Errors/EMAIL_TAKEN"};
}

void CheckMayHave(const Call& call, const std::string& email) {
    const std::string own = call.userId.empty() ? std::string() : Players::Asking(call).user.email;
    const bool isFirst = own.empty() || own == email;
    if (!isFirst && !call.limits.addressesOfPlayer.Try(call.userId))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    const int64_t weight = isFirst && !IsTaken(call, email) ? 0 : 1;
    if (!call.limits.addresses.Try(call.request.network, weight))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    CheckIsFree(call, email);
}

void CheckIsOnlyHis(const Call& call, const std::string& email, const std::string& password,
                    const std::string& userId) {
    if (!MayTry(call, email, userId))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    // It tells whoever guesses that he is right. So when many have tried the address lately, only those of his house
    // are told; others begin an account beside his.
    const bool isTold =
        call.limits.firstAccounts.Try(call.request.network + " " + email) || call.limits.accountsOfAddress.Try(email);
    const auto isAnothers = [&](const std::string& id) {
        return id != userId && Passwords::Stored(call, id, email) == password &&
               (isTold || Passwords::IsKnownHere(call, id));
    };
    const std::vector<std::string> begun = Players::FindBegun(call, email, password);
    if ((!begun.empty() && isAnothers(begun.front())) || isAnothers(Players::FindOwner(call, email)))
        throw Refusal{400, "Errors/HAS_ACCOUNT"};
}

std::string GuestWhoAsks(const Call& call) {
    return !call.userId.empty() && Players::Asking(call).IsGuest() ? call.userId : std::string();
}

void LetIn(const Call& call) {
    if (call.limits.newcomers.Try(call.request.network))
        return;
    call.Pause([] { std::this_thread::sleep_for(std::chrono::seconds(1)); });
    Room::RemoveIdleNeighbour(call);
}

} // namespace warren::Accounts
