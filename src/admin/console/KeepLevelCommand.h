#pragma once

#include "admin/console/IClientConsoleModule.h"
#include "engine/Component.h"

namespace warren {

// "keep" saves the level that is played as a file of this device, where it can be built on.
class KeepLevelCommand final : public Component, public IClientConsoleModule {
public:
    std::vector<std::string> Commands() const override { return {"keep"}; }
    void HandleCommand(const std::string& command, const std::vector<std::string>& arguments) override;
};

} // namespace warren
