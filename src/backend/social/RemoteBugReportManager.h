#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/BugReport.h"

#include <string>

namespace warren {

class RemoteBugReportManager : public RemoteObjectManagerAsync {
public:
    static constexpr size_t MostCharacters = 9'999'999; // size limit of the whole request

    // Sends the report with the latest log lines. If the report is too large, fails without sending it.
    Task<RequestResult<bool>> Create(BugReport bugReport);

    // Reports a level that crashed the game while it was being loaded.
    Task<RequestResult<bool>> ReportLevelCrash(const std::string& levelId);
};

} // namespace warren
