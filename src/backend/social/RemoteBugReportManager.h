#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/BugReport.h"

#include <string>

namespace warren {

class RemoteBugReportManager : public RemoteObjectManagerAsync {
public:
    static constexpr size_t MostCharacters = 9'999'999; // of the whole request

    // With the last lines of the log. A report that is too large fails without being sent.
    Task<RequestResult<bool>> Create(BugReport bugReport);

    // For a level whose set-up ended the program.
    Task<RequestResult<bool>> ReportLevelCrash(const std::string& levelId);
};

} // namespace warren
