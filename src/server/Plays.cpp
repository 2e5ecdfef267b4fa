#include "server/Plays.h"

#include <algorithm>

namespace warren::Plays {

void Refill(Player& player) {
    constexpr int32_t PerDay = 20;
    player.memory.playsDay = Players::Today();
    player.memory.playsLeft = PerDay;
}

void Take(Player& player, const UserLevelData& levelData) {
    if (player.memory.playsDay != Players::Today())
        Refill(player);
    if (!levelData.wonAt.empty())
        return;
    if (player.memory.playsLeft <= 0)
        throw Refusal{400, "Errors/OUT_OF_PLAYS", RequestError::Code::OutOfPlays};
    player.memory.playsLeft--;
}

void GiveBack(Player& player) {
    player.memory.playsLeft++;
}

int32_t TakeFinds(Player& player, int32_t count) {
    constexpr int32_t PerDay = 60; // all gold of twenty levels
    PlayerMemory& memory = player.memory;
    if (const std::string today = Players::Today(); memory.findsDay != today) {
        memory.findsDay = today;
        memory.findsPaid = 0;
    }
    const int32_t taken = std::min(count, PerDay - memory.findsPaid);
    memory.findsPaid += taken;
    return taken;
}

int32_t PayGold(Player& player, int32_t count) {
    int32_t& unpaid = player.memory.findsUnpaid;
    unpaid += count;
    const int32_t paid = TakeFinds(player, unpaid);
    unpaid -= paid;
    Players::Give(player, ItemClass::Gold, paid * GoldForPiece);
    return unpaid * GoldForPiece;
}

} // namespace warren::Plays
