#pragma once

#include "backend/records/Raffle.h"
#include "server/Call.h"

#include <cstdint>
#include <optional>

// Raffles. While one runs, players get a ticket each time they merge rabbits.
namespace warren::Raffles {

// The raffle that runs now, with its tickets. Empty if there is none.
std::optional<Raffle> Active(const Call& call);

// Gives the caller a ticket. Returns the number of tickets: 0 if no raffle runs.
int32_t GiveTicket(const Call& call);

// Draws the winners of raffles that have ended. They can then claim their prizes.
void DrawEnded(const Call& call);

} // namespace warren::Raffles
