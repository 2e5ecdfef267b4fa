#include "server/DiskQuota.h"

#include "backend/records/ServerStatus.h"
#include "server/Players.h"

#include <ctime>

namespace warren {

namespace {

constexpr int64_t GuestQuota = 16 << 20; // enough for a bug report of 10 MB
constexpr int64_t AccountQuota = 64 << 20;

bool IsOverQuota(const Call& call) {
    Rows rows =
        call.data.Select("SELECT bytes > iif(password IS NULL, ?, ?) FROM room JOIN users ON users.id = room.user "
                         "WHERE room.user = ?",
                         GuestQuota, AccountQuota, call.userId);
    return rows.Next() && rows.Integer(0) != 0;
}

// Counts the caller's bytes again, because requests of other players may have deleted some of them.
void CountAgain(const Call& call) {
    call.data.Run("UPDATE room SET bytes = (SELECT total(bytes) FROM ("
                  "SELECT length(CAST(json AS BLOB)) AS bytes FROM userLevelSessions WHERE user = ?1 "
                  "UNION ALL SELECT length(CAST(json AS BLOB)) FROM bugReports WHERE user = ?1 "
                  "UNION ALL SELECT length(CAST(json AS BLOB)) FROM appSessions WHERE user = ?1 "
                  "UNION ALL SELECT length(CAST(text.json AS BLOB)) FROM levels JOIN levelTexts text "
                  "ON level = levels.id WHERE owner = ?1)) WHERE user = ?1",
                  call.userId);
}

// Deletes the caller's oldest round, bug report or log. Returns false if there is none left.
bool DeleteOldest(const Call& call) {
    Database& data = call.data;
    const int64_t before = data.Size();
    const bool isDeleted =
        data.Run(
            "DELETE FROM userLevelSessions WHERE number = (SELECT min(number) FROM userLevelSessions WHERE user = ?)",
            call.userId) > 0 ||
        data.Run("DELETE FROM bugReports WHERE number = "
                 "(SELECT number FROM bugReports WHERE user = ? ORDER BY isWritten, number LIMIT 1)",
                 call.userId) > 0 ||
        data.Run("DELETE FROM appSessions WHERE rowid = (SELECT min(rowid) FROM appSessions WHERE user = ?)",
                 call.userId) > 0;
    data.Run("UPDATE room SET bytes = max(bytes - ?, 0) WHERE user = ?", before - data.Size(), call.userId);
    return isDeleted;
}

// Deletes old data until the caller's quota is kept. Returns false if that isn't enough, because levels are never
// deleted.
bool KeepToQuota(const Call& call) {
    if (!IsOverQuota(call))
        return true;
    CountAgain(call);
    while (IsOverQuota(call)) {
        if (!DeleteOldest(call))
            return false;
    }
    return true;
}

// Deletes a batch of idle guests, the oldest first. Guests who have something to lose are marked, and never checked
// again. Returns false if there are none left to check.
bool DeleteIdleGuests(Database& data) {
    constexpr int64_t Batch = 100;
    constexpr int64_t SecondsAway = 10 * 60;
    const int64_t latest = std::time(nullptr) - SecondsAway;
    Rows last = data.Select("SELECT max(cameAt) FROM (SELECT cameAt FROM room WHERE cameAt > 0 AND cameAt <= ? "
                            "ORDER BY cameAt LIMIT ?)",
                            latest, Batch);
    const int64_t until = last.Next() ? last.Integer(0) : 0;
    if (until == 0)
        return false;
    data.Run("DELETE FROM users WHERE id IN (SELECT id FROM idleGuests WHERE id IN "
             "(SELECT user FROM room WHERE cameAt > 0 AND cameAt <= ?1) "
             "AND NOT EXISTS (SELECT 1 FROM sessions WHERE user = idleGuests.id AND usedAt > ?2))",
             until, latest);
    data.Run("UPDATE room SET cameAt = 0 WHERE cameAt > 0 AND cameAt <= ?", until);
    return true;
}

// Deletes a batch of recorded rounds. Keeps the rounds of players that ship with the program, who have no quota.
bool DeleteOldestRounds(Database& data) {
    constexpr int64_t Batch = 20;
    return data.Run("DELETE FROM userLevelSessions WHERE number IN (SELECT number FROM userLevelSessions session "
                    "CROSS JOIN room USING (user) ORDER BY number LIMIT ?)",
                    Batch) > 0;
}

void FreeSpace(Database& data, int64_t size) {
    constexpr int MostBatches = 25; // limits how long the request takes
    bool isDone = false;
    for (int i = 0; i < MostBatches && !isDone && data.Size() > size; ++i)
        isDone = !DeleteIdleGuests(data) && !DeleteOldestRounds(data);
}

} // namespace

void DiskQuota::Enforce(const Call& call) {
    constexpr int64_t Small = 16 << 10;
    Database& data = call.data;
    const int64_t taken = data.Growth();
    if (taken == 0 || Players::IsAdmin(call))
        return;
    data.Run("UPDATE room SET bytes = max(bytes + ?, 0) WHERE user = ?", taken, call.userId);
    if (taken < 0)
        return;
    const bool isWithinQuota = KeepToQuota(call);
    ReportShortage(data.Size());
    const int64_t forLarge = _size - _size / 8;
    FreeSpace(data, forLarge);
    if (data.Size() > _size || (taken > Small && (!isWithinQuota || data.Size() > forLarge)))
        throw Refusal{ServerStatus::FullDisk, "Errors/FULL_DISK"};
}

void DiskQuota::ReportShortage(int64_t used) {
    if (_isReported || used <= _size / 4 * 3)
        return;
    _report("backend: players use three quarters of their disk space. --room gives them more.");
    _isReported = true;
}

} // namespace warren
