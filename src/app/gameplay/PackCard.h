#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <string>
#include <string_view>

namespace warren {

class DisplayPanel;
class InventoryHeaderBadge;
class KingdomProgressDisplay;

// How far the player has come in a pack, how far it is to its presents, and what he has to spend. Slides in from below.
class PackCard final : public Component {
public:
    // With the level that comes next there.
    void Display(std::string_view nextLevelId);
    // With the level that he has just won: its mark lights up, and his gold grows by what he found.
    void DisplayWin(std::string_view levelId);
    void Dismiss() const;

    void OnCreate() override;

private:
    void Show(std::string_view levelId);
    Routine Celebrate(std::string levelId);
    void ListenToGold();
    void CountGold() const;

    DisplayPanel* _panel = nullptr;
    KingdomProgressDisplay* _levels = nullptr;
    InventoryHeaderBadge* _gold = nullptr;
    Subscription _earned;
};

} // namespace warren
