/*
 * Maps bug reports, with their attachments and log entries, and reports of crashing levels to
 * their field names.
 */
#include "backend/records/BugReport.h"

#include "backend/records/UserAppSession.h"
#include "engine/Record.h"

namespace warren {

// The limit of 10240 is set on the encoded text, not on the file itself. Base64 turns 3 bytes into
// 4 characters, so the file must be about a quarter smaller.
template<> Record<BugReport::Attachment> Describe() {
    return {
        {"filename", &BugReport::Attachment::filename},
        {"mimeType", &BugReport::Attachment::mimeType},
        {"base64Data", &BugReport::Attachment::base64Data, Field::UpTo(10 * 1024)},
    };
}

template<> Record<BugReport> Describe() {
    return {
        {"logEntries", &BugReport::logEntries},
        {"attachments", &BugReport::attachments},
        {"description", &BugReport::description, Field::UpTo(10 * 1024)},
        {"sceneName", &BugReport::sceneName},
        {"levelId", &BugReport::levelId},
        {"levelName", &BugReport::levelName},
    };
}

template<> Record<BugReportRequest> Describe() {
    return {{"bugReport", &BugReportRequest::bugReport}};
}

template<> Record<LevelCrash> Describe() {
    return {{"levelId", &LevelCrash::levelId}};
}

} // namespace warren
