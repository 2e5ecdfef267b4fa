/*
 * Shows the time left until a given moment, renewed about once a second by a routine that ends
 * when the moment has come.
 */
#include "app/modals/quests/NextQuestAtCell.h"

#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

void NextQuestAtCell::Configure(const std::string& nextQuestAt) {
    // Without this, an earlier countdown would keep writing to the same label.
    StopRoutines();
    // Unreadable text becomes the default time, which is past, so the loop doesn't start.
    _nextQuestAt = DateTimeExtensions::FromISO8601String(nextQuestAt).value_or(DateTime());
    StartRoutine(CountDown());
}

Routine NextQuestAtCell::CountDown() {
    auto& text = Child<Label>(*this, "Text");
    for (DateTime now = std::chrono::system_clock::now(); now < _nextQuestAt; now = std::chrono::system_clock::now()) {
        text.SetParam("TIME", DateTimeExtensions::ToHHMMSSStringUntil(now, _nextQuestAt));
        co_await RealSeconds(1);
    }
}

} // namespace warren
