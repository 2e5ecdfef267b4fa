#include "server/BegunAddresses.h"

#include "server/Letters.h"
#include "server/Passwords.h"

#include <ctime>
#include <utility>
#include <vector>

namespace warren::BegunAddresses {

namespace {

std::vector<std::string> EarlierOf(const Call& call, const std::string& userId) {
    std::vector<std::string> emails;
    Rows earlier = call.data.Select("SELECT email FROM earlierAddresses WHERE user = ?", userId);
    while (earlier.Next())
        emails.push_back(earlier.Text(0));
    return emails;
}

} // namespace

bool Has(const Call& call, const User& user, const std::string& email) {
    return email == user.email ||
           call.data.Select("SELECT 1 FROM earlierAddresses WHERE user = ? AND email = ?", user.id, email).Next();
}

void Change(const Call& call, Player& player, const std::string& email) {
    constexpr int64_t MostEarlier = 4;
    const std::string& id = player.user.id;
    if (player.user.email == email)
        return;
    call.data.Run("DELETE FROM earlierAddresses WHERE user = ? AND email = ?", id, email);
    if (!player.user.email.empty())
        call.data.Run("INSERT INTO earlierAddresses (email, user, since, password) "
                      "SELECT ?, id, ?, password FROM users WHERE id = ?",
                      player.user.email, player.memory.addressSince, id);
    Rows tooMany = call.data.Select("DELETE FROM earlierAddresses WHERE user = ?1 AND email IN (SELECT email FROM "
                                    "earlierAddresses WHERE user = ?1 ORDER BY since DESC LIMIT -1 OFFSET ?2) "
                                    "RETURNING email",
                                    id, MostEarlier);
    while (tooMany.Next())
        Letters::Withdraw(call, id, tooMany.Text(0));
    player.user.email = email;
    player.memory.addressSince = std::time(nullptr);
}

void LeaveTo(const Call& call, const std::string& name, const std::string& email, const std::string& password) {
    std::vector<std::string> others;
    Rows earlier = call.data.Select("SELECT id, users.user ->> 'usernameDisplay' FROM earlierAddresses "
                                    "JOIN users ON id = earlierAddresses.user "
                                    "WHERE earlierAddresses.email = ? AND earlierAddresses.password = ?",
                                    email, password);
    while (earlier.Next()) {
        if (!Players::IsSameName(earlier.Text(1), name)) // he has forgotten that he has an account
            others.push_back(earlier.Text(0));
    }
    for (const std::string& other : others)
        call.data.Run("DELETE FROM earlierAddresses WHERE user = ? AND email = ?", other, email);
}

void Settle(const Call& call, Player& player, const std::string& email) {
    std::vector<std::string> others{player.user.email};
    Rows earlier = call.data.Select("DELETE FROM earlierAddresses WHERE user = ? RETURNING email", player.user.id);
    while (earlier.Next())
        others.push_back(earlier.Text(0));
    std::erase(others, email);
    for (const std::string& other : others)
        Letters::Withdraw(call, player.user.id, other);
    player.user.email = email;
}

HashByAddress Stretch(const Call& call, const std::string& userId, const std::string& password) {
    std::vector<std::string> emails = EarlierOf(call, userId);
    if (!emails.empty())
        emails.push_back(Players::Load(call, userId).user.email); // it may become an earlier one
    HashByAddress hashes;
    for (std::string& email : emails) {
        std::string hash = Passwords::Hash(call, password, email);
        hashes.emplace_back(std::move(email), std::move(hash));
    }
    return hashes;
}

void SetPasswords(const Call& call, const std::string& userId, const HashByAddress& hashes) {
    for (const auto& [email, password] : hashes)
        call.data.Run("UPDATE earlierAddresses SET password = ? WHERE user = ? AND email = ?", password, userId, email);
}

} // namespace warren::BegunAddresses
