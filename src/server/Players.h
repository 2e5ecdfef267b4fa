#pragma once

#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "engine/RecordFwd.h"
#include "server/Call.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

// What the server remembers of a player and tells nobody.
struct PlayerMemory {
    std::string lastKingdomLevel;
    std::string lastRealm;
    std::string playsDay; // when `playsLeft` was last filled up
    int32_t playsLeft = 0;
    std::string findsDay; // when the next two were last 0
    int32_t findsPaid = 0;
    int32_t presentsFound = 0;
    int32_t findsUnpaid = 0; // pieces of gold that were too many for their day
    std::string levelUpsDay; // when `levelUpsOfDay` was last 0
    int32_t levelUpsOfDay = 0;
    int32_t levelUpOwed = 0; // the first level whose presents were too many for their day; 0 when there is none
    std::string lastBuiltLevel;
    std::string lastCommunityLevel;
    int32_t levelSlots = 5;   // for levels of his own
    std::string newsSeenAt;   // when the newest one that he has seen was written
    std::string gemsForAdDay; // when he had gems for an advertisement last
    int32_t levelsSinceEncounter = 0;
    std::vector<std::string> encounterProducts; // that the last one offered
    std::vector<std::string> seenProducts;      // that any has, the latest last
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

// Of a name, in UTF-16.
inline constexpr size_t LongestName = 32;

// A guest, known by the device. What he gets for a start is decided here.
Player CreateGuest(const Call& call, const std::string& deviceToken);

// Throws a refusal (404) for an id that is unknown.
Player Load(const Call& call, const std::string& id);

// Whoever owns a rabbit that there is only once.
bool IsRoyal(const Call& call, const std::string& id);
// Whether such a rabbit is left at the market, and he can pay for it.
bool CanBecomeRoyal(const Call& call);

// Whoever asks; only for calls that need a session.
inline Player LoadCaller(const Call& call) {
    return Load(call, call.userId);
}

void Save(const Call& call, const Player& player);

// By which others find him; it is for whoever writes the record of a user to call this.
void KeepName(Database& data, const User& user);

// For whatever is counted: gold, gems, hints and the like. Throws a refusal for anything else.
void Give(Player& player, std::string_view itemClass, int32_t quantity);

// Anew, and for others to see.
int32_t UpdatePublishedLevelsCount(const Call& call, const std::string& id);

// An e-mail address as accounts keep it: in lower case, without spaces around it.
std::string StoredEmail(std::string address);

// Whoever writes his own again may do so in small letters.
bool IsSameName(const std::string& name, const std::string& other);

bool IsAdmin(const Call& call);

// What whoever asks may know of a player.
ZiduzezoUser PublicView(const Call& call, const Player& player);

// As his memory keeps days: 2024-03-05.
std::string Today();

// The program opens it at the next start: "kingdomPlay", "realmLobby" and so on.
void RememberActivity(Player& player, std::string_view deepLinkHost);

} // namespace Players

template<> Record<PlayerMemory> Describe();

} // namespace warren
