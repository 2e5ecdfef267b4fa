/*
 * Keeps the record of the logged-in player and a cache with the public data of other players.
 * SetCurrent() fills the record that Current() returns, and the checks in the header read it from
 * there. FileOf() uses the id of that record unless it gets another one.
 */
#include "backend/records/User.h"

#include "backend/ServerContext.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/Files.h"
#include "engine/PerGame.h"
#include "engine/Record.h"

#include <algorithm>
#include <map>
#include <utility>

namespace warren {

User& User::Current() {
    static PerGame<User> current;
    return *current;
}

void User::SetCurrent(User user) {
    // Runs before the move below, which leaves the strings of `user` unspecified.
    Logger::Info("User", "Changing user to " + StringExtensions::Bracketed(user.username) + " " +
                             StringExtensions::Bracketed(user.id));
    // Assigns to the existing record, so a reference taken earlier from Current() shows the new
    // player from here on.
    Current() = std::move(user);
}

std::optional<std::filesystem::path> User::FileOf(std::string_view name, std::string_view userId) {
    // An empty id would give a relative path that starts with a slash and names no player.
    if (userId.empty())
        return std::nullopt;
    return Files::PathInside(ServerContext::Instance().FileOf("players"),
                             std::string(userId) + "/" + std::string(name));
}

bool User::IsAdminOrPrivileged(std::string_view privilege) const {
    return isAdmin || std::find(privileges.begin(), privileges.end(), privilege) != privileges.end();
}

void User::SetRoyal(bool isRoyal) {
    hasNFTItem = isRoyal;
    // Only Verified and Royal follow the flag. An NFTNoble keeps that role whatever isRoyal is,
    // while a Royal goes back to Verified when it is false.
    if (displayRole == DiscordRole::Verified || displayRole == DiscordRole::Royal)
        displayRole = isRoyal ? DiscordRole::Royal : DiscordRole::Verified;
}

int64_t User::EstimatedAge(DateTime now) const {
    const std::optional<DateTime> confirmed = DateTimeExtensions::FromISO8601String(confirmedAt);
    // Somebody who signed up at 14 and was confirmed two full years before `now` counts as 16, so
    // IsChild() turns false. If either value is missing, the result is 0.
    return signUpAge && confirmed ? *signUpAge + DateTimeExtensions::YearsSince(now, *confirmed) : 0;
}

namespace {

std::map<std::string, UserInfo>& UserInfoByUserId() {
    static PerGame<std::map<std::string, UserInfo>> userInfoByUserId;
    return *userInfoByUserId;
}

} // namespace

const UserInfo& UserInfo::GetUserInfo(const std::string& userId) {
    // An existing entry is left alone, so the placeholder name never replaces a real one. Asking
    // for an unknown id adds it to the cache until MergeUserInfo() overwrites it.
    const auto [entry, isNew] = UserInfoByUserId().try_emplace(userId);
    if (isNew)
        entry->second.usernameDisplay = "Anonymous";
    return entry->second;
}

void UserInfo::MergeUserInfo(const OrderedMap<UserInfo>& userInfoById) {
    // Overwrites entries in place and keeps those that aren't in the argument. Since a std::map
    // doesn't move its entries, references from GetUserInfo() stay valid and show the new data.
    for (const auto& [id, info] : userInfoById)
        UserInfoByUserId()[id] = info;
}

// Fills four members and leaves the others at their defaults, so IsRoyal() is false for the result
// even if its displayRole is Royal.
User ZiduzezoUser::ToUser() const {
    User user;
    user.id = id;
    user.displayRole = displayRole;
    user.usernameDisplay = usernameDisplay;
    user.confirmedAt = confirmedAt;
    return user;
}

template<> Record<User> Describe() {
    return {
        {"id", &User::id},
        {"username", &User::username},
        {"usernameDisplay", &User::usernameDisplay, Field::Updatable},
        {"email", &User::email},
        {"signUpAge", &User::signUpAge},
        {"confirmedAt", &User::confirmedAt},
        {"isAdmin", &User::isAdmin},
        {"privileges", &User::privileges},
        {"discordId", &User::discordId},
        {"language", &User::language, Field::Updatable},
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
