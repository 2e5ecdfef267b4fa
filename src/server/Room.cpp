#include "server/Room.h"

#include "backend/records/ServerStatus.h"
#include "server/Persons.h"

#include <algorithm>
#include <ctime>
#include <vector>

namespace warren::Room {

namespace {

constexpr int64_t OfGuest = 16 << 20; // with a report of 10 MB
constexpr int64_t OfAccount = 64 << 20;

constexpr int64_t LastPart = 4; // of all room: before it is touched, what nobody misses makes way

// Its oldest rounds, logs and reports, which nobody misses for long. What goes then was his.
bool RemoveRecord(Database& data, const std::string& userId) {
    const int64_t before = data.Size();
    if (data.Run(
            "DELETE FROM userLevelSessions WHERE number = (SELECT min(number) FROM userLevelSessions WHERE user = ?)",
            userId) == 0 &&
        data.Run("DELETE FROM bugReports WHERE number = "
                 "(SELECT number FROM bugReports WHERE user = ? ORDER BY isWritten, number LIMIT 1)",
                 userId) == 0 &&
        data.Run("DELETE FROM appSessions WHERE rowid = (SELECT min(rowid) FROM appSessions WHERE user = ?)", userId) ==
            0)
        return false;
    data.Run("UPDATE room SET bytes = max(bytes - ?, 0) WHERE user = ?", before - data.Size(), userId);
    return true;
}

// One of those who came last, who has done nothing and has gone. A machine can make thousands.
bool RemoveIdleGuest(Database& data) {
    constexpr int64_t SecondsToBegin = 20 * 60;
    return data.Run("DELETE FROM users WHERE id = (SELECT id FROM idleGuests WHERE id IN "
                    "(SELECT user FROM sessions WHERE usedAt < ?1 ORDER BY usedAt DESC LIMIT 50) "
                    "AND NOT EXISTS (SELECT 1 FROM sessions WHERE user = idleGuests.id AND usedAt >= ?1) LIMIT 1)",
                    std::time(nullptr) - SecondsToBegin) > 0;
}

// The oldest round of all players, or else the oldest report. What came with the program stays.
bool RemoveOldestRecord(Database& data) {
    const auto remove = [&data](Rows oldest) {
        const std::string user = oldest.Next() ? oldest.Text(0) : std::string();
        return !user.empty() && RemoveRecord(data, user);
    };
    return remove(data.Select("SELECT session.user FROM userLevelSessions session CROSS JOIN room USING (user) "
                              "ORDER BY number LIMIT 1")) ||
           remove(data.Select("SELECT user FROM bugReports ORDER BY number LIMIT 1"));
}

bool IsAdmins(const Call& call) {
    Rows rows = call.data.Select("SELECT email FROM users WHERE id = ?", call.userId);
    return rows.Next() && std::ranges::find(call.admins, rows.Text(0)) != call.admins.end();
}

bool HasMoreThanHisShare(const Call& call) {
    Rows rows = call.data.Select("SELECT bytes > iif(email IS NULL, ?, ?) FROM room JOIN users ON users.id = room.user "
                                 "WHERE room.user = ?",
                                 OfGuest, OfAccount, call.userId);
    return rows.Next() && rows.Integer(0) != 0;
}

// Exactly: some of what he has left has gone without him.
void CountAgain(Database& data, const std::string& userId) {
    data.Run("UPDATE room SET bytes = (SELECT total(bytes) FROM ("
             "SELECT length(CAST(json AS BLOB)) AS bytes FROM userLevelSessions WHERE user = ?1 "
             "UNION ALL SELECT length(CAST(json AS BLOB)) FROM bugReports WHERE user = ?1 "
             "UNION ALL SELECT length(CAST(json AS BLOB)) FROM appSessions WHERE user = ?1 "
             "UNION ALL SELECT length(CAST(text.json AS BLOB)) FROM levels JOIN levelTexts text ON level = levels.id "
             "WHERE owner = ?1)) WHERE user = ?1",
             userId);
}

// False when he has more than that, and nothing of it may go.
bool KeepToHisShare(const Call& call) {
    if (!HasMoreThanHisShare(call))
        return true;
    CountAgain(call.data, call.userId);
    while (HasMoreThanHisShare(call)) {
        if (!RemoveRecord(call.data, call.userId))
            return false;
    }
    return true;
}

int64_t Goal(int64_t most) {
    return most - most / LastPart;
}

// One machine can be thousands of guests. While there is room nobody is counted with others: it may be a school.
bool HasNetworkItsShare(const Call& call, int64_t most) {
    constexpr int64_t OfNetwork = 4;
    if (call.data.Size() <= Goal(most))
        return false;
    Rows rows = call.data.Select("SELECT total(bytes) FROM room WHERE house = (SELECT house FROM room WHERE user = ?)",
                                 call.userId);
    return rows.Next() && rows.Integer(0) > most / OfNetwork;
}

} // namespace

void MoveIn(const Call& call, const std::string& userId) {
    call.data.Run("INSERT INTO room (user, house, bytes, cameAt) VALUES (?1, ifnull(?2, ?1), 0, ?3)", userId,
                  Persons::OfNewcomer(call), static_cast<int64_t>(std::time(nullptr)));
}

void Settle(const Call& call, int64_t most) {
    constexpr int64_t Little = 16 << 10; // by which players go on
    constexpr int MostAtOnce = 500;      // rounds, or who asks would wait for long
    Database& data = call.data;
    const int64_t taken = data.Growth();
    if (taken == 0 || IsAdmins(call))
        return;
    data.Run("UPDATE room SET bytes = max(bytes + ?, 0) WHERE user = ?", taken, call.userId);
    if (taken < 0)
        return;
    const bool hasRoom = KeepToHisShare(call);
    bool areSomeIdle = true;
    for (int i = 0; i < MostAtOnce && data.Size() > Goal(most); ++i) {
        areSomeIdle = areSomeIdle && RemoveIdleGuest(data);
        if (!areSomeIdle && !RemoveOldestRecord(data))
            break;
    }
    if (data.Size() > most || (taken > Little && !hasRoom))
        throw Refusal{ServerStatus::FullDisk, "Errors/FULL_DISK"};
    if (taken > Little && (data.Size() > most - most / LastPart / 2 || HasNetworkItsShare(call, most)))
        throw Refusal{ServerStatus::FullDisk, "Errors/LAST_ROOM"};
}

void RemovePassersBy(Database& data, int64_t most) {
    constexpr int64_t Day = 24 * 60 * 60;
    constexpr int64_t LongAway = 30 * Day;
    constexpr size_t Portion = 50;
    if (data.Size() <= Goal(most))
        return;
    std::vector<std::string> ids;
    {
        Rows rows = data.Select(
            "SELECT room.user FROM room JOIN users ON users.id = room.user "
            "WHERE email IS NULL AND cameAt BETWEEN 1 AND ?1 "
            "AND NOT EXISTS (SELECT 1 FROM sessions WHERE user = room.user AND usedAt > cameAt + ?2) "
            "AND NOT EXISTS (SELECT 1 FROM ownDevices WHERE user = room.user AND usedAt > cameAt + ?2) "
            "AND NOT EXISTS (SELECT 1 FROM userLevelData WHERE user = room.user AND openedAt > cameAt + ?2) "
            "ORDER BY bytes DESC",
            std::time(nullptr) - LongAway, Day);
        while (rows.Next())
            ids.push_back(rows.Text(0));
    }
    for (size_t i = 0; i < ids.size() && data.Size() > Goal(most); ++i) {
        if (i % Portion == Portion - 1)
            data.Rest();
        data.Run("DELETE FROM users WHERE id = ?1 AND email IS NULL "
                 "AND NOT EXISTS (SELECT 1 FROM sessions WHERE user = ?1 AND usedAt > ?2)",
                 ids[i], std::time(nullptr) - LongAway);
    }
}

} // namespace warren::Room
