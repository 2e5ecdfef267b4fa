#include "backend/records/User.h"

#include "engine/Record.h"

namespace warren {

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
