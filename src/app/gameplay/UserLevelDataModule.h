#pragma once

#include "app/modals/win/WinLevelModal.h"
#include "backend/records/UserLevelData.h"
#include "engine/Component.h"
#include "shell/modals/SystemModals.h"

#include <optional>
#include <string>

namespace warren {

struct RoundResult;
class ZBPGameState;

// The player's record of the current level. Adds each round that ends, and stores the changes until the backend has
// them.
class UserLevelDataModule final : public Component {
public:
    // Empty if the player isn't logged in.
    std::optional<UserLevelData> userLevelData;

    // Starts with the record from the backend, plus changes that haven't been sent yet.
    void Begin(const std::string& levelId, const std::optional<UserLevelData>& answered);

    // Call this once for each round.
    void OnRoundEnded(const RoundResult& result, const ZBPGameState& state);

    // Sends the stored changes. Returns an error unless the backend has them all.
    Task<std::optional<BlockingError>> SubmitUserLevelDataUpdates();

    // Sends the player's rating and the tip for the builder. If the backend refuses, the record stays unchanged, so
    // that the player can choose again. If the backend can't be reached, the choices are stored and sent later.
    Task<std::optional<RequestFailureInfo>> SubmitWinLevelModalData(WinLevelModal::Choices choices);
    // Stores the choices and sends them in the background.
    void KeepWinLevelModalData(const WinLevelModal::Choices& choices);

private:
    static void AddWin(UserLevelData& data, const RoundResult& result, const ZBPGameState& state);

    std::string _levelId;
    std::string _userId;
};

} // namespace warren
