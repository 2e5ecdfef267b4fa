#pragma once

#include "backend/records/Item.h"
#include "core/DateTimeExtensions.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "engine/Reproducible.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The account, and what others see of it.
namespace warren {

enum class DiscordRole : int32_t { Verified = 0, Royal = 1, NFTNoble = 2, RoyalGuard = 3, Pellmont = 4, Wizard = 7 };

struct User {
    // Further rights, which administrators have anyway.
    struct Privilege {
        static constexpr auto ClientConsole = "clientConsole";
    };

    std::string id; // empty while nobody is logged in
    std::string username;
    std::string usernameDisplay;
    std::string email;
    std::optional<int32_t> signUpAge;
    std::string confirmedAt; // ISO 8601; empty for guests
    bool isAdmin = false;
    std::vector<std::string> privileges;
    std::string discordId;
    std::string language = "en";
    DiscordRole displayRole = DiscordRole::Verified;
    std::string ethAddress;
    bool hasNFTItem = false;

    // The player of this program, a fresh record while nobody is logged in. It and the `Current` of the other records
    // belong to the main thread.
    static User& Current();
    static void SetCurrent(User user);

    static bool IsLoggedIn() { return !Current().id.empty(); }
    static bool IsConfirmedUser() { return IsLoggedIn() && !Current().confirmedAt.empty(); }
    static bool IsGuestUser() { return IsLoggedIn() && Current().confirmedAt.empty(); }

    // What this device keeps for one player and no other; there are several here, and each server has its own. None
    // before he is logged in.
    static std::optional<std::filesystem::path> FileOf(std::string_view name, std::string_view userId = Current().id);

    bool IsAdminOrPrivileged(std::string_view privilege) const;
    bool IsRoyal() const { return hasNFTItem; }
    // Whoever has no other role shows it beside his name.
    void SetRoyal(bool isRoyal);

    // 0 while it isn't known, which counts as a child.
    int64_t EstimatedAge(DateTime now) const;
    bool IsChild(DateTime now) const { return EstimatedAge(now) < 16; }

    int32_t GetHashCode() const { return StringHash(id); }
    friend bool operator==(const User& a, const User& b) { return a.id == b.id; }
};

struct UserInfo {
    std::string confirmedAt; // ISO 8601
    std::string usernameDisplay;
    DiscordRole displayRole = DiscordRole::Verified;

    // What has been heard of other players in this run, by id; an unknown one is "Anonymous".
    static const UserInfo& GetUserInfo(const std::string& userId);
    static void MergeUserInfo(const OrderedMap<UserInfo>& userInfoById);
};

// Another player, with his look.
struct ZiduzezoUser : UserInfo {
    std::string id;
    std::optional<Item> equippedRabbit;
    bool isFollowing = false; // the player who asks follows this one

    User ToUser() const;

    friend bool operator==(const ZiduzezoUser& a, const ZiduzezoUser& b) { return a.id == b.id; }
};

template<> Record<User> Describe();
template<> Record<UserInfo> Describe();
template<> Record<ZiduzezoUser> Describe();

} // namespace warren
