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

// The player's account, and its public part.
namespace warren {

enum class DiscordRole : int32_t { Verified = 0, Royal = 1, NFTNoble = 2, RoyalGuard = 3, Pellmont = 4, Wizard = 7 };

struct User {
    // Additional permissions. Administrators have all of them.
    struct Privilege {
        static constexpr auto ClientConsole = "clientConsole";
    };

    std::string id; // empty if nobody is logged in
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

    // The player who is logged in. An empty record if there is none. This and the `Current()` of other records may only
    // be used on the main thread.
    static User& Current();
    static void SetCurrent(User user);

    static bool IsLoggedIn() { return !Current().id.empty(); }
    static bool IsConfirmedUser() { return IsLoggedIn() && !Current().confirmedAt.empty(); }
    static bool IsGuestUser() { return IsLoggedIn() && Current().confirmedAt.empty(); }

    // The path of a file that belongs to one player on one server. Empty if nobody is logged in.
    static std::optional<std::filesystem::path> FileOf(std::string_view name, std::string_view userId = Current().id);

    bool IsAdminOrPrivileged(std::string_view privilege) const;
    bool IsRoyal() const { return hasNFTItem; }
    // Updates hasNFTItem, and the displayed role unless the player has a special one.
    void SetRoyal(bool isRoyal);

    // 0 if the age is unknown; such players are treated as children.
    int64_t EstimatedAge(DateTime now) const;
    bool IsChild(DateTime now) const { return EstimatedAge(now) < 16; }

    int32_t GetHashCode() const { return StringHash(id); }
    friend bool operator==(const User& a, const User& b) { return a.id == b.id; }
};

struct UserInfo {
    std::string confirmedAt; // ISO 8601
    std::string usernameDisplay;
    DiscordRole displayRole = DiscordRole::Verified;

    // Caches the names and roles of other players, by id. Unknown players are called "Anonymous".
    static const UserInfo& GetUserInfo(const std::string& userId);
    static void MergeUserInfo(const OrderedMap<UserInfo>& userInfoById);
};

// The public data of a player.
struct ZiduzezoUser : UserInfo {
    std::string id;
    std::optional<Item> equippedRabbit;
    bool isFollowing = false; // whether the logged-in player follows this player

    User ToUser() const;

    friend bool operator==(const ZiduzezoUser& a, const ZiduzezoUser& b) { return a.id == b.id; }
};

template<> Record<User> Describe();
template<> Record<UserInfo> Describe();
template<> Record<ZiduzezoUser> Describe();

} // namespace warren
