/*
 * Keeps count of a player's tries, presents and gold in the player's memory. Nothing resets the
 * counts at midnight: each group is stored with the day it belongs to, and the first call that
 * needs it on another day starts it afresh. Take() does this for tries, FindsOfToday() for
 * presents and gold.
 */
#include "server/Plays.h"

#include <algorithm>

namespace warren::Plays {

namespace {

PlayerMemory& FindsOfToday(Player& player) {
    PlayerMemory& memory = player.memory;
    if (const std::string today = Players::Today(); memory.findsDay != today) {
        memory.findsDay = today;
        // `findsUnpaid` isn't reset here, so gold above the limit carries over.
        memory.findsPaid = memory.presentsFound = 0;
    }
    return memory;
}

} // namespace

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

bool HasPresents(Player& player) {
    constexpr int32_t PerDay = 20; // presents; a hundred levels contain that many, since one in five has one
    return FindsOfToday(player).presentsFound < PerDay;
}

void TakePresent(Player& player) {
    FindsOfToday(player).presentsFound++;
}

int32_t PayGold(Player& player, int32_t count) {
    constexpr int32_t PerDay = 60; // pieces of gold; twenty levels contain that many
    PlayerMemory& memory = FindsOfToday(player);
    int32_t& unpaid = memory.findsUnpaid;
    unpaid += count;
    // With 50 pieces paid today and 25 unpaid, this pays 10 and leaves 15 for later days.
    const int32_t paid = std::min(unpaid, PerDay - memory.findsPaid);
    memory.findsPaid += paid;
    unpaid -= paid;
    Players::Give(player, ItemClass::Gold, paid * GoldForPiece);
    return unpaid * GoldForPiece;
}

} // namespace warren::Plays
