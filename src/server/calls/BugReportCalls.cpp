#include "backend/records/BugReport.h"
#include "core/DateTimeExtensions.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

namespace warren {

namespace {

// A report with attachments can have ten million bytes.
constexpr size_t MostBytes = 10 << 20;

// Keeps the player's latest ten reports. Those sent automatically are deleted before those that the player has written.
bool Store(const Call& call, const BugReport& report, bool isWritten) {
    constexpr int64_t MostOfAPlayer = 10;
    call.data.Run("INSERT INTO bugReports (user, createdAt, json, isWritten) VALUES (?, ?, ?, ?)", call.userId,
                  DateTimeHelper::NowISO8601String(), ToJson(report), static_cast<int64_t>(isWritten));
    call.data.Run("DELETE FROM bugReports WHERE number IN (SELECT number FROM bugReports WHERE user = ? "
                  "ORDER BY isWritten DESC, number DESC LIMIT -1 OFFSET ?)",
                  call.userId, MostOfAPlayer);
    return true;
}

bool ReportBug(Call& call, const BugReportRequest& request) {
    return Store(call, request.bugReport, true);
}

// Clears the last activity, so that the game doesn't open the crashing level again at the next start.
bool ReportLevelCrash(Call& call, const LevelCrash& crash) {
    Player player = Players::LoadCaller(call);
    Players::RememberActivity(player, {});
    Players::Save(call, player);
    BugReport report;
    report.description = "The game ended while it set up the level.";
    report.levelId = crash.levelId;
    return Store(call, report, false);
}

} // namespace

void AddBugReportCalls(Router& router) {
    router.Add("POST /bugReports/v3", Access::Player, ReportBug).mostBytes = MostBytes;
    router.Add("POST /bugReports/levelCrash", Access::Player, ReportLevelCrash);
}

} // namespace warren
