#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace warren {

class Element;
class InventoryHeaderBadge;
struct LevelUpInfo;
struct UserQuest;

// What a win has brought: all its gold, beside what the player has, and below it a row for each quest that it was good
// for. Stands on whatever tells him of the win, in whose column the rows go.
class WinGains final : public Component {
public:
    // From now on he sees what he has, whatever adds to it.
    void CountGold();
    // Adds what he has found to that, and from then on what quests bring.
    void Celebrate(int32_t goldEarned);
    bool HasCelebrated() const { return _hasCelebrated; }

    // How far he has come in it from where he was, and what he gets for it.
    void ShowQuest(const UserQuest& quest, float progressBefore);
    // A higher level of his own, and what was in its present.
    void ShowLevelUp(const LevelUpInfo& levelUp);
    // With a picture at its beginning, and a leap.
    Element& AddRow(std::string_view picture, std::string_view name = "win_gain");
    size_t RowCount() const { return _rows.size(); }
    // He has read them, and something greater comes.
    void RemoveRows();
    static void Sparkle(const Element& row);

    void OnCreate() override;

private:
    Routine CelebrateRow(Ref<Element> row, float progress);
    void ShowGold();
    void AddEarned(int32_t gold);

    InventoryHeaderBadge* _gold = nullptr;
    int32_t _goldShown = 0;
    int32_t _earned = 0;
    std::vector<Element*> _rows;
    Subscription _inventoryUpdated;
    bool _hasCelebrated = false;
};

} // namespace warren
