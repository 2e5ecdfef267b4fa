#include "backend/records/BugReport.h"
#include "core/DateTimeExtensions.h"
#include "server/Router.h"
#include "server/TryLimits.h"
#include "server/calls/Calls.h"

#include <chrono>

namespace warren {

namespace {

// A report may have ten million bytes, so the older ones of a player make way.
constexpr int64_t MostOfAPlayer = 10;
constexpr int64_t MostBytesInAll = 100 << 20;
constexpr size_t MostBytes = 16 << 20;

// Where many have come, those go first of whoever has sent most.
void MakeRoom(Database& data) {
    const auto areTooMany = [&data] {
        Rows rows = data.Select("SELECT total(size) > ? FROM bugReports", MostBytesInAll);
        return rows.Next() && rows.Integer(0) != 0;
    };
    while (areTooMany())
        data.Run("DELETE FROM bugReports WHERE number = (SELECT min(number) FROM bugReports WHERE user = "
                 "(SELECT user FROM bugReports GROUP BY user ORDER BY total(size) DESC LIMIT 1))");
}

bool Store(const Call& call, const BugReport& report) {
    const std::string json = ToJson(report);
    call.data.Run("INSERT INTO bugReports (user, createdAt, json, size) VALUES (?, ?, ?, ?)", call.userId,
                  DateTimeHelper::NowISO8601String(), json, static_cast<int64_t>(json.size()));
    call.data.Run("DELETE FROM bugReports WHERE user = ?1 AND number <= "
                  "(SELECT number FROM bugReports WHERE user = ?1 ORDER BY number DESC LIMIT 1 OFFSET ?2)",
                  call.userId, MostOfAPlayer);
    MakeRoom(call.data);
    return true;
}

bool ReportBug(Call& call, const BugReportRequest& request) {
    if (!call.limits.reports.Try(call.request.network))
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
