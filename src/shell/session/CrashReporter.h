#pragma once

#include "engine/Event.h"

#include <deque>
#include <exception>
#include <string>

namespace warren {

// Writes an error that the game survived to "crash_report.txt" in the data folder, with the log lines that led to it.
class CrashReporter {
public:
    CrashReporter();

private:
    void Report(const std::exception& exception) const;

    std::deque<std::string> _breadcrumbs;
    Subscription _lines;
    Subscription _exceptions;
};

} // namespace warren
