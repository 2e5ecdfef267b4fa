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

// What the player has done in the level that is played. Each round that ends goes into it, and on its way to the
// backend.
class UserLevelDataModule final : public Component {
public:
    // None for somebody who isn't logged in.
    std::optional<UserLevelData> userLevelData;

    // With what the backend said, which may lack what it hasn't been told yet.
    void Begin(const std::string& levelId, const std::optional<UserLevelData>& answered);

    // Counts it once.
    void OnRoundEnded(const RoundResult& result, const ZBPGameState& state);

    // Nothing, when the backend knows all.
    Task<std::optional<BlockingError>> SubmitUserLevelDataUpdates();

    // What the player thinks of the level, and his tip for its builder. When the backend refuses, everything is as
    // before, so that he can choose anew; one that can't be reached gets it later.
    Task<std::optional<RequestFailureInfo>> SubmitWinLevelModalData(WinLevelModal::Choices choices);
    // For whoever doesn't wait for the answer.
    void KeepWinLevelModalData(const WinLevelModal::Choices& choices);

private:
    static void AddWin(UserLevelData& data, const RoundResult& result, const ZBPGameState& state);

    std::string _levelId;
    std::string _userId;
};

} // namespace warren
