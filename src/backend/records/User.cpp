#include "backend/records/User.h"

#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/Record.h"

#include <algorithm>
#include <utility>

namespace warren {

User& User::Current() {
    static User current;
    return current;
}

void User::SetCurrent(User user) {
    Logger::Info("User", "Changing user to " + StringExtensions::Bracketed(user.username) + " " +
                             StringExtensions::Bracketed(user.id));
    Current() = std::move(user);
    OnCurrentChanged().Raise(Current());
}

Event<const User&>& User::OnCurrentChanged() {
    static Event<const User&> event;
    return event;
}

bool User::IsAdminOrPrivileged(std::string_view privilege) const {
    return isAdmin || std::find(privileges.begin(), privileges.end(), privilege) != privileges.end();
}

template<> Record<User> Describe() {
    return {
        {"id", &User::id},
        {"username", &User::username},
        {"usernameDisplay", &User::usernameDisplay},
        {"email", &User::email},
        {"signUpAge", &User::signUpAge},
        {"confirmedAt", &User::confirmedAt},
        {"isAdmin", &User::isAdmin},
        {"privileges", &User::privileges},
        {"discordId", &User::discordId},
        {"language", &User::language},
        {"displayRole", &User::displayRole},
        {"ethAddress", &User::ethAddress},
        {"hasNFTItem", &User::hasNFTItem},
    };
}

template<> Record<UserInfo> Describe() {
    return {
        {"confirmedAt", &UserInfo::confirmedAt},
        {"usernameDisplay", &UserInfo::usernameDisplay},
        {"displayRole", &UserInfo::displayRole},
    };
}

template<> Record<ZiduzezoUser> Describe() {
    return {
        RecordOf<UserInfo>(),
        {"id", &ZiduzezoUser::id},
        {"equippedRabbit", &ZiduzezoUser::equippedRabbit},
        {"isFollowing", &ZiduzezoUser::isFollowing},
    };
}

} // namespace warren
