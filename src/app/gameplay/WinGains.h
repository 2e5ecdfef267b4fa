#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

class Element;
class InventoryHeaderBadge;
struct LevelUpInfo;
struct UserQuest;

// What a win has brought: the gold of the level, beside what the player has, and below it a row for each quest that it
// was good for, with what that gave. Stands on whatever tells him of the win, in whose column the rows go.
class WinGains final : public Component {
public:
    // From now on he sees what he has, whatever adds to it.
    void CountGold();
    // Adds what he has found to that; what quests bring is counted from then on.
    void Celebrate(int32_t goldEarned);
    bool HasCelebrated() const { return _hasCelebrated; }
    // So much he is about to give away.
    void SetAside(int32_t gold);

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
    void CelebrateInTurn(const Element& row, float progress);
    static void CelebrateRow(const Element& row, float progress);
    void ShowGold();
    void ShowGained(const Element& row, const std::string& gains) const;

    InventoryHeaderBadge* _gold = nullptr;
    std::vector<Element*> _rows;
    std::vector<std::pair<const Element*, float>> _waitingRows; // with their progress
    Subscription _inventoryUpdated;
    int32_t _setAside = 0;
    bool _hasCelebrated = false;
};

} // namespace warren
