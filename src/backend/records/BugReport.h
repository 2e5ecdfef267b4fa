#pragma once

#include "core/LogEntries.h"
#include "engine/RecordFwd.h"

#include <string>
#include <vector>

namespace warren {

struct BugReportAttachment {
    std::string filename;
    std::string mimeType;
    std::string base64Data;
};

struct BugReport {
    using Attachment = BugReportAttachment;

    std::vector<LogEntry> logEntries;
    std::vector<Attachment> attachments;
    std::string description;
    std::string sceneName;
    std::string levelId; // id of the level that was open
    std::string levelName;
};

struct BugReportRequest {
    BugReport bugReport;
};

// Reports a level that crashed the game while it was being loaded.
struct LevelCrash {
    std::string levelId;
};

template<> Record<BugReport::Attachment> Describe();
template<> Record<BugReport> Describe();
template<> Record<BugReportRequest> Describe();
template<> Record<LevelCrash> Describe();

} // namespace warren
