/*
 * Translates between speeds and the cards of a ChoiceBar, where the card at index 0 stands for
 * Speeds::Slowest and each further card for the next speed.
 */
#pragma once

#include "builder/options/Speeds.h"
#include "workshop/editing/ChoiceBar.h"

#include <string>
#include <vector>

namespace warren {

inline std::string IconOfSpeed(int32_t speed) {
    return "speed_" + std::to_string(speed);
}

// A card for each speed, the slowest first.
inline std::vector<Choice> SpeedChoices(int32_t selected) {
    std::vector<Choice> cards;
    for (int32_t speed = Speeds::Slowest; speed <= Speeds::Fastest; ++speed)
        cards.push_back({.icon = IconOfSpeed(speed), .isChosen = speed == selected});
    return cards;
}

// The reverse of SpeedChoices(), so the index has to come from a bar that was filled by it.
inline int32_t SpeedOfChoice(int index) {
    return Speeds::Slowest + index;
}

} // namespace warren
