#pragma once

#include "admin/console/IClientConsoleModule.h"
#include "engine/Component.h"

namespace warren {

// The command "keep" saves the current level as a file on this device, where it can be edited further.
class KeepLevelCommand final : public Component, public IClientConsoleModule {
public:
    std::vector<std::string> Commands() const override { return {"keep"}; }
    void HandleCommand(const std::string& command, const std::vector<std::string>& arguments) override;
};

} // namespace warren
