#pragma once

#include <optional>
#include <string>

namespace warren {

// Makes sure that only one game uses a player's data. A later start forwards its link to the first game, and ends.
class SingleInstance {
public:
    SingleInstance();
    SingleInstance(const SingleInstance&) = delete;
    SingleInstance& operator=(const SingleInstance&) = delete;
    ~SingleInstance();

    // Whether no other game was running. Also true if the data folder can't be used.
    bool IsFirst() const { return _isFirst; }

    // Sends a link to the running game. If the link is empty, the game only shows its window.
    void HandOver(const std::string& link) const;

    // Returns a link that a later start has sent, or nothing if there is none.
    std::optional<std::string> TakeLink() const;

private:
    bool _isFirst = true;
    int _lock = -1;
    int _socket = -1;
};

} // namespace warren
