#pragma once

#include "engine/Component.h"

#include <functional>
#include <set>
#include <string_view>

namespace warren {

class LevelEntity;

// Explains once what nobody guesses, as soon as the rabbit comes near it. Stands beside the LevelMessages.
class FirstHints final : public Component {
public:
    // Whether the player is told it for the first time. Asked once for each term; without an answer all is new.
    std::function<bool(std::string_view term)> isNew;

    void LateUpdate() override;

private:
    bool TellAbout(const LevelEntity& entity);

    std::set<std::string_view> _told; // terms
    float _secondsToRead = 0;         // the last hint
};

} // namespace warren
