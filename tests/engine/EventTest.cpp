/*
 * Checks that an event survives changes made by its own listeners while it is being raised:
 * listeners that end or add subscriptions, and one that destroys the event itself.
 */
#include "engine/Event.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

TEST(Event, ListenersMayBeAddedAndRemovedWhileItIsRaised) {
    Event<int> event;
    std::string told;
    Subscription first, second, third, late;

    first = event.Add([&](int) {
        told += 'a';
        first.End();
        // The third listener has not been reached yet in this round, so it must stay silent even
        // in the first raise.
        third.End();
        // A listener added during a raise is told from the next one on.
        late = event.Add([&](int) { told += 'd'; });
    });
    second = event.Add([&](int) { told += 'b'; });
    third = event.Add([&](int) { told += 'c'; });

    event.Raise(1);
    EXPECT_EQ(told, "ab");
    event.Raise(2);
    EXPECT_EQ(told, "abbd");
}

TEST(Event, MayBeDestroyedByItsListener) {
    auto event = std::make_unique<Event<>>();
    int later = 0;
    const Subscription destroys = event->Add([&] { event.reset(); });
    const Subscription follows = event->Add([&] { ++later; });
    event->Raise();
    // The raise must still reach the second listener although the event is already gone.
    EXPECT_EQ(later, 1);
}

} // namespace
} // namespace warren
