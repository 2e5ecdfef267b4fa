#pragma once

#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "engine/RecordFwd.h"
#include "server/Call.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

// What the server remembers about a player, but never sends to clients.
struct PlayerMemory {
    std::string lastKingdomLevel;
    std::string lastRealm;
    std::string playsDay; // day on which `playsLeft` was last refilled
    int32_t playsLeft = 0;
    std::string findsDay; // day to which `findsPaid` and `presentsFound` apply
    int32_t findsPaid = 0;
    int32_t presentsFound = 0;
    int32_t findsUnpaid = 0; // gold pieces above the daily limit, which are paid on later days
    std::string levelUpsDay; // day to which `levelUpsOfDay` applies
    int32_t levelUpsOfDay = 0;
    int32_t levelUpOwed = 0; // first player level whose presents exceeded the daily limit; 0 if there is none
    std::string lastBuiltLevel;
    std::string lastCommunityLevel;
    int32_t levelSlots = 5;   // how many levels the player can build
    std::string newsSeenAt;   // time of the latest news that the player has seen
    std::string gemsForAdDay; // day on which the player last got gems for an ad
    int32_t levelsSinceEncounter = 0;
    std::vector<std::string> encounterProducts; // offered in the last encounter
    std::vector<std::string> seenProducts;      // offered in any encounter, the latest last
    std::string levelAfterEncounter;
};

struct Player {
    User user;
    UserData data;
    ZBPUserAppData appData;
    PlayerMemory memory;

    bool IsGuest() const { return user.confirmedAt.empty(); }
};

// The records of the users, which many calls read and change.
namespace Players {

// Maximum length of a name, in UTF-16 units.
inline constexpr size_t LongestName = 32;

// Creates a guest account for the device, with the initial inventory.
Player CreateGuest(const Call& call, const std::string& deviceToken);

// Throws a refusal (404) if there is no such player.
Player Load(const Call& call, const std::string& id);

// Whether the player owns a unique item.
bool IsRoyal(const Call& call, const std::string& id);
// Whether the store has a unique item that the caller can pay for.
bool CanBecomeRoyal(const Call& call);

// The player who sent the request. Only for calls that need a login.
inline Player LoadCaller(const Call& call) {
    return Load(call, call.userId);
}

void Save(const Call& call, const Player& player);

// Stores the name by which other players can find this player. Save() does that, too.
void KeepName(Database& data, const User& user);

// Adds gold, gems, hints or the like to the player's inventory. Throws a refusal for classes that aren't counted, such
// as rabbits.
void Give(Player& player, std::string_view itemClass, int32_t quantity);

// Counts the player's published levels, stores the number, and returns it.
int32_t UpdatePublishedLevelsCount(const Call& call, const std::string& id);

// The form in which an e-mail address is stored: in lower case, without surrounding spaces.
std::string StoredEmail(std::string address);

// Compares names without regard to case and surrounding spaces.
bool IsSameName(const std::string& name, const std::string& other);

bool IsAdmin(const Call& call);

// What other players may know of a player, and whether the caller follows this player.
ZiduzezoUser PublicView(const Call& call, const Player& player);

// The date in UTC, such as 2024-03-05.
std::string Today();

// Sets what the game opens at the next start: "kingdomPlay", "realmLobby" and so on. The caller must save the player.
void RememberActivity(Player& player, std::string_view deepLinkHost);

} // namespace Players

template<> Record<PlayerMemory> Describe();

} // namespace warren
