#include "server/Places.h"

#include "server/Refusal.h"

namespace warren {

Places::Place Places::Take(const std::string& who) {
    std::unique_lock lock(_mutex);
    const auto own = _countOf.find(who);
    if (_came - _left >= _most || (own != _countOf.end() && own->second >= _mostOfOne))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    ++_countOf[who];
    const uint64_t number = _came++;
    _hasLeft.wait(lock, [this, number] { return number < _left + _count; });
    return {*this, who};
}

void Places::Leave(const std::string& who) {
    const std::lock_guard lock(_mutex);
    ++_left;
    if (const auto own = _countOf.find(who); --own->second == 0)
        _countOf.erase(own);
    _hasLeft.notify_all();
}

} // namespace warren
