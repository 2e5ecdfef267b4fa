#include "backend/records/BugReport.h"
#include "core/DateTimeExtensions.h"
#include "server/Router.h"
#include "server/TryLimits.h"
#include "server/calls/Calls.h"

#include <chrono>

namespace warren {

namespace {

// A report may have ten million bytes.
constexpr size_t MostBytes = 16 << 20;

// The older ones of a player make way. Where many have come, those go first of whoever has sent most.
void MakeRoom(const Call& call, int64_t size) {
    constexpr int64_t MostOfAPlayer = 10;
    constexpr int64_t MostBytesOfAPlayer = 15 << 20;
    constexpr int64_t MostBytesInAll = 100 << 20;
    call.data.Run("DELETE FROM bugReports WHERE number IN (SELECT number FROM "
                  "(SELECT number, row_number() OVER newer AS place, sum(size) OVER newer AS bytes FROM bugReports "
                  "WHERE user = ? WINDOW newer AS (ORDER BY number DESC)) WHERE place >= ? OR bytes > ?)",
                  call.userId, MostOfAPlayer, MostBytesOfAPlayer - size);
    const auto areTooMany = [&] {
        Rows rows = call.data.Select("SELECT total(size) > ? FROM bugReports", MostBytesInAll - size);
        return rows.Next() && rows.Integer(0) != 0;
    };
    while (areTooMany())
        call.data.Run("DELETE FROM bugReports WHERE number = (SELECT min(number) FROM bugReports WHERE user = "
                      "(SELECT user FROM bugReports GROUP BY user ORDER BY total(size) DESC LIMIT 1))");
}

bool Store(const Call& call, const BugReport& report) {
    const std::string json = ToJson(report);
    const auto size = static_cast<int64_t>(json.size());
    MakeRoom(call, size);
    call.data.Run("INSERT INTO bugReports (user, createdAt, json, size) VALUES (?, ?, ?, ?)", call.userId,
                  DateTimeHelper::NowISO8601String(), json, size);
    return true;
}

bool ReportBug(Call& call, const BugReportRequest& request) {
    if (!call.limits.reports.Try(call.userId))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    return Store(call, request.bugReport);
}

bool ReportLevelCrash(Call& call, const LevelCrash& crash) {
    BugReport report;
    report.description = "The game ended while it set up the level.";
    report.levelId = crash.levelId;
    return Store(call, report);
}

} // namespace

void AddBugReportCalls(Router& router) {
    router.Add("POST /bugReports/v3", Access::Player, ReportBug).mostBytes = MostBytes;
    router.Add("POST /bugReports/levelCrash", Access::Player, ReportLevelCrash);
}

} // namespace warren
