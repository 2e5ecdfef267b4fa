#pragma once

#include "core/DateTimeExtensions.h"
#include "ui/ScrollList.h"

#include <string>

namespace warren {

// Counts down to the next quest.
class NextQuestAtCell final : public CellView {
public:
    void Configure(const std::string& nextQuestAt); // ISO 8601

private:
    Routine CountDown();

    DateTime _nextQuestAt;
};

} // namespace warren
