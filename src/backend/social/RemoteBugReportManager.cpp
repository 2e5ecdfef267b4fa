/*
 * Sends bug reports and level crashes to the backend as JSON, but turns away an oversized bug
 * report before making a request.
 */
#include "backend/social/RemoteBugReportManager.h"

#include "backend/ServerContext.h"
#include "core/Logger.h"
#include "engine/Utf16.h"

#include <utility>

namespace warren {

Task<RequestResult<bool>> RemoteBugReportManager::Create(BugReport bugReport) {
    // Replaces any log entries that the caller has filled in.
    bugReport.logEntries = Logger::GetPopulatedLogEntries();
    const std::string json = ToJson(BugReportRequest{std::move(bugReport)});
    // Counts UTF-16 units instead of the bytes of `json`. Exactly 9,999,999 units still pass.
    if (ToUtf16(json).size() > MostCharacters)
        co_return RequestResult<bool>{.failure =
                                          RequestFailureInfo(ServerContext::Instance().Localized("Errors/TOO_LARGE"))};
    co_return co_await SendRequestAsync<bool>(POSTRequest("/bugReports/v3"), json, nullptr);
}

Task<RequestResult<bool>> RemoteBugReportManager::ReportLevelCrash(const std::string& levelId) {
    return SendRequestAsync<bool>(POSTRequest("/bugReports/levelCrash"), ToJson(LevelCrash{levelId}), nullptr);
}

} // namespace warren
