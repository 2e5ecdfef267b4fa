/*
 * Turns a cue into the look of its message: how long it stays, its colour, its size and whether
 * its text is localized. The kind of message decides what counts: a pick-up is coloured by the
 * ending of its name, counts are shown larger and unlocalized, and what remains takes its colour
 * from the element.
 */
#include "presentation/messages/MessageStyle.h"

#include "presentation/messages/LevelMessages.h"
#include "simulation/entities/Cues.h"

#include <algorithm>
#include <string_view>

namespace warren {

namespace {

constexpr Color Fire{0.80f, 0.29f, 0.07f, 1};
constexpr Color Ice{0.10f, 0.47f, 0.68f, 1};
constexpr Color Charm{0.80f, 0.22f, 0.50f, 1};
constexpr Color Poison{0.49f, 0.24f, 0.73f, 1};

struct TermColor {
    std::string_view ending;
    Color color;
};
constexpr TermColor TermColors[] = {
    {"_FIRE", Fire},
    {"_ICE", Ice},
    {"_CHARM", Charm},
    {"_POISON", Poison},
    {"/CROWN", LevelMessages::Gold},
    {"/KEY", LevelMessages::Gold},
    {"/REWARD", LevelMessages::Gold},
};

// The first matching entry wins, and the match is case-sensitive: "A_FIRE" gives Fire, "A_FIRE_2"
// gives no colour.
std::optional<Color> ColorOfItem(std::string_view term) {
    const auto* found =
        std::ranges::find_if(TermColors, [term](const TermColor& each) { return term.ends_with(each.ending); });
    return found == std::end(TermColors) ? std::nullopt : std::optional(found->color);
}

std::optional<Color> ColorOfEffect(ElementalType element) {
    switch (element) {
    case ElementalType::Fire:
        return Fire;
    case ElementalType::Ice:
        return Ice;
    case ElementalType::Charm:
        return Charm;
    case ElementalType::Poison:
        return Poison;
    default:
        return std::nullopt;
    }
}

} // namespace

MessageStyle MessageStyle::Of(const Cue& message) {
    switch (message.messageKind) {
    case Cue::MessageKind::PickUp:
        return {.seconds = 1.5f, .color = ColorOfItem(message.name)};
    case Cue::MessageKind::Count:
        return {.seconds = 2, .scale = 1.5f, .isLocalized = false};
    case Cue::MessageKind::CompleteCount:
        return {.seconds = 2, .color = LevelMessages::Gold, .scale = 1.5f, .isLocalized = false};
    default:
        // Without a positive time of its own the message stays for one second: 0 and -1 give 1,
        // but 0.5 stays 0.5.
        return {.seconds = message.seconds > 0 ? message.seconds : 1, .color = ColorOfEffect(message.element)};
    }
}

} // namespace warren
