/*
 * Keeps the latest log lines in memory and writes them to a file together with an exception that
 * the logger passes on.
 */
#include "shell/session/CrashReporter.h"

#include "core/DateTimeExtensions.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"

namespace warren {

CrashReporter::CrashReporter()
    : _lines(Logger::OnCrashReportLine().Add([this](std::string_view line) {
          constexpr size_t MaxBreadcrumbs = 100;
          if (_breadcrumbs.size() == MaxBreadcrumbs)
              _breadcrumbs.pop_front();
          _breadcrumbs.emplace_back(line);
      })),
      _exceptions(
          Logger::OnCrashReportException().Add([this](const std::exception& exception) { Report(exception); })) {}

// Leaves the lines in place, so a following report can contain them again.
void CrashReporter::Report(const std::exception& exception) const {
    std::string report = DateTimeHelper::NowISO8601String() + " " + exception.what() + "\n\n";
    for (const std::string& line : _breadcrumbs)
        report += line + "\n";
    (void)Files::Note(DataFolder::Path() / "crash_report.txt", report);
}

} // namespace warren
