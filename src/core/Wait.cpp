#include "core/Wait.h"

namespace warren::Wait {
namespace {

void Call(const Callback& callback) {
    if (callback)
        callback();
}

} // namespace

Routine ForUpdates(Frames updates, Callback callback) {
    co_await updates;
    Call(callback);
}

Routine ForFixedUpdates(FixedSteps ticks, Callback callback) {
    co_await ticks;
    Call(callback);
}

Routine ForSeconds(Seconds seconds, Callback callback) {
    co_await seconds;
    Call(callback);
}

Routine ForEndOfFrame(Callback callback) {
    co_await EndOfFrame{};
    Call(callback);
}

Routine UntilFixed(std::function<bool()> predicate, Callback callback) {
    while (!predicate())
        co_await NextFixedStep{};
    Call(callback);
}

} // namespace warren::Wait
