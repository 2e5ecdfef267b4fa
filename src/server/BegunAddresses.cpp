#include "server/BegunAddresses.h"

#include <ctime>

namespace warren::BegunAddresses {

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
    call.data.Run("DELETE FROM earlierAddresses WHERE user = ?1 AND email IN "
                  "(SELECT email FROM earlierAddresses WHERE user = ?1 ORDER BY since DESC LIMIT -1 OFFSET ?2)",
                  id, MostEarlier);
    player.user.email = email;
    player.memory.addressSince = std::time(nullptr);
}

void ForgetEarlier(const Call& call, const std::string& userId) {
    call.data.Run("DELETE FROM earlierAddresses WHERE user = ?", userId);
}

void ForgetPasswords(const Call& call, const std::string& userId) {
    call.data.Run("UPDATE earlierAddresses SET password = NULL WHERE user = ?", userId);
}

} // namespace warren::BegunAddresses
