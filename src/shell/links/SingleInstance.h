#pragma once

#include <optional>
#include <string>

namespace warren {

// Only one game at a time uses a player's data. Whoever is first keeps it while he lives; a later start gives him its
// link and ends.
class SingleInstance {
public:
    SingleInstance();
    SingleInstance(const SingleInstance&) = delete;
    SingleInstance& operator=(const SingleInstance&) = delete;
    ~SingleInstance();

    // Whether nobody else was. So is everybody where the data folder can't be used.
    bool IsFirst() const { return _isFirst; }

    // To the one who was. An empty link only shows his window.
    void HandOver(const std::string& link) const;

    // What a later start has handed over, if any did since the last call.
    std::optional<std::string> TakeLink() const;

private:
    bool _isFirst = true;
    int _lock = -1;
    int _socket = -1;
};

} // namespace warren
