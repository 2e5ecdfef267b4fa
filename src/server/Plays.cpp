#include "server/Plays.h"

#include "core/DateTimeExtensions.h"

namespace warren::Plays {

void Refill(Player& player) {
    constexpr int32_t PerDay = 20;
    constexpr size_t LengthOfDate = 10;
    player.memory.playsDay = DateTimeHelper::NowISO8601String().substr(0, LengthOfDate);
    player.memory.playsLeft = PerDay;
}

void Take(Player& player, const UserLevelData& levelData) {
    const std::string now = DateTimeHelper::NowISO8601String();
    if (player.memory.playsDay.empty() || !now.starts_with(player.memory.playsDay))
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

} // namespace warren::Plays
