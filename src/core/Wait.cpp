#include "core/Wait.h"

namespace warren::Wait {
namespace {

void Call(const Callback& callback) {
    if (callback)
        callback();
}

} // namespace

Routine ForUpdates(int updates, Callback callback) {
    for (int i = 0; i < updates; ++i)
        co_await NextFrame{};
    Call(callback);
}

Routine ForFixedUpdates(int ticks, Callback callback) {
    for (int i = 0; i < ticks; ++i)
        co_await NextFixedStep{};
    Call(callback);
}

Routine ForSeconds(float seconds, Callback callback) {
    co_await Seconds{seconds};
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
