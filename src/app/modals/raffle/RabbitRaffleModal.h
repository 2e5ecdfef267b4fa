#pragma once

#include "backend/records/Raffle.h"
#include "ui/panels/ModalDisplayer.h"

#include <cstdint>
#include <functional>
#include <string>

namespace warren {

// The current raffle: its prizes, the player's chance to win, and the time that is left.
class RabbitRaffleModal final : public Modal {
public:
    struct Tickets {
        int64_t own = 0;
        int64_t all = 0;

        static Tickets Of(const Raffle& raffle, const std::string& userId);
        std::string ChanceText() const; // "12.5%"
    };

    void Configure(const Raffle& raffle);

    void OnEnable() override { StartRoutine(CountDown()); }

private:
    void ShowPrizes() const;
    void ShowTickets() const;
    Routine CountDown();

    Raffle _raffle;
};

} // namespace warren
