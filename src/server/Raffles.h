#pragma once

#include "backend/records/Raffle.h"
#include "server/Call.h"

#include <cstdint>
#include <optional>

// Players who merge rabbits while a raffle runs have tickets for it.
namespace warren::Raffles {

std::optional<Raffle> Active(const Call& call);

// For whoever asks. Gives how many he got: none while no raffle runs.
int32_t GiveTicket(const Call& call);

// Whoever has won something finds it among what he can claim.
void DrawEnded(const Call& call);

} // namespace warren::Raffles
