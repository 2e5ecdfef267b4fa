#include "server/Room.h"

#include "backend/records/ServerStatus.h"
#include "server/Persons.h"

#include <algorithm>
#include <ctime>

namespace warren::Room {

namespace {

constexpr int64_t SecondsToBegin = 20 * 60;
constexpr int64_t LastPart = 4;         // a fourth of the room is for those who have little
constexpr int64_t LargePart = 100;      // whoever takes a hundredth takes much
constexpr int64_t LittleMore = 4 << 10; // of whoever has built much and comes back

// One of those who came last and have done nothing, and have been away for so long. Of any house when none is named, if
// it takes as much as `least`.
bool RemoveIdleGuest(Database& data, int64_t secondsAway, int64_t least, const std::string& house = {}) {
    return data.Run(
               "DELETE FROM users WHERE id = (SELECT id FROM idleGuests WHERE id IN "
               "(SELECT user FROM sessions WHERE usedAt < ?1 ORDER BY usedAt DESC LIMIT 50) "
               "AND NOT EXISTS (SELECT 1 FROM sessions WHERE user = idleGuests.id AND usedAt >= ?1) "
               "AND (?2 IS NULL OR ?2 = (SELECT house FROM room WHERE user = id)) AND ?3 <= "
               "ifnull((SELECT sum.bytes FROM room JOIN roomByHouse sum USING (house) WHERE user = id), 0) LIMIT 1)",
               std::time(nullptr) - secondsAway, house, least) > 0;
}

// A crowd of guests fills the room with nothing but themselves. Others may have stopped in the midst of their first
// level, and go on today.
bool RemoveIdleGuest(Database& data, int64_t most) {
    constexpr int64_t Day = 24 * 60 * 60;
    return RemoveIdleGuest(data, SecondsToBegin, most / LargePart) || RemoveIdleGuest(data, Day, 0);
}

// One who may still begin, for another one. Of the house from which most came, if it is a crowd. Whether somebody has
// done anything takes long to find out, so it is only looked at where so many came.
bool RemoveNewcomer(const Call& call, int64_t crowd) {
    return call.data.Run("DELETE FROM users WHERE id = (SELECT user FROM (SELECT user, usedAt, "
                         "count(*) OVER (PARTITION BY house) AS count FROM "
                         "(SELECT room.user, usedAt, house, count(*) OVER (PARTITION BY house) AS came FROM "
                         "(SELECT user, usedAt FROM sessions WHERE usedAt >= ?1 ORDER BY usedAt LIMIT 300) AS latest "
                         "JOIN room ON room.user = latest.user WHERE room.user <> ?2) "
                         "WHERE came >= ?3 AND EXISTS (SELECT 1 FROM idleGuests WHERE id = user)) "
                         "WHERE count >= ?3 ORDER BY count DESC, usedAt LIMIT 1)",
                         std::time(nullptr) - SecondsToBegin, call.userId, crowd) > 0;
}

// Of those that take most, the one first in which somebody has most. A school may take as much as a house whose few
// guests each have a hundred times what a pupil has: then it is one of those.
Rows FindLargestHouses(Database& data, int64_t least) {
    return data.Select("SELECT house FROM (SELECT house, bytes, "
                       "(SELECT max(bytes) FROM room WHERE room.house = sum.house) AS mostOfOne "
                       "FROM roomByHouse sum WHERE bytes >= ? ORDER BY bytes DESC LIMIT 20) "
                       "ORDER BY 1.0 * bytes * mostOfOne DESC, house DESC",
                       least);
}

// The one who has most there. Nobody when no house takes as much as `least`.
std::string FindLargest(Database& data, int64_t least) {
    Rows houses = FindLargestHouses(data, least);
    if (!houses.Next())
        return {};
    Rows largest = data.Select("SELECT user FROM room WHERE house = ? ORDER BY bytes DESC LIMIT 1", houses.Text(0));
    return largest.Next() ? largest.Text(0) : std::string();
}

// The first who has left rounds or reports, among the largest who take that part of all together.
std::string FindKeeperOfRecords(Database& data, int64_t least, int64_t part) {
    constexpr int64_t MostOfHouse = 1000;
    Rows houses = FindLargestHouses(data, least);
    while (part > 0 && houses.Next()) {
        Rows large = data.Select("SELECT user, bytes, EXISTS (SELECT 1 FROM bugReports WHERE user = room.user) "
                                 "OR EXISTS (SELECT 1 FROM userLevelSessions WHERE user = room.user) "
                                 "FROM room WHERE house = ? AND bytes > 0 ORDER BY bytes DESC LIMIT ?",
                                 houses.Text(0), MostOfHouse);
        while (part > 0 && large.Next()) {
            if (large.Integer(2) != 0)
                return large.Text(0);
            part -= large.Integer(1);
        }
    }
    return {};
}

// What goes then was his.
bool Remove(Database& data, const std::string& userId, Sql sql) {
    const int64_t before = data.Size();
    if (data.Run(sql, userId) == 0)
        return false;
    data.Run("UPDATE room SET bytes = max(bytes - ?, 0) WHERE user = ?", before - data.Size(), userId);
    return true;
}

// What nobody misses for long, the oldest first.
bool RemoveRecord(Database& data, const std::string& userId) {
    return Remove(data, userId,
                  "DELETE FROM userLevelSessions WHERE number = "
                  "(SELECT min(number) FROM userLevelSessions WHERE user = ?)") ||
           Remove(data, userId,
                  "DELETE FROM appSessions WHERE rowid = (SELECT min(rowid) FROM appSessions WHERE user = ?)") ||
           Remove(data, userId,
                  "DELETE FROM bugReports WHERE number = "
                  "(SELECT number FROM bugReports WHERE user = ? ORDER BY isWritten, number LIMIT 1)") ||
           Remove(data, userId, "DELETE FROM answers WHERE number = (SELECT min(number) FROM answers WHERE user = ?)");
}

// Only a guest's: whoever has an account can be written to. What others have known for longest stays longest.
bool RemoveLevel(Database& data, const std::string& userId) {
    return Remove(
        data, userId,
        "DELETE FROM levels WHERE rowid = (SELECT max(levels.rowid) FROM levels JOIN users ON users.id = owner "
        "WHERE owner = ? AND user ->> 'confirmedAt' IS NULL)");
}

// Who has begun the latest level, in a house that takes much. Strangers who fill the room come after the school that
// has built there for long. Nobody when there is no other one among the last.
std::string FindLatestBuilder(const Call& call, int64_t most) {
    constexpr int64_t MostLookedAt = 1000;
    Rows latest = call.data.Select(
        "SELECT owner FROM (SELECT rowid AS number, owner FROM levels WHERE owner <> ? ORDER BY rowid DESC LIMIT ?) "
        "JOIN users ON users.id = owner JOIN room ON room.user = owner JOIN roomByHouse sum USING (house) "
        "WHERE users.user ->> 'confirmedAt' IS NULL AND sum.bytes >= ? ORDER BY number DESC LIMIT 1",
        call.userId, MostLookedAt, most / LargePart);
    return latest.Next() ? latest.Text(0) : std::string();
}

// A guest who has never come back on another day. Whoever has may be playing for years.
bool RemovePasserBy(Database& data, const std::string& userId) {
    return Remove(data, userId,
                  "DELETE FROM users WHERE id = ?1 AND email IS NULL AND "
                  "(SELECT ifnull(max(usedAt), 0) FROM sessions WHERE user = ?1) < "
                  "(SELECT cameAt FROM room WHERE user = ?1) + 24 * 60 * 60");
}

// By himself with all his accounts.
int64_t TakenByMailbox(Database& data, const std::string& userId) {
    Rows rows =
        data.Select("SELECT ifnull((SELECT sum(room.bytes + room.lasting) FROM users account "
                    "JOIN room ON room.user = account.id WHERE account.mailbox = users.mailbox), "
                    "own.bytes + own.lasting) FROM room own JOIN users ON users.id = own.user WHERE own.user = ?",
                    userId);
    return rows.Next() ? rows.Integer(0) : 0;
}

// By all who count as one with him, which may be a school with thousands.
int64_t TakenByHouse(Database& data, const std::string& userId) {
    Rows rows = data.Select(
        "SELECT total(bytes + lasting) FROM room WHERE house = (SELECT house FROM room WHERE user = ?)", userId);
    rows.Next();
    return rows.Integer(0);
}

bool TakesMore(Database& data, const std::string& userId, const std::string& than) {
    const int64_t bytes = TakenByHouse(data, userId);
    const int64_t others = TakenByHouse(data, than);
    return bytes > others || (bytes == others && TakenByMailbox(data, userId) > TakenByMailbox(data, than));
}

// Strangers with a level each would fill the room, and push out what a school has built. Who only begins gets in, if
// not all of his house do.
bool MayPushOutLevelsOf(const Call& call, const std::string& userId, int64_t most) {
    constexpr int64_t Beginning = 16 << 10;
    constexpr int64_t Times = 4;
    const int64_t bytes = TakenByMailbox(call.data, call.userId);
    return (bytes <= Beginning && TakenByHouse(call.data, call.userId) < most / LargePart) ||
           TakenByMailbox(call.data, userId) >= Times * bytes ||
           !call.data.Select("SELECT 1 FROM levels WHERE owner = ?", userId).Next();
}

// Of the room that is left, so that many like him find some.
bool HasLittle(const Call& call, int64_t left) {
    constexpr int64_t Others = 16;
    return std::max(TakenByMailbox(call.data, call.userId), call.data.Growth()) * Others <= left;
}

// Half of the last part is left.
bool HasRoomForMany(Database& data, int64_t most) {
    return most - data.Size() >= most / LastPart / 2;
}

// Whoever has more builds no more, but plays on as long as there is room for many. The last of it is for playing only:
// else a few who build would keep others from that.
bool IsLetIn(const Call& call, int64_t most) {
    constexpr int64_t PartToPlay = 16;
    const bool isBuilding =
        call.data.Growth() > LittleMore && call.request.verb != "GET" && call.request.path.find("levels/") == 1;
    const int64_t left = most - call.data.Size();
    return isBuilding ? HasLittle(call, left - most / PartToPlay)
                      : HasLittle(call, left) || HasRoomForMany(call.data, most);
}

void Enter(const Call& call, const std::string& userId, int64_t bytes, int64_t cameAt) {
    call.data.Run(
        "INSERT INTO room (user, house, bytes, cameAt) SELECT id, ifnull(?, id), ?, ? FROM users WHERE id = ?",
        Persons::OfNewcomer(call), bytes, cameAt, userId);
}

// Whoever takes most does, but nobody for a larger one. The rounds and reports of the largest, who have a good part of
// all together, go before his levels. Smaller ones lose nothing for those. False when nobody has to: there is still
// room for whoever has little. A call looks for the records of others as long as it finds some.
bool RemoveOfLargest(const Call& call, int64_t most, bool onlyComes, bool& areRecordsLeft) {
    const int64_t much = std::min<int64_t>(128 << 10, most / LargePart);
    constexpr int64_t GoodPart = 10;
    Database& data = call.data;
    // A crowd that only comes would push out everybody, and so would a few who have filled the rest with what stays.
    const int64_t least = onlyComes || HasRoomForMany(data, most) ? much : 1;
    const std::string largest = FindLargest(data, least);
    if (RemoveRecord(data, largest))
        return true;
    areRecordsLeft = areRecordsLeft && RemoveRecord(data, FindKeeperOfRecords(data, least, most / GoodPart));
    if (areRecordsLeft)
        return true;
    if (IsLetIn(call, most))
        return false;
    if (RemoveRecord(data, call.userId) || (largest.empty() && onlyComes && RemoveNewcomer(call, 1)))
        return true;
    if (!HasLittle(call, most / LastPart))
        throw Refusal{ServerStatus::FullDisk, "Errors/LAST_ROOM"};
    const std::string builder = FindLatestBuilder(call, most);
    if (!builder.empty() && (data.Growth() <= LittleMore || TakesMore(data, builder, call.userId)) &&
        RemoveLevel(data, builder))
        return true;
    if (largest.empty() || !TakesMore(data, largest, call.userId) || !MayPushOutLevelsOf(call, largest, most))
        throw Refusal{ServerStatus::FullDisk, "Errors/FULL_DISK"};
    if (!RemoveLevel(data, largest) && !RemovePasserBy(data, largest)) // it is the next one's turn
        data.Run("UPDATE room SET lasting = lasting + bytes, bytes = 0 WHERE user = ?", largest);
    return true;
}

// Nobody waits until thousands have been looked at of whom nothing may go. Whoever has left little gets in after so
// many turns, and the next ones go on from there: each leaves only a few things, so it ends.
void MakeWay(const Call& call, int64_t most, int64_t goal, int64_t taken) {
    constexpr int64_t Crowd = 10;
    constexpr int64_t Little = 64 << 10;
    Database& data = call.data;
    const bool onlyComes =
        !call.newCookie.empty() && data.Select("SELECT 1 FROM idleGuests WHERE id = ?", call.userId).Next();
    const auto isFull = [&] { // not for a class that begins at the same time
        return data.Size() > goal && !(onlyComes && HasRoomForMany(data, most));
    };
    while (isFull() && RemoveIdleGuest(data, most)) {
    }
    const auto isSomebodyGreedy = [&] {
        constexpr int64_t GreedyPart = 30;
        const std::string largest = FindLargest(data, most / GreedyPart);
        return !largest.empty() && TakesMore(data, largest, call.userId);
    };
    int turns = taken > Little ? 500 : 50;
    bool isCrowd = onlyComes; // it may be a class
    bool areRecordsLeft = true;
    while (turns > 0 && isFull()) {
        if (isCrowd && !isSomebodyGreedy())
            isCrowd = RemoveNewcomer(call, Crowd);
        else if (RemoveOfLargest(call, most, onlyComes, areRecordsLeft))
            --turns;
        else
            break;
    }
    if (turns == 0 && isFull() && taken > Little && data.Size() > most)
        throw Refusal{ServerStatus::FullDisk, "Errors/FULL_DISK"};
}

} // namespace

void MoveIn(const Call& call, const std::string& userId) {
    Enter(call, userId, 0, std::time(nullptr));
}

void Charge(const Call& call, const std::string& userId) {
    call.data.Run("UPDATE room SET bytes = bytes + max(?, 0) WHERE user = ?", call.data.Growth(), userId);
}

void LetGoOfStrays(Database& data, const std::string& first, const std::string& last) {
    data.Run("UPDATE room SET cameAt = seenAt, bytes = bytes + lasting, lasting = 0 FROM "
             "(SELECT user AS guest, max(usedAt) AS seenAt FROM sessions WHERE user > ifnull(?1, '') AND user <= ?2 "
             "GROUP BY user) WHERE user = guest AND seenAt > cameAt + 24 * 60 * 60 AND seenAt - cameAt < ?3 - seenAt "
             "AND EXISTS (SELECT 1 FROM users WHERE id = guest AND email IS NULL)",
             first, last, std::time(nullptr));
}

void RemoveIdleNeighbour(const Call& call) {
    constexpr int64_t LongBreak = 3 * 60 * 60; // of a school
    RemoveIdleGuest(call.data, LongBreak, 0, Persons::OfNewcomer(call));
}

// In the last part others get in only for what goes. There may be more from before, when the bound was higher: then
// twice as much goes as comes.
void Settle(const Call& call, int64_t most) {
    Database& data = call.data;
    const int64_t taken = data.Growth();
    if (taken == 0)
        return;
    if (data.Run("UPDATE room SET bytes = max(bytes + ?1, 0), lasting = max(lasting + min(bytes + ?1, 0), 0) "
                 "WHERE user = ?2",
                 taken, call.userId) == 0)
        Enter(call, call.userId, std::max<int64_t>(taken, 0), 0); // of before there was the table
    const int64_t before = data.Size() - taken;
    const int64_t goal = std::max(most - most / LastPart, before > most ? before - taken : before);
    if (taken > 0 && data.Size() > goal)
        MakeWay(call, most, goal, taken);
}

} // namespace warren::Room
