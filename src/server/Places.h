#pragma once

#include <condition_variable>
#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <utility>

namespace warren {

// For what takes much memory or time: only so many do it at once, the next wait in a line, and the others are refused.
// Whoever has his share of the line is refused, too, so that nobody can fill it.
class Places {
public:
    Places(uint64_t count, uint64_t mostWaiting, int mostOfOne)
        : _count(count), _most(count + mostWaiting), _mostOfOne(mostOfOne) {}

    // Held until it is destroyed.
    class Place {
    public:
        Place() = default;
        Place(Place&& other) noexcept : _places(std::exchange(other._places, nullptr)), _who(std::move(other._who)) {}
        Place& operator=(Place&& other) noexcept {
            std::swap(_places, other._places);
            std::swap(_who, other._who);
            return *this;
        }
        ~Place() {
            if (_places)
                _places->Leave(_who);
        }

        explicit operator bool() const { return _places; }

    private:
        friend class Places;
        Place(Places& places, const std::string& who) : _places(&places), _who(who) {}

        Places* _places = nullptr;
        std::string _who;
    };

    // Throws a refusal.
    Place Take(const std::string& who);

private:
    void Leave(const std::string& who);

    const uint64_t _count;
    const uint64_t _most;
    const int _mostOfOne;
    std::mutex _mutex;
    std::condition_variable _hasLeft;
    std::map<std::string, int> _countOf; // of everybody who is here or in the line
    uint64_t _came = 0;
    uint64_t _left = 0;
};

} // namespace warren
