#pragma once

#include "backend/records/Encounter.h"
#include "backend/records/LevelUpInfo.h"
#include "backend/records/UserQuest.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/Task.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace warren {

class LevelQuests;
class WinGains;

// What a win brings beside its gold: the player gets the rewards of quests that are done, and of a higher level of his
// own, without asking for them, and sees them among his gains. While there are none he sees how far he has come in
// one. Stands beside the `LevelQuests`.
class WinRewards final : public Component {
public:
    // Until he has read it; he gets them also when he doesn't stay for that. What the backend is slow to give waits
    // among the quests.
    Routine Take(Ref<WinGains> gains);
    // Of the same win, for whoever has looked away.
    void ShowAgain(WinGains& gains);

    // Whom he meets at the market, if a quest has brought him a visit.
    Task<std::optional<Encounter>> ReceiveVisitor();
    bool HasVisitor() const { return !_visit.empty(); }

private:
    bool IsGivenHere(const UserQuest& quest) const;
    // How far he had come in it before.
    using QuestNews = std::pair<UserQuest, float>;

    void Show(WinGains& gains) const;
    std::vector<QuestNews> Done(const std::vector<UserQuest>& quests, const LevelQuests& here) const;
    Task<bool> Claim(LevelUpInfo levelUp);
    Task<bool> Claim(UserQuest quest);

    bool _isKnown = false; // what this win has brought
    std::vector<QuestNews> _quests;
    std::optional<LevelUpInfo> _levelUp;
    std::string _visit; // the quest
    bool _hasOtherRewards = false;
};

} // namespace warren
