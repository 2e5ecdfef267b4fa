#pragma once

#include "admin/console/IClientConsoleModule.h"
#include "engine/Component.h"
#include "engine/Routine.h"

namespace warren {

// The command "play ID" starts a published level of the kingdom, even if the administrator hasn't unlocked it.
class PlayLevelCommand final : public Component, public IClientConsoleModule {
public:
    std::vector<std::string> Commands() const override { return {"play"}; }
    void HandleCommand(const std::string& command, const std::vector<std::string>& arguments) override;

private:
    Routine Play(std::string levelId);
};

} // namespace warren
